#include "ui/Toggle.h"

REGISTER(Component, Toggle);
REGISTER(Component, ToggleGroup);

void Toggle::Created() {
  if (!group) group = GetNode().GetInParents<ToggleGroup>();
  if (group) group->members.emplace_back(this);
  Show();
}

void Toggle::Show() {
  if (on) on->SetActive(isOn);
  if (off) off->SetActive(!isOn);
}

void Toggle::SetOn(bool value) {
  if (value == isOn || (!value && group && !group->MayBeOff(*this))) return;
  isOn = value;
  Show();
  if (isOn && group) group->SwitchOffOthers(*this);
  onChange.Call(isOn);
}

void Toggle::Clicked(const Touch& touch) {
  Control::Clicked(touch);
  if (IsInteractable()) SetOn(!isOn);
}

bool ToggleGroup::MayBeOff(const Toggle& toggle) const {
  if (allowNone) return true;
  for (const Ref<Toggle>& member : members)
    if (member && member.Get() != &toggle && member->isOn) return true;
  return false;
}

void ToggleGroup::SwitchOffOthers(Toggle& chosen) {
  std::erase_if(members, [](const Ref<Toggle>& member) { return !member; });
  for (size_t i = 0; i < members.size(); i++)
    if (members[i] && members[i].Get() != &chosen) members[i]->SetOn(false);
}
