#pragma once
// Developer pages over the running game, drawn in immediate mode with ImGui. Runs without pictures draw nothing, but
// pages can still be registered and used.
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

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

// A page of buttons, one below the other. Scripts can press them too, also in headless runs.
class ButtonPage : public DebugPage {
 public:
  void Draw() override;
  bool Press(std::string_view name);  // false when there is no such button
  std::string Names() const;          // of all buttons

 protected:
  struct Entry {
    std::string name;
    std::function<void()> press;
    std::function<void()> drawFields = {};  // inputs, drawn above the button
  };
  std::vector<Entry> buttons;
};

namespace DebugConsole {
// The developer setting, --dev. Without it the console stays hidden, RegisterPage does nothing and developer keys are
// ignored.
inline bool isAllowed = false;

// A path such as "Profiler/Battery" puts the page into a group. A page at the same path is replaced.
void RegisterPage(std::string path, std::unique_ptr<DebugPage> page);
void UnregisterPage(std::string_view path);  // or a whole group
bool SelectPage(std::string_view path);      // false when there is none
DebugPage* SelectedPage();

bool IsVisible();
void SetVisible(bool visible);
void SetFullWindow(bool full);  // false: shows only a small button that opens it

void Update();  // once a frame
void Draw();    // within an ImGui frame
void Reset();   // back to the built-in pages
}  // namespace DebugConsole
