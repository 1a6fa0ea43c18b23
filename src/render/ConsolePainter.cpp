#include "render/ConsolePainter.h"

#include <imgui.h>

#include <cstddef>
#include <utility>

#include "render/Gl.h"

namespace {
const char* ConsoleFragmentSource = R"(
in vec2 at;
in vec4 paint;
uniform sampler2D letters;
out vec4 result;
void main() { result = paint * vec4(1, 1, 1, texture(letters, at).r); })";

constexpr std::pair<std::string_view, int> EditingKeys[] = {
    {"Backspace", ImGuiKey_Backspace}, {"Delete", ImGuiKey_Delete}, {"Left", ImGuiKey_LeftArrow},
    {"Right", ImGuiKey_RightArrow},    {"Home", ImGuiKey_Home},     {"End", ImGuiKey_End},
    {"Enter", ImGuiKey_Enter},         {"Escape", ImGuiKey_Escape}, {"Tab", ImGuiKey_Tab}};
}  // namespace

ConsolePainter::ConsolePainter(std::function<void()> pages, const std::string& font)
    : pages(std::move(pages)), shader(FlatVertexSource, ConsoleFragmentSource) {
  ImGui::CreateContext();
  ImGui::GetIO().IniFilename = nullptr;
  int place = 0;  // newer ImGui versions do not accept `key` itself
  for (auto [name, key] : EditingKeys) ImGui::GetIO().KeyMap[key] = place++;
  MakeFont(font);
  Gl::GenVertexArrays(1, &state);
  Gl::BindVertexArray(state);
  Gl::GenBuffers(1, &corners);
  Gl::GenBuffers(1, &indices);
  Gl::BindBuffer(GL_ARRAY_BUFFER, corners);
  Gl::BindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
  auto attribute = [](GLuint index, GLint count, GLenum type, GLboolean normalized, size_t offset) {
    Gl::EnableVertexAttribArray(index);
    Gl::VertexAttribPointer(index, count, type, normalized, sizeof(ImDrawVert), reinterpret_cast<const void*>(offset));
  };
  attribute(0, 2, GL_FLOAT, GL_FALSE, offsetof(ImDrawVert, pos));
  attribute(1, 2, GL_FLOAT, GL_FALSE, offsetof(ImDrawVert, uv));
  attribute(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(ImDrawVert, col));
}

ConsolePainter::~ConsolePainter() {
  Gl::DeleteVertexArrays(1, &state);
  for (GLuint buffer : {corners, indices}) Gl::DeleteBuffers(1, &buffer);
  Gl::DeleteTextures(1, &letters);
  ImGui::DestroyContext();
}

void ConsolePainter::MakeFont(const std::string& font) {
  constexpr float PixelHeight = 18;
  ImFontAtlas& atlas = *ImGui::GetIO().Fonts;
  atlas.AddFontFromFileTTF(font.c_str(), PixelHeight, nullptr, atlas.GetGlyphRangesChineseFull());
  unsigned char* pixels = nullptr;
  int width = 0, height = 0;
  atlas.GetTexDataAsAlpha8(&pixels, &width, &height);
  Gl::GenTextures(1, &letters);
  Gl::BindTexture(GL_TEXTURE_2D, letters);
  Gl::PixelStorei(GL_UNPACK_ALIGNMENT, 1);
  Gl::TexImage2D(GL_TEXTURE_2D, 0, GL_R8, width, height, 0, GL_RED, GL_UNSIGNED_BYTE, pixels);
  for (GLenum name : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) Gl::TexParameteri(GL_TEXTURE_2D, name, GL_LINEAR);
  atlas.ClearTexData();
}

bool ConsolePainter::Take(const InputEvent& event) {
  ImGuiIO& io = ImGui::GetIO();
  switch (event.kind) {
    case InputEvent::PointerDown:
    case InputEvent::PointerMoved:
    case InputEvent::PointerUp:
      io.MousePos = {event.position.x, event.position.y};
      if (event.kind != InputEvent::PointerMoved) io.MouseDown[0] = event.kind == InputEvent::PointerDown;
      return io.WantCaptureMouse;
    case InputEvent::Wheel:
      io.MouseWheel += event.turn.y;
      return io.WantCaptureMouse;
    case InputEvent::Text:
      io.AddInputCharactersUTF8(event.text.c_str());
      return io.WantTextInput;
    case InputEvent::KeyDown:
    case InputEvent::KeyUp:
      for (auto [name, key] : EditingKeys)
        if (event.text == name) io.KeysDown[io.KeyMap[key]] = event.kind == InputEvent::KeyDown;
      return io.WantTextInput && event.kind == InputEvent::KeyDown;
    default:
      return false;
  }
}

bool ConsolePainter::ExpectsText() const { return ImGui::GetIO().WantTextInput; }

void ConsolePainter::Draw(int width, int height, float seconds) {
  ImGuiIO& io = ImGui::GetIO();
  io.DisplaySize = {static_cast<float>(width), static_cast<float>(height)};
  io.DeltaTime = std::max(seconds, 0.001f);
  ImGui::NewFrame();
  pages();
  ImGui::Render();
  Gl::BindFramebuffer(GL_FRAMEBUFFER, 0);
  Gl::Viewport(0, 0, width, height);
  Gl::Disable(GL_DEPTH_TEST);
  Gl::Disable(GL_CULL_FACE);
  Gl::Enable(GL_BLEND);
  Gl::Enable(GL_SCISSOR_TEST);
  Gl::BlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
  Gl::BindVertexArray(state);
  Gl::BindBuffer(GL_ARRAY_BUFFER, corners);
  Gl::ActiveTexture(GL_TEXTURE0);
  Gl::BindTexture(GL_TEXTURE_2D, letters);
  shader.Use();
  shader.Set("screen", Vec2{io.DisplaySize.x, io.DisplaySize.y});
  shader.Set("letters", 0);
  DrawLists();
  Gl::Disable(GL_SCISSOR_TEST);
  Gl::Disable(GL_BLEND);
  Gl::Enable(GL_CULL_FACE);
}

void ConsolePainter::DrawLists() const {
  const ImDrawData& data = *ImGui::GetDrawData();
  auto bytes = [](const auto& list) { return static_cast<GLsizeiptr>(list.size_in_bytes()); };
  for (int i = 0; i < data.CmdListsCount; i++) {
    const ImDrawList& list = *data.CmdLists[i];
    Gl::BufferData(GL_ARRAY_BUFFER, bytes(list.VtxBuffer), list.VtxBuffer.Data, GL_STREAM_DRAW);
    Gl::BufferData(GL_ELEMENT_ARRAY_BUFFER, bytes(list.IdxBuffer), list.IdxBuffer.Data, GL_STREAM_DRAW);
    for (const ImDrawCmd& command : list.CmdBuffer) {
      ImVec4 clip = command.ClipRect;
      Gl::Scissor(static_cast<GLint>(clip.x), static_cast<GLint>(data.DisplaySize.y - clip.w),
                  static_cast<GLsizei>(std::max(0.f, clip.z - clip.x)),
                  static_cast<GLsizei>(std::max(0.f, clip.w - clip.y)));
      Gl::DrawElements(GL_TRIANGLES, static_cast<GLsizei>(command.ElemCount),
                       sizeof(ImDrawIdx) == 2 ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(command.IdxOffset * sizeof(ImDrawIdx)));
    }
  }
}
