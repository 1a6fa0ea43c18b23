#pragma once
// Shares a picture of the screen with the store's community, under a title that tells what it shows.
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
