#include "framework/DebugConsole.h"

#include <imgui.h>

#include <algorithm>
#include <vector>

#include "base/Log.h"
#include "base/Time.h"
#include "framework/DebugPages.h"
#include "framework/Script.h"

namespace {
struct Entry {
  std::string path;
  std::unique_ptr<DebugPage> page;
};
struct State {
  std::vector<Entry> entries;
  std::vector<std::unique_ptr<DebugPage>> retired;  // a button may unregister the page that is drawing it
  DebugPage* selected = nullptr;
  bool isVisible = false, isFull = false;
  State() {
    for (auto& [path, page] : BuiltInPages()) entries.push_back({path, std::move(page)});
    for (Entry& entry : entries) entry.page->Initialize();
    selected = entries.front().page.get();
  }
};
State& Now() {
  static State* state = new State;  // pages may listen to the log until the very end
  return *state;
}

void Select(DebugPage* page) {
  if (page == Now().selected) return;
  if (Now().selected) Guarded("console page", [] { Now().selected->Leave(); });
  Now().selected = page;
  if (page) Guarded("console page", [&] { page->Enter(); });
}

bool IsInGroup(std::string_view path, std::string_view group) {
  return path.starts_with(group) && (path.size() == group.size() || path[group.size()] == '/');
}

void DrawPageList() {
  ImGui::BeginChild("pages", {220, 0}, true);
  for (size_t i = 0; i < Now().entries.size(); i++) {
    Entry& entry = Now().entries[i];
    if (ImGui::Selectable(entry.path.c_str(), entry.page.get() == Now().selected)) Select(entry.page.get());
  }
  ImGui::EndChild();
}
}  // namespace

void DebugConsole::RegisterPage(std::string path, std::unique_ptr<DebugPage> page) {
  UnregisterPage(path);
  DebugPage& added = *page;
  Now().entries.push_back({std::move(path), std::move(page)});
  Guarded("console page", [&] { added.Initialize(); });
}

void DebugConsole::UnregisterPage(std::string_view path) {
  std::erase_if(Now().entries, [&](Entry& entry) {
    if (!IsInGroup(entry.path, path)) return false;
    if (entry.page.get() == Now().selected) Select(nullptr);
    Guarded(entry.path, [&] { entry.page->Shutdown(); });
    Now().retired.push_back(std::move(entry.page));
    return true;
  });
}

bool DebugConsole::SelectPage(std::string_view path) {
  auto found = std::ranges::find(Now().entries, path, &Entry::path);
  if (found == Now().entries.end()) return false;
  Select(found->page.get());
  return true;
}

DebugPage* DebugConsole::SelectedPage() { return Now().selected; }
bool DebugConsole::IsVisible() { return Now().isVisible; }
void DebugConsole::SetVisible(bool visible) { Now().isVisible = visible; }
void DebugConsole::SetFullWindow(bool full) { Now().isFull = full; }

void DebugConsole::Update() {
  Now().retired.clear();
  if (!Now().isVisible || !Now().selected) return;
  Guarded("console page", [] { Now().selected->Update(Time.delta, Time.realDelta); });
}

void DebugConsole::Draw() {
  if (!Now().isVisible || !ImGui::GetCurrentContext()) return;
  if (!Now().isFull) {
    ImGui::Begin("Developer", nullptr, ImGuiWindowFlags_AlwaysAutoResize);
    if (ImGui::Button("Open")) Now().isFull = true;
    ImGui::End();
    return;
  }
  bool isOpen = true;
  ImGui::SetNextWindowSize({900, 520}, ImGuiCond_FirstUseEver);
  if (ImGui::Begin("Developer console", &isOpen)) {
    DrawPageList();
    ImGui::SameLine();
    ImGui::BeginChild("page");
    if (Now().selected) Guarded("console page", [] { Now().selected->Draw(); });
    ImGui::EndChild();
  }
  ImGui::End();
  Now().isFull = isOpen && Now().isFull;
}

void DebugConsole::Reset() {
  while (!Now().entries.empty()) UnregisterPage(std::string(Now().entries.back().path));
  Now() = {};
}

// console Profiler/World
SCRIPT_VERB(console, args) {
  std::string path = args.Next();
  if (!DebugConsole::SelectPage(path)) FailStep("there is no page '{}'", path);
  DebugConsole::SetVisible(true);
  DebugConsole::SetFullWindow(true);
  co_return;
}
