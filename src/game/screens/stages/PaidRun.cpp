#include "game/screens/stages/PaidRun.h"

#include <algorithm>

#include "base/Format.h"
#include "engine/Content.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/battle/entity/EntityActorStateInfo.h"
#include "game/battle/entity/EntityAffixHolderInfo.h"
#include "game/battle/entity/EntityTargetable.h"
#include "game/common/CloudBackend.h"
#include "game/common/DateUtils.h"
#include "game/common/HubHero.h"
#include "game/common/ShowDialog.h"
#include "game/common/ShowQuickTip.h"
#include "game/common/ShowRewards.h"
#include "game/common/ShowWaiting.h"
#include "game/config/Equip.h"
#include "game/config/ResType.h"
#include "game/config/TaskConditionType.h"
#include "game/config/Weapon.h"
#include "game/player/ActivityData.h"
#include "game/player/BagData.h"
#include "game/player/EnergyData.h"
#include "game/player/GameProgressData.h"
#include "game/player/LeaderboardData.h"
#include "game/player/ResData.h"
#include "game/screens/store/UISmallVipPanel.h"
#include "ui/Label.h"

namespace {
constexpr char Unreachable[] = "这里现在去不了。";

std::string TextUntil(int64_t end) {
  const int64_t seconds = end - Util::DateUtils::GetServerTime().UnixSeconds();
  if (seconds <= 0) return Localization::GetString("马上开放");
  if (seconds < 3600) return FormatText(Localization::GetString("{0}分"), (seconds + 59) / 60);
  return FormatText(Localization::GetString("{0}时{1}分"), seconds / 3600, seconds / 60 % 60);
}

struct Flag {
  explicit Flag(bool& flag) : flag(flag) { flag = true; }
  ~Flag() { flag = false; }
  Flag(const Flag&) = delete;
  Flag& operator=(const Flag&) = delete;
  bool& flag;
};
}  // namespace

bool CanPay(const RunPrices& prices) {
  auto missing = std::ranges::find_if(prices, [](const RunPrice& p) { return Resources().GetRes(p.type) < p.amount; });
  if (missing == prices.end()) return true;
  ShowQuickTip(missing->type == ResType::Energy ? "UIQuickTips:EnergyNotEnough" : "UIQuickTips:ResNotEnough");
  if (missing->type == ResType::SweepTicket) CheckShowVip();
  return false;
}

void Pay(const RunPrices& prices) {
  for (const auto& [type, amount] : prices)
    if (type == ResType::Energy)
      Energy().CostEnergy(amount);
    else
      Resources().UseRes(type, amount);
}

bool HasScene(const std::string& sceneName) {
  if (!sceneName.empty() && Content::Has(sceneName)) return true;
  ShowQuickTip(Unreachable);
  return false;
}

bool IsBannedFromEndless() {
  const EntityTargetable* hero = HubHero.Get();
  if (!hero || !hero->stateInfo || !hero->stateInfo->holderInfo) return false;
  const auto& skills = hero->stateInfo->holderInfo->skillController;
  if (!skills || !skills->HasBannedAffix()) return false;
  ShowAlertDialog("", "UIConfirmDialog:ContentBan");
  return true;
}

Task<> Sweep(RunPrices prices, std::function<BattleControl::Loot()> play, std::function<void()> count) {
  static bool isBusy = false;
  if (isBusy || !CanPay(prices)) co_return;
  std::vector<ItemReward> rewards;
  {
    Flag busy(isBusy);
    if (!co_await IsCloudInReach() || !CanPay(prices)) co_return;
    std::optional<BattleControl::Loot> found;
    Guarded("sweep", [&] { found = play(); });
    if (!found) co_return ShowQuickTip(Unreachable);
    for (int id : found->equipment) rewards.push_back({id, 1, ItemType::Equip});
    for (const auto& [id, amount] : found->resources) rewards.push_back({id, amount, ItemType::Res});
    Pay(prices);
    rewards = Bag().GetRewards(rewards);
    count();
    Activities().SaveData();  // the run may have raised its count of the day
    Cloud.ForceSaveToCloud();
  }
  ShowRewardPanel(rewards, "", true);
}

bool ShowSettling(const std::string& mode, Node& start, Node& toBeOpened, Label& timeLeft) {
  const bool isSettling = Leaderboards().GetLeaderboardState(mode) == LeaderboardSeasonState::Settling;
  start.SetActive(!isSettling);
  toBeOpened.SetActive(isSettling);
  const LeaderboardRuntimeInfo* season = Leaderboards().CurrentLeaderboards.Find(mode);
  timeLeft.SetText(isSettling && season ? TextUntil(season->settlementEndUtc) : "");
  return isSettling;
}

void ShowLeaderboard(const std::string& mode, int season) {
  if (HasRanking()) Windows::Show("UIEndlessRanking", mode, season);
}
bool HasRanking() { return Cloud.IsEnabled(); }

void CountClearedStage() {
  Progress().AddData(TaskConditionType::AllStageClear, 1);
  const EquipData* worn = Bag().GetCurrentWeaponData();
  const auto* weapon = worn ? Tables::TbWeaponBaseInfo.GetOrDefault(worn->GetEquipBaseInfo().EquipName) : nullptr;
  const bool isMelee = weapon && weapon->WeaponType == WeaponType::Melee;
  Progress().AddData(isMelee ? TaskConditionType::MeleeAllStageClear : TaskConditionType::RangeAllStageClear, 1);
}
