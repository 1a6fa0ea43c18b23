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
struct ConsoleState {
  std::vector<Entry> entries;
  std::vector<std::unique_ptr<DebugPage>> retired;  // a button may unregister the page that is drawing it
  DebugPage* selected = nullptr;
  bool isVisible = true, isFull = false;
  ConsoleState() {
    for (auto& [path, page] : BuiltInPages()) entries.push_back({path, std::move(page)});
    for (Entry& entry : entries) entry.page->Initialize();
    selected = entries.front().page.get();
  }
};
ConsoleState& Console() {
  static ConsoleState* state = new ConsoleState;  // pages may listen to the log until the very end
  return *state;
}

void Select(DebugPage* page) {
  if (page == Console().selected) return;
  if (Console().selected) Guarded("console page", [] { Console().selected->Leave(); });
  Console().selected = page;
  if (page) Guarded("console page", [&] { page->Enter(); });
}

bool IsInGroup(std::string_view path, std::string_view group) {
  return path.starts_with(group) && (path.size() == group.size() || path[group.size()] == '/');
}

void DrawPageList() {
  ImGui::BeginChild("pages", {160, 0}, true);
  for (size_t i = 0; i < Console().entries.size(); i++) {
    Entry& entry = Console().entries[i];
    if (ImGui::Selectable(entry.path.c_str(), entry.page.get() == Console().selected)) Select(entry.page.get());
  }
  ImGui::EndChild();
}
}  // namespace

void ButtonPage::Draw() {
  for (const Entry& button : buttons) {
    if (button.drawFields) button.drawFields();
    if (ImGui::Button(button.name.c_str(), {0, 30})) button.press();
  }
}
bool ButtonPage::Press(std::string_view name) {
  auto found = std::ranges::find(buttons, name, &Entry::name);
  if (found == buttons.end()) return false;
  found->press();
  return true;
}
std::string ButtonPage::Names() const {
  std::string names;
  for (const Entry& button : buttons) names += " " + button.name;
  return names;
}

void DebugConsole::RegisterPage(std::string path, std::unique_ptr<DebugPage> page) {
  if (!isAllowed) return;
  UnregisterPage(path);
  DebugPage& added = *page;
  Console().entries.push_back({std::move(path), std::move(page)});
  Guarded("console page", [&] { added.Initialize(); });
}

void DebugConsole::UnregisterPage(std::string_view path) {
  std::erase_if(Console().entries, [&](Entry& entry) {
    if (!IsInGroup(entry.path, path)) return false;
    if (entry.page.get() == Console().selected) Select(nullptr);
    Guarded(entry.path, [&] { entry.page->Shutdown(); });
    Console().retired.push_back(std::move(entry.page));
    return true;
  });
}

bool DebugConsole::SelectPage(std::string_view path) {
  auto found = std::ranges::find(Console().entries, path, &Entry::path);
  if (found == Console().entries.end()) return false;
  Select(found->page.get());
  return true;
}

DebugPage* DebugConsole::SelectedPage() { return Console().selected; }
bool DebugConsole::IsVisible() { return isAllowed && Console().isVisible; }
void DebugConsole::SetVisible(bool visible) { Console().isVisible = visible; }
void DebugConsole::SetFullWindow(bool full) { Console().isFull = full; }

void DebugConsole::Update() {
  Console().retired.clear();
  if (!IsVisible() || !Console().selected) return;
  Guarded("console page", [] { Console().selected->Update(Time.delta, Time.realDelta); });
}

void DebugConsole::Draw() {
  if (!IsVisible() || !ImGui::GetCurrentContext()) return;
  if (!Console().isFull) {
    ImGui::SetNextWindowPos({}, ImGuiCond_FirstUseEver);
    ImGui::Begin("Developer", nullptr, ImGuiWindowFlags_AlwaysAutoResize | ImGuiWindowFlags_NoTitleBar);
    if (ImGui::Button("Developer")) Console().isFull = true;
    ImGui::End();
    return;
  }
  bool isOpen = true;
  // At the right edge, so that the game stays visible beside it.
  const ImVec2 screen = ImGui::GetIO().DisplaySize;
  ImGui::SetNextWindowPos({screen.x, 0}, ImGuiCond_FirstUseEver, {1, 0});
  ImGui::SetNextWindowSize({screen.x * 0.4f, screen.y}, ImGuiCond_FirstUseEver);
  if (ImGui::Begin("Developer console", &isOpen)) {
    DrawPageList();
    ImGui::SameLine();
    ImGui::BeginChild("page");
    if (Console().selected) Guarded("console page", [] { Console().selected->Draw(); });
    ImGui::EndChild();
  }
  ImGui::End();
  Console().isFull = isOpen && Console().isFull;
}

void DebugConsole::Reset() {
  while (!Console().entries.empty()) UnregisterPage(std::string(Console().entries.back().path));
  Console() = {};
}

// develop: enables developer pages and keys, as --dev does, but does not draw them
SCRIPT_VERB(develop, args) {
  DebugConsole::isAllowed = true;
  co_return;
}

// console Profiler/Frame
SCRIPT_VERB(console, args) {
  std::string path = args.Next();
  if (!DebugConsole::SelectPage(path))
    FailStep("there is no page '{}'; most exist only after `develop`, `start`", path);
  DebugConsole::SetVisible(true);
  DebugConsole::SetFullWindow(true);
  co_return;
}

// press 加钱100: a button of the page that is shown
SCRIPT_VERB(press, args) {
  std::string name = args.Next();
  auto* page = dynamic_cast<ButtonPage*>(DebugConsole::SelectedPage());
  if (!page) FailStep("no page with buttons is open; `console PAGE` opens one");
  if (!page->Press(name)) FailStep("there is no button '{}'; the page has{}", name, page->Names());
  co_return;
}
