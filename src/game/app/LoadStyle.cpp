#include "game/app/LoadStyle.h"

#include "base/Log.h"
#include "engine/Node.h"
#include "framework/Localization.h"
#include "game/app/LoadText.h"
#include "ui/Label.h"

namespace {
void SetButtonText(Node& button, const std::string& text) {
  button.Find("text")->Get<Label>()->SetText(Localization::GetString(text));
}
}  // namespace

void LoadStyle::Created() {
  SetButtonText(*_btn_ignore, LoadText::Instance().Label_Btn_Ignore);
  SetButtonText(*_btn_update, LoadText::Instance().Label_Btn_Update);
  SetButtonText(*_btn_package, LoadText::Instance().Label_Btn_Package);
}

void LoadStyle::SetStyle(StyleEnum style) {
  if (style == StyleEnum::Style_Default) return;
  if (loadConfig.empty()) return Log::Error("LoadConfig is null");
  const auto& items = loadConfig[style];
  if (items.empty()) return Log::Error("LoadConfig, Can not find type:{},please check it", EnumName(style));
  for (const auto& [kind, item] : items) {
    Node& button = *(kind == BtnEnum::BtnOK ? _btn_update : kind == BtnEnum::BtnIgnore ? _btn_ignore : _btn_package);
    SetButtonText(button, item.Desc);
    button.SetActive(item.Show);
    button.SetSiblingIndex(static_cast<size_t>(item.Align));
  }
}
REGISTER(Component, LoadStyle);
