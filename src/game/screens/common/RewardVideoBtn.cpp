#include "game/screens/common/RewardVideoBtn.h"

#include <fmt/format.h>

#include "base/Time.h"
#include "framework/Localization.h"
#include "game/common/CloudBackend.h"
#include "game/common/DateUtils.h"
#include "game/common/GameEvents.h"
#include "game/common/GameUtil.h"
#include "game/common/ShowAdvertisement.h"
#include "game/common/ShowQuickTip.h"
#include "game/config/ResType.h"
#include "game/config/Shop.h"
#include "game/player/ActivityRedDotManager.h"
#include "game/player/PurchaseData.h"
#include "game/player/ResData.h"
#include "game/player/RewardVideoData.h"

REGISTER(Component, RewardVideoBtn);

void RewardVideoBtn::Created() {
  rewardBtn = GetNode().Get<Button>();
  if (rewardBtn) rewardBtn->onClick.Add<&RewardVideoBtn::OnRewardClick>(this);
  GameResChangeEventByType.Add<&RewardVideoBtn::OnResChange>(this);
  OnIapPurchased.Add<&RewardVideoBtn::RefreshStatus>(this);
}

// A key that the table lacks leaves the button unbound and off.
void RewardVideoBtn::InitByRewardKey(const std::string& rewardKey) {
  if (isInit) return;
  const Config::RewardVideoInfo* info = Tables::TbRewardVideoInfo.GetOrDefault(rewardKey);
  if (rewardBtn) rewardBtn->interactable = info;
  if (!info) return Log::Error("RewardKey {} 配置错误.不存在", rewardKey);
  _rewardVideoKey = rewardKey;
  isInit = true;
  const Node* text = GetNode().Find("root/rewardText");
  if (auto* label = text ? text->Get<Label>() : nullptr) label->SetText(Localization::GetString(info->BtnTextKey));
  RefreshStatus();
}

void RewardVideoBtn::OnResChange(const ResType& resType) {
  if (resType == ResType::AdTicket) RefreshStatus();
}

void RewardVideoBtn::RefreshStatus() {
  if (!isInit) return;
  nextRewardVideoTime = RewardVideos().GetNextRewardTime(_rewardVideoKey);
  isCoolDown = RewardVideos().IsCoolingDown(_rewardVideoKey);
  bool hasTicket = Resources().GetRes(ResType::AdTicket) > 0;
  rewardVideoType = Purchases().IsRemoveAds() ? AdRemove : hasTicket ? AdTicket : Video;

  auto show = [](const Ref<Node>& node, bool isShown) {
    if (node) node->SetActive(isShown);
  };
  show(coolDownGo, isCoolDown);
  show(rewardVideoGo, !isCoolDown && rewardVideoType == Video);
  show(adTicketGo, !isCoolDown && rewardVideoType == AdTicket);
  show(adRemoveGo, !isCoolDown && rewardVideoType == AdRemove);
  tempTime = 1;
  RefreshCoolDownTime();
}

void RewardVideoBtn::RefreshCoolDownTime() {
  if (!isCoolDown) return;
  tempTime += Time.realDelta;
  if (tempTime < 1) return;
  tempTime -= 1;
  TimeSpan left = nextRewardVideoTime - Util::DateUtils::GetFixedZoneTime();
  if (left.ticks > 0) {
    if (coolDownText)
      coolDownText->SetText(fmt::format("{:02}:{:02}:{:02}", left.Hours(), left.Minutes(), left.Seconds()));
    return;
  }
  RefreshStatus();
  ActivityRedDotManager::RefreshRedDotState();  // it covers videos too
}

bool RewardVideoBtn::CheckBeforeClick() const {
  return std::ranges::all_of(BeforeClick, [](const Condition& c) { return !c.owner || c.holds(); });
}

void RewardVideoBtn::OnRewardClick() {
  if (!isInit) return Log::Error("rewardVideoBtn 还没有初始化");
  if (!CheckBeforeClick()) return;
  if (isCoolDown) return ShowQuickTip("RewardTip.CoolDown");
  if (!Util::GameUtil::CanClick("RewardVideoBtn", 0.5f)) return;

  if (rewardVideoType == Video) {
    ShowRewardVideoPanel(_rewardVideoKey, [reward = Reward(), key = _rewardVideoKey] {
      reward();
      LogEvent("rewardVideo", {{"key", key}});
    });
    return RefreshStatus();
  }
  bool canPay = rewardVideoType == AdRemove ? Purchases().IsRemoveAds() : Resources().GetRes(ResType::AdTicket) > 0;
  if (!canPay) {
    OnFail.Call();
    return RefreshStatus();
  }
  if (rewardVideoType == AdTicket) Resources().UseRes(ResType::AdTicket, 1);
  Reward()();
}

// Returns a callback that gives the reward. It outlives the button, which the reward may destroy.
std::function<void()> RewardVideoBtn::Reward() {
  return [key = _rewardVideoKey, rewards = rewards, button = Ref(this)] {
    rewards->Call();
    RewardVideos().UseRewardVideo(key);
    if (button) button->RefreshStatus();
  };
}
