#include "game/screens/growth/UIWidgetNest.h"

#include "base/Format.h"
#include "base/Time.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/audio/Audio.h"
#include "game/common/GameEvents.h"
#include "game/common/GameUtil.h"
#include "game/common/Res.h"
#include "game/common/ShowQuickTip.h"
#include "game/config/GlobalConfig.h"
#include "game/config/ResType.h"
#include "game/player/BagData.h"
#include "game/player/GameTutorialData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/PurchaseData.h"
#include "game/player/ResData.h"
#include "game/screens/common/Tips.h"
#include "game/screens/store/UISmallVipPanel.h"

REGISTER(Widget, UIWidgetNest);

static constexpr int MinutesSaved = 60;  // by a video or an Hourglass

// False when no egg lies there any more.
static bool SpeedUpEgg(int nestNo) {
  PetData* egg = Bag().GetPetData(Bag().GetNestData(nestNo)->eggId);
  return egg && egg->SpeedUp(MinutesSaved);
}

void UIWidgetNest::InitByData(int nestNo) {
  _nestNo = nestNo;
  _featureName = Nest().FeatureName();
  m_goBtn->SetActive(false);
  m_goSpeedUp->InitByRewardKey("hatch_egg");
  m_goSpeedUp->BeforeClick.push_back({Ref<Referable>(this), [this] { return CanSpeedUp(); }});
  // Counts even if the window closes during the video.
  m_goSpeedUp->OnSuccess.Add(&Bag(), [nestNo, nest = Ref(this)] {
    if (SpeedUpEgg(nestNo) && nest) nest->PlaySpeedUpAni();
  });
  OnMonthlyCardPurchased.Add<&UIWidgetNest::UpdateLockStatus>(this);
  RefreshStatus();
}

NestData& UIWidgetNest::Nest() const { return *Bag().GetNestData(_nestNo); }
PetData* UIWidgetNest::Egg() const { return Bag().GetPetData(Nest().eggId); }
Vec2 UIWidgetNest::GetNestTopCanvasPos() const {
  return RectTransform::Of(m_imgEggIcon->GetNode()).ScreenRect().Center();
}

// ---- What it shows

void UIWidgetNest::RefreshStatus() {
  UpdateLockStatus();
  UpdateHatchingStatus();
}

// A nest whose card has ended stays open until it is empty.
bool UIWidgetNest::IsNestUnlock() const { return Nest().IsUnlock() || !Nest().IsNestEmpty(); }

static bool IsOpenedByCard(const std::string& feature) {
  const auto* config = GameUnlockData::GetUnlockConfig(feature, FeatureLockPhaseType::Usability);
  return config && config->UnlockData.LockType == FeatureLockType::VipFeature;
}

void UIWidgetNest::UpdateLockStatus() {
  bool isUnlocked = IsNestUnlock();
  m_goUnlocked->SetActive(isUnlocked);
  m_goLocked->SetActive(!isUnlocked);
  m_goVipIcon->SetActive(!isUnlocked && IsOpenedByCard(_featureName));
}

void UIWidgetNest::UpdateHatchingStatus() {
  const PetData* egg = Egg();
  if (!egg || !egg->IsHatching) {
    Nest().StopHatchingEgg();  // forgets an egg that is gone
    egg = nullptr;
  }
  m_goEmpty->SetActive(!egg);
  m_goHatching->SetActive(egg);
  if (egg) return ShowHatching(*egg);
  isHatching = false;
  m_goBtn->SetActive(false);
  Animator::PlayOn(&GetNode(), "Empty");
}

void UIWidgetNest::ShowHatching(const PetData& egg) {
  bool isFinished = egg.IsHatchingFinish();
  const Config::ItemBaseInfo& item = egg.GetItemBaseInfo();
  Util::Res::LoadSprite(*m_imgEggTire, FormatText("egg_Tire{0}", static_cast<int>(item.Tire)));
  Util::Res::LoadSprite(*m_imgEggIcon, egg.GetItemBaseTypeInfo().ItemIcon);
  m_goFinishHatching->SetActive(isFinished);
  m_textTime->GetNode().SetActive(!isFinished);
  m_textFinish->GetNode().SetActive(isFinished);
  Animator::PlayOn(&GetNode(), isFinished ? "HatchingFinish" : isHatching ? "Hatching" : "StartHatching");
  isHatching = true;
  if (isFinished) {
    m_goBtn->SetActive(false);
    m_imgTimeProgress->fill = 1;
    Audio::PlayInterface("sfx_ui_EggSuccess");
  } else {
    UpdateHatchingTime();
    CheckTutorial();
  }
}

void UIWidgetNest::UpdateHatchingTime() {
  const PetData* egg = Egg();
  if (!egg) return;
  if (egg->IsHatchingFinish()) return m_goFinishHatching->IsActive() ? void() : UpdateHatchingStatus();
  m_imgTimeProgress->fill = egg->GetHatchingProgress();
  m_textTime->SetText(egg->GetSmartLeftTime());
}

void UIWidgetNest::OnUpdate() {
  if (!isHatching || isSpeedUp) return;
  _tempTime += Time.delta;
  if (_tempTime < 1) return;
  _tempTime -= 1;
  UpdateHatchingTime();
}

// ---- Taps

void UIWidgetNest::OnClickUnlockedNestBtn() {
  const PetData* egg = isHatching ? Egg() : nullptr;  // not while it still flies here
  if (!egg) return;
  GameTutorialData& tutorial = Tutorial();
  if (!egg->IsHatchingFinish()) {
    if (_nestNo == 1) tutorial.FinishSmallStep("pet", "clickNest1");
    m_goBtn->SetActive(true);
    return SetSpeedUpBtnStatus();
  }
  if (_nestNo <= 2) tutorial.FinishSmallStep("pet", FormatText("clickNest{0}Get", _nestNo));
  Nest().StopHatchingEgg();
  RefreshStatus();
}

// An egg that is taken out loses its progress, speed-ups included.
void UIWidgetNest::OnClickBackBtn() {
  Nest().StopHatchingEgg();
  RefreshStatus();
}

void UIWidgetNest::OnClickTireBgBtn() {
  UIWidgetResDetailTip::Show(ResData::GetItemId(ResType::Hourglass), RectTransform::Of(m_btnTireBg->GetNode()));
}

void UIWidgetNest::OnClickLockedNestBtn() {
  ShowQuickTipText(Unlocks().GetLockString(_featureName));
  if (IsOpenedByCard(_featureName)) CheckShowVip();
}

// ---- Speed-up

// One way at a time: the video when it costs nothing or there is no Hourglass.
void UIWidgetNest::SetSpeedUpBtnStatus() {
  bool isFree = Purchases().IsRemoveAds() && !m_goSpeedUp->IsCoolDown();
  bool isVideo = (isFree || Resources().GetRes(ResType::Hourglass) < 1) &&
                 !Tutorial().IsRunningTutorial("pet", "clickFreeSpeedUp");
  m_goSpeedUp->GetNode().SetActive(isVideo);
  m_btnTicketSpeedUp->GetNode().SetActive(!isVideo);
}

// Not during the animation of the last speed-up, which may have finished the egg.
bool UIWidgetNest::CanSpeedUp() const {
  const PetData* egg = Egg();
  return !isSpeedUp && egg && !egg->IsHatchingFinish();
}

void UIWidgetNest::OnClickTicketSpeedUpBtn() {
  ResData& wallet = Resources();
  if (wallet.GetRes(ResType::Hourglass) < 1) return ShowQuickTip("UIQuickTips:ResNotEnough");
  if (!CanSpeedUp() || !Util::GameUtil::CanClick("TicketSpeedUp", 0.1f)) return;
  wallet.UseRes(ResType::Hourglass, 1);
  Tutorial().FinishSmallStep("pet", "clickFreeSpeedUp");
  SpeedUpEgg(_nestNo);
  PlaySpeedUpAni();
  SetSpeedUpBtnStatus();
}

Task<> UIWidgetNest::PlaySpeedUpAni() {
  constexpr float Seconds = 0.75f;
  const PetData& egg = *Egg();
  isSpeedUp = true;
  Animator::PlayOn(&GetNode(), "SpeedUp");
  Audio::PlayInterface("sfx_ui_Eggaccelerate");
  Tween::To({*m_imgTimeProgress, "fill"}, egg.GetHatchingProgress(), Seconds);
  auto left = static_cast<double>(egg.GetLeftHatchingTick());
  Tween::Count(*this, left + static_cast<double>(MinutesSaved * TimeSpan::PerMinute), std::max(0.0, left), Seconds,
               [this](double ticks) { m_textTime->SetText(SmartTimeText({static_cast<int64_t>(ticks)})); });
  co_await Delay(Seconds);
  isSpeedUp = false;
  UpdateHatchingStatus();
  SetSpeedUpBtnStatus();  // the video may have been the last free one of the day
}

// ---- Tutorial

void UIWidgetNest::CheckTutorial() {
  Node* nest = &m_btnUnlockedNest->GetNode();
  if (_nestNo == 2) Tutorial().CheckShow("pet", "clickNest2Get", nest, 1);
  if (_nestNo != 1) return;
  Tutorial().CheckShow("pet", "clickNest1", nest, 0.5f);
  Tutorial().CheckShow("pet", "clickNest1Get", nest, 1);
  if (!Tutorial().IsRunningTutorial("pet", "clickFreeSpeedUp")) return;
  m_goBtn->SetActive(true);
  SetSpeedUpBtnStatus();
  Tutorial().CheckShow("pet", "clickFreeSpeedUp", &m_btnTicketSpeedUp->GetNode());
}
