#include "ui/Dropdown.h"

#include "ui/Button.h"
#include "ui/Pointer.h"

REGISTER(Component, Dropdown);

void Dropdown::Created() {
  if (item) item->SetActive(false);
  Close();
  Show();
}

void Dropdown::SetValue(int index) {
  if (index == value || index < 0 || index >= static_cast<int>(options.size())) return;
  value = index;
  Show();
  onChange.Call(value);
}

void Dropdown::SetOptions(std::vector<std::string> texts) {
  options = std::move(texts);
  value = std::clamp(value, 0, std::max(0, static_cast<int>(options.size()) - 1));
  Close();
  Show();
}

void Dropdown::Show() {
  if (caption) caption->SetText(options.empty() ? "" : options[static_cast<size_t>(value)]);
}

bool Dropdown::IsOpen() const { return list && list->IsActive(); }

void Dropdown::Clicked(const Touch& touch) {
  Control::Clicked(touch);
  if (!IsInteractable()) return;
  IsOpen() ? Close() : Open();
}

void Dropdown::Open() {
  if (!list || !item) return;
  Close();
  for (int i = 0; i < static_cast<int>(options.size()); i++) {
    Node* row = items.emplace_back(item->Copy(item->Parent())).Get();
    row->SetActive(true);
    if (auto* label = row->GetInChildren<Label>()) {
      label->SetText(options[static_cast<size_t>(i)]);
      label->heavy = i == value;
    }
    if (Node* mark = row->Find("chosen")) mark->SetActive(i == value);
    if (auto* button = row->GetInChildren<Button>())
      button->onClick.Add(this, [this, i] {
        Close();
        SetValue(i);
      });
  }
  list->SetActive(true);
}

void Dropdown::Close() {
  if (list) list->SetActive(false);
  for (const Ref<Node>& row : items)
    if (row) row->Destroy();
  items.clear();
}

void Dropdown::Update() {
  if (!IsOpen() || !Pointer::IsPressedNow()) return;
  Vec2 at = Pointer::Position();
  if (!GetRect().ScreenRect().Contains(at) && !RectTransform::Of(*list).ScreenRect().Contains(at)) Close();
}
