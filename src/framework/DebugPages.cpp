#include "framework/DebugPages.h"

#include <fmt/format.h>
#include <imgui.h>

#include <algorithm>
#include <array>
#include <deque>

#include "base/Log.h"
#include "base/Task.h"
#include "base/Time.h"
#include "engine/World.h"

namespace {
// The newest messages of the log.
class LogPage : public DebugPage {
 public:
  void Draw() override {
    for (const Message& message : messages) {
      bool isBad = message.level >= LogLevel::Error;
      if (isBad) ImGui::PushStyleColor(ImGuiCol_Text, {1, 0.45f, 0.4f, 1});
      ImGui::TextUnformatted(message.text.c_str());
      if (isBad) ImGui::PopStyleColor();
    }
  }

 private:
  struct Message {
    LogLevel level;
    std::string text;
  };
  static constexpr size_t Kept = 500;
  std::deque<Message> messages;
  Log::Listener listener{[this](LogLevel level, std::string_view text) {
    messages.push_back({level, std::string(text)});
    if (messages.size() > Kept) messages.pop_front();
  }};
};

// How long the last frames took, and what keeps them busy.
class FramePage : public DebugPage {
 public:
  void Update(float, float realSeconds) override {
    std::ranges::rotate(milliseconds, milliseconds.begin() + 1);
    milliseconds.back() = realSeconds * 1000;
  }
  void Draw() override {
    float sum = 0;
    for (float ms : milliseconds) sum += ms;
    float mean = sum / static_cast<float>(milliseconds.size());
    ImGui::Text("%.1f ms a frame, worst %.1f", mean, *std::ranges::max_element(milliseconds));
    ImGui::PlotLines("", milliseconds.data(), static_cast<int>(milliseconds.size()), 0, nullptr, 0, 50, {480, 120});
    ImGui::Text("game time %.1f s, speed %.2f%s", Time.game, Time.speed, Time.paused ? ", paused" : "");
    ImGui::Text("%zu tasks wait, %d errors", TaskLoop::WaitingCount(), Log::ErrorCount());
  }

 private:
  std::array<float, 120> milliseconds{};
};

// All nodes with their components; a tick switches a node on and off.
class WorldPage : public DebugPage {
 public:
  void Draw() override {
    for (size_t i = 0; i < World::Roots().size(); i++) DrawNode(*World::Roots()[i]);
  }

 private:
  static void DrawNode(Node& node) {
    ImGui::PushID(&node);
    bool isActive = node.IsActive();
    if (ImGui::Checkbox("", &isActive)) node.SetActive(isActive);
    ImGui::SameLine();
    if (ImGui::TreeNode("node", "%s", node.name.c_str())) {
      Vec3 place = node.WorldPosition();
      ImGui::Text("at %.2f, %.2f, %.2f", place.x, place.y, place.z);
      for (auto& component : node.Components()) DrawComponent(*component);
      for (size_t i = 0; i < node.Children().size(); i++) DrawNode(*node.Children()[i]);
      ImGui::TreePop();
    }
    ImGui::PopID();
  }
  static void DrawComponent(const Component& component) {
    std::string line = component.Class().name;
    if (component.Class().type)
      EachField(*component.Class().type, [&](const Field& field) {
        line += fmt::format(" {}={}", field.name, WriteText(field.type(), field.In(&component)));
      });
    ImGui::TextWrapped("%s", line.c_str());
  }
};
}  // namespace

std::vector<std::pair<std::string, std::unique_ptr<DebugPage>>> BuiltInPages() {
  std::vector<std::pair<std::string, std::unique_ptr<DebugPage>>> pages;
  pages.emplace_back("Console", std::make_unique<LogPage>());
  pages.emplace_back("Profiler/Frame", std::make_unique<FramePage>());
  pages.emplace_back("World", std::make_unique<WorldPage>());
  return pages;
}
