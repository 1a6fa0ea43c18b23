#pragma once
// Labels the buttons of the launcher's message box. `loadConfig`, where it is set, can rename and reorder them for each
// kind of question; which are shown, the box decides.
#include <map>

#include "engine/Component.h"

ENUM(StyleEnum, Style_Default, Style_QuitApp, Style_RestartApp, Style_Retry, Style_StartUpdate_Notice,
     Style_DownLoadApk, Style_Clear, Style_DownZip)
ENUM(BtnEnum, BtnOK, BtnIgnore, BtnOther)
ENUM(Alignment, Left, Middle, Right)

struct StyleItem {
  Alignment Align{};
  bool Show = false;
  std::string Desc;  // the label
  RECORD(StyleItem, Align, Show, Desc)
};

class LoadStyle : public Component {
 public:
  Ref<Node> _btn_ignore, _btn_update, _btn_package;  // each with its label as a child "text"
  RECORD(LoadStyle, _btn_ignore, _btn_update, _btn_package)

  std::map<StyleEnum, std::map<BtnEnum, StyleItem>> loadConfig;

  void Created() override;
  void SetStyle(StyleEnum style);
};
