#pragma once
// Pages for developers over the running game, drawn in immediate mode with ImGui. Without a picture nothing is drawn,
// but the pages can be registered and asked all the same.
#include <memory>
#include <string>
#include <string_view>

// One page. Only the selected page of a visible console is updated and drawn.
class DebugPage {
 public:
  virtual ~DebugPage() = default;
  virtual void Initialize() {}  // when it is registered
  virtual void Enter() {}       // when it is selected
  virtual void Update([[maybe_unused]] float seconds, [[maybe_unused]] float realSeconds) {}
  virtual void Draw() = 0;  // ImGui calls, inside a window that scrolls
  virtual void Leave() {}
  virtual void Shutdown() {}  // when it is unregistered
};

namespace DebugConsole {
// A path such as "Profiler/Battery" puts the page into a group. A page at the same path is replaced.
void RegisterPage(std::string path, std::unique_ptr<DebugPage> page);
void UnregisterPage(std::string_view path);  // or a whole group
bool SelectPage(std::string_view path);      // false when there is none
DebugPage* SelectedPage();

bool IsVisible();
void SetVisible(bool visible);
void SetFullWindow(bool full);  // else only a small button to open it

void Update();  // once a frame
void Draw();    // by whoever has begun an ImGui frame
void Reset();   // hidden, with the built-in pages only
}  // namespace DebugConsole
