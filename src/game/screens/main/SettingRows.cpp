#include "game/screens/main/SettingRows.h"

#include "base/Preferences.h"
#include "base/Time.h"
#include "engine/audio/Audio.h"
#include "framework/DebugConsole.h"
#include "framework/Localization.h"
#include "game/common/CloudBackend.h"
#include "game/common/JoystickControl.h"
#include "game/common/QualitySettingHelper.h"
#include "game/common/ShowQuickTip.h"
#include "game/common/ShowRewards.h"
#include "game/common/ShowWaiting.h"
#include "game/common/StorePlatform.h"
#include "game/common/Text.h"
#include "game/player/BagData.h"
#include "game/player/PurchaseData.h"

namespace {
template <class T>
void Keep(const std::string& key, T value) {
  Settings.Set(key, value);
  Settings.Save();
}
}  // namespace

// ---- Volumes

void UIWidgetSettingSlider::InitBySettingKey(const std::string& settingKey) {
  UIWidgetSettingBase::InitBySettingKey(settingKey);
  m_sliderBar->max = 1;
  m_sliderBar->SetValue(Settings.Get(settingKey, 1.f));
}

void UIWidgetSettingSlider::OnSliderBarChange(float value) {
  Keep(m_settingKey, value);
  if (m_settingKey == "Setting.MusicVolume") return Audio::SetVolume(Audio::Group::Music, value);
  if (m_settingKey != "Setting.SoundVolume") return;
  // Interface sounds have a volume of their own, but no slider: this one sets both.
  Keep("Setting.UISoundVolume", value);
  Audio::SetVolume(Audio::Group::Sound, value);
  Audio::SetVolume(Audio::Group::Interface, value);
}
REGISTER(Widget, UIWidgetSettingSlider);

// ---- Switches

namespace {
struct SwitchSetting {
  const char* key;
  bool isOnAtFirst;
  void (*apply)(bool isOn);
};
constexpr SwitchSetting Switches[] = {
    {"Setting.Vibrate", true, [](bool isOn) { Preferences.Set("is_vibrate_on", isOn ? 1 : 0); }},  // for the phone
    {"Setting.Quality", true, QualitySettingHelper::SetQuality},
    {"Setting.JoystickHide", false,
     [](bool isOn) {
       if (auto* joystick = JoystickControl::Instance()) joystick->ShowJoystick = !isOn;
     }},
    {"Setting.DamageFloat", true, [](bool) {}},  // read by each damage number
};
// Others are off at first, and only stored.
SwitchSetting SwitchOf(const std::string& key) {
  const auto* found = std::ranges::find(Switches, key, &SwitchSetting::key);
  return found != std::end(Switches) ? *found : SwitchSetting{"", false, [](bool) {}};
}
}  // namespace

void UIWidgetSettingToggle::InitBySettingKey(const std::string& settingKey) {
  UIWidgetSettingBase::InitBySettingKey(settingKey);
  m_toggleBtn->SetOn(Settings.Get(settingKey, SwitchOf(settingKey).isOnAtFirst));
}

void UIWidgetSettingToggle::OnToggleBtnChange(bool isOn) {
  Keep(m_settingKey, isOn);
  SwitchOf(m_settingKey).apply(isOn);
  if (m_settingKey == "Setting.Vibrate") CheckOpenDebug();
}

// Operators open the developer pages by toggling the vibration several times quickly.
void UIWidgetSettingToggle::CheckOpenDebug() {
  constexpr double maxInterval = 2;  // seconds between two changes
  constexpr int requiredClicks = 5;
  std::optional<CloudUser> user = Cloud.CurrentUser();
  if (!user || !user->admin) return;
  clickCount = Time.game - lastClickTime > maxInterval ? 1 : clickCount + 1;
  lastClickTime = Time.game;
  if (clickCount < requiredClicks) return;
  if (!DebugConsole::isAllowed) ShowQuickTip("DebugConsole:NeedsDev");
  DebugConsole::SetVisible(!DebugConsole::IsVisible());
  clickCount = 0;
}
REGISTER(Widget, UIWidgetSettingToggle);

// ---- Gift codes

namespace {
Task<GiftRedemptionResult> AskStore(std::string giftCode) {
  GiftRedemptionResult failed{.Message = Localization::GetString("StorePlatform:Offline")};
  if (!Store.GetUnionId || !Store.RedeemGiftCode) co_return failed;
  try {
    std::string account = co_await Store.GetUnionId();
    if (account.empty()) {
      failed.Message = Localization::GetString("StorePlatform:SignedOut");
      co_return failed;
    }
    GiftRedemptionResult result = co_await Store.RedeemGiftCode(giftCode, account);
    co_return result;
  } catch (const std::exception& e) {
    Log::Error("Gift code: {}", e.what());
  }
  co_return failed;
}

// Equipment and eggs come piece by piece.
bool IsPiece(int itemId) {
  const Config::ItemBaseInfo* item = Tables::TbItemBaseInfo.GetOrDefault(itemId);
  return item && item->ItemBaseType_Ref->ItemType == ItemType::Equip;
}

// Skips names that are no number, and counts below 1.
std::vector<ItemReward> RewardsOf(const std::vector<RedeemedItemInfo>& items) {
  constexpr int MostPieces = 100;
  std::vector<ItemReward> rewards;
  for (const RedeemedItemInfo& item : items) {
    const int id = item.ItemId();
    if (!id || item.Number <= 0)
      Log::Error("A gift code gives {} of the unknown item {}", item.Number, item.Name);
    else if (IsPiece(id))
      rewards.insert(rewards.end(), std::min(item.Number, MostPieces), {id, 1});
    else
      rewards.push_back({id, item.Number});
  }
  return rewards;
}

// Goes on when the window is closed: by now the code may be used up.
Task<> Redeem(std::string giftCode) {
  GiftRedemptionResult result;
  {
    Waiting waiting;
    result = co_await AskStore(giftCode);
  }
  if (!result.IsSuccess) co_return ShowQuickTipText(Util::Text::WithoutMarkup(Localization::GetString(result.Message)));
  // Delivered numbers are saved in the same file as the goods, so that these are given once.
  if (Purchases().DeliveredTrades.Contains(result.Number)) co_return ShowQuickTip("StorePlatform:GiftTaken");
  ShowRewardPanel(Purchases().TakeGift(result.Number, RewardsOf(result.RedeemedItems)), "");
}
}  // namespace

void UIWidgetSettingGift::OnCreate() {
  m_inputGift->onEnter.Add(this, [this] { OnClickGiftBtn(); });
}

// Calls Redeem at once: it must block a second tap, since the service answers the same code again.
void UIWidgetSettingGift::OnClickGiftBtn() {
  if (m_inputGift->Text().empty()) return ShowQuickTip("兑换码不能为空");
  Redeem(m_inputGift->Text());
}
REGISTER(Widget, UIWidgetSettingGift);
