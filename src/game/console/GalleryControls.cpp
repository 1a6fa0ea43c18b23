// Shows the common parts of windows, with one list of options open.
#include "framework/Windows.h"
#include "ui/Dropdown.h"
#include "ui/InputField.h"

namespace {
class GalleryControls : public Window {
 public:
  void OnCreate() override {
    m_sort->Open();
    m_code->Focus();
  }

 private:
  Bound<Dropdown> m_sort{this, "list/content/sheet/sort"};
  Bound<InputField> m_code{this, "list/content/sheet/code"};
};
REGISTER(Window, GalleryControls);
}  // namespace
