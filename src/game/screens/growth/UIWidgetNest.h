#pragma once
// One of the five nests. An egg in it hatches while time goes by, also while the game is closed; the player may hurry
// it by an hour for a video or an Hourglass, or take it out. A tap on a nest that is done brings the pet.
#include "base/Task.h"
#include "framework/Widget.h"
#include "game/player/PetData.h"
#include "game/screens/common/RewardVideoBtn.h"

class UIWidgetNest : public Widget {
 public:
  void OnUpdate() override;
  void InitByData(int nestNo);
  void RefreshStatus();
  void CheckTutorial();
  Vec2 GetNestTopCanvasPos() const;  // where the egg lies

 private:
  NestData& Nest() const;
  PetData* Egg() const;  // null while the nest is empty
  bool IsNestUnlock() const;
  void UpdateLockStatus();
  void UpdateHatchingStatus();
  void ShowHatching(const PetData& egg);
  void UpdateHatchingTime();
  void SetSpeedUpBtnStatus();
  bool CanSpeedUp() const;
  Task<> PlaySpeedUpAni();

  void OnClickUnlockedNestBtn();
  void OnClickTicketSpeedUpBtn();
  void OnClickBackBtn();
  void OnClickMaskBtn() { m_goBtn->SetActive(false); }
  void OnClickTireBgBtn();
  void OnClickLockedNestBtn();

  int _nestNo = 0;
  std::string _featureName;  // opens this nest
  bool isHatching = false;   // an egg is shown in it
  bool isSpeedUp = false;    // the speed-up animation is playing
  float _tempTime = 0;       // seconds since the time was written
  Bound<Node> m_goUnlocked{this, "m_goUnlocked"};
  Bound<Button> m_btnUnlockedNest{this, "m_goUnlocked/m_btnUnlockedNest", &UIWidgetNest::OnClickUnlockedNestBtn};
  Bound<Node> m_goEmpty{this, "m_goUnlocked/m_btnUnlockedNest/m_goEmpty"};
  Bound<Node> m_goHatching{this, "m_goUnlocked/m_btnUnlockedNest/m_goHatching"};
  Bound<Image> m_imgEggTire{this, "m_goUnlocked/m_btnUnlockedNest/m_goHatching/m_imgEggTire"};
  Bound<Node> m_goFinishHatching{this, "m_goUnlocked/m_btnUnlockedNest/m_goHatching/m_goFinishHatching"};
  Bound<Image> m_imgTimeProgress{this, "m_goUnlocked/m_btnUnlockedNest/m_goHatching/m_goProgressBar/m_imgTimeProgress"};
  Bound<Label> m_textTime{this, "m_goUnlocked/m_btnUnlockedNest/m_goHatching/m_goProgressBar/m_textTime"};
  Bound<Label> m_textFinish{this, "m_goUnlocked/m_btnUnlockedNest/m_goHatching/m_goProgressBar/m_textFinish"};
  Bound<Image> m_imgEggIcon{this, "m_goUnlocked/m_btnUnlockedNest/m_goHatching/m_imgEggIcon"};
  Bound<Button> m_btnTireBg{this, "m_goUnlocked/m_goBtn/m_btnTireBg", &UIWidgetNest::OnClickTireBgBtn};
  Bound<Node> m_goBtn{this, "m_goUnlocked/m_goBtn"};
  Bound<Button> m_btnMask{this, "m_goUnlocked/m_goBtn/m_btnMask", &UIWidgetNest::OnClickMaskBtn};
  Bound<RewardVideoBtn> m_goSpeedUp{this, "m_goUnlocked/m_goBtn/m_goSpeedUp"};
  Bound<Button> m_btnTicketSpeedUp{this, "m_goUnlocked/m_goBtn/m_btnTicketSpeedUp",
                                   &UIWidgetNest::OnClickTicketSpeedUpBtn};
  Bound<Button> m_btnBack{this, "m_goUnlocked/m_goBtn/m_btnBack", &UIWidgetNest::OnClickBackBtn};
  Bound<Node> m_goLocked{this, "m_goLocked"};
  Bound<Button> m_btnLockedNest{this, "m_goLocked/m_btnLockedNest", &UIWidgetNest::OnClickLockedNestBtn};
  Bound<Node> m_goVipIcon{this, "m_goLocked/m_btnLockedNest/m_goVipIcon"};
};
