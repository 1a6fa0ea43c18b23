#pragma once
// A button that opens a list of options, one of which is chosen.
#include "ui/Control.h"
#include "ui/Label.h"

class Dropdown : public Control {
 public:
  std::vector<std::string> options;
  Ref<Label> caption;  // shows the chosen option
  Ref<Node> list;      // shown while open
  Ref<Node> item;      // one option: a Label and a Button somewhere inside; is copied for each
  RECORD_OF(Dropdown, Control, options, value, caption, list, item)

  CallbackList<int> onChange{"onChange"};  // not when the value stays the same
  int Value() const { return value; }
  void SetValue(int index);
  void SetOptions(std::vector<std::string> texts);
  void Open();
  void Close();
  bool IsOpen() const;

  void Created() override;
  void Update() override;  // a press elsewhere closes the list
  void Clicked(const Touch&) override;

 private:
  void Show();
  int value = 0;
  std::vector<Ref<Node>> items;
};
