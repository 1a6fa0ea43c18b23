#pragma once
// Saves a picture of the screen, which the player can share, and tells where it is. The share type selects a title,
// which is not used yet.
#include "base/Task.h"
#include "framework/Widget.h"

class UIWidgetShareBtn : public Widget {
 public:
  enum class ShareType { GachaResult, EquipShow, BattleWin };
  void SetShareType(ShareType type) { _shareType = type; }

 private:
  Task<> OnClickShareBtn();
  ShareType _shareType = ShareType::EquipShow;
  Bound<Button> m_btnShare{this, "m_btnShare", &UIWidgetShareBtn::OnClickShareBtn};
};
