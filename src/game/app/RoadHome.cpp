#include "game/app/RoadHome.h"

#include <algorithm>
#include <functional>

#include "game/config/AttributeType.h"
#include "game/config/Gacha.h"
#include "game/config/Growth.h"
#include "game/config/ResType.h"
#include "game/config/Shop.h"
#include "game/config/Task.h"
#include "game/player/BagData.h"
#include "game/player/BattlePassData.h"
#include "game/player/GachaSystemData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/MonthlyCardData.h"
#include "game/player/OpeningGiftData.h"
#include "game/player/ResData.h"
#include "game/player/StageData.h"
#include "game/player/TalentData.h"
#include "game/player/TaskData.h"
#include "game/player/TowerUpgradeData.h"
#include "game/screens/equipment/Salvage.h"

namespace {
using Rewards = std::vector<Config::RewardBean>;

void Add(Rewards& due, const Config::RewardBean& reward) { due.push_back(reward); }
void Add(Rewards& due, const Rewards& rewards) { due.insert(due.end(), rewards.begin(), rewards.end()); }

// Takes these tasks or chests, and notes what their rows give.
void Collect(Rewards& due, auto& table, const std::vector<int>& ids, auto take) {
  std::invoke(take, Tasks(), ids);
  for (const int id : ids) Add(due, table.Get(id).Rewards);
}

void CollectTasks(Rewards& due) {
  using namespace Tables;
  TaskData& tasks = Tasks();
  tasks.RecalculateDate();  // what is left of another day or week is gone
  tasks.RecalculateWeekDate();
  Collect(due, TbDailyTask, tasks.GetAllCanCollectDailyTaskList(), &TaskData::CollectDailyTaskRewards);
  Collect(due, TbWeeklyTask, tasks.GetAllCanCollectWeeklyTaskList(), &TaskData::CollectWeeklyTaskRewards);
  Collect(due, TbTaskProgressReward, tasks.GetCollectableDailyChestList(), &TaskData::CollectDailyProgressChests);
  Collect(due, TbTaskProgressReward, tasks.GetCollectableWeeklyChestList(), &TaskData::CollectWeeklyProgressChests);
  for (const int id : tasks.GetDisplayAchievementList())
    if (tasks.achievementTaskStatus.Get(id).isFinished) {
      tasks.CollectAchievementTask(id);
      Add(due, TbAchievementTask.Get(id).Rewards);
    }
}

void CollectWelcomeGifts(Rewards& due) {
  OpeningGiftData& gifts = OpeningGifts();
  for (const auto& [package, since] : gifts.PurchasedPackages)
    for (const int day : gifts.GetClaimableDays(package))
      if (gifts.ClaimDayReward(package, day)) Add(due, OpeningGiftData::GetDayRewards(package, day));
}

// What waits in the windows of the island. Features that are still closed keep theirs.
Rewards CollectPresents() {
  Rewards due;
  if (Unlocks().IsUseUnlock("taskSystem")) CollectTasks(due);
  if (Unlocks().IsUseUnlock("battlePassSystem")) Add(due, BattlePass().CollectAllAvailableRewards());
  if (Unlocks().IsUseUnlock("vipSystem")) Add(due, MonthlyCards().CollectDailyRewards("Vip"));
  if (Unlocks().IsUseUnlock("giftSystem")) Add(due, MonthlyCards().CollectDailyRewards("Gift"));
  CollectWelcomeGifts(due);
  return due;
}

void ClaimGifts() {
  for (auto& [key, stage] : Stages().stageStatusDict)
    for (GameTaskStatus& star : stage.StageTask)
      if (star.isFinished && Stages().CollectStageTask(star))
        Bag().GetRewards(Tables::TbStageTask.Get(star.taskId).Rewards);
  constexpr int FreePackage = 1;
  if (OpeningGifts().GetRemainingPurchaseTimeSeconds() > 0) OpeningGifts().OnPurchaseSuccess(FreePackage);
  // Tasks fill the chests, and chests raise the season.
  for (Rewards due = CollectPresents(); !due.empty(); due = CollectPresents()) Bag().GetRewards(due);
}

void Wish() {
  GachaSystemData& gacha = Gacha();
  if (!Unlocks().IsUseUnlock("gachaSystem")) return;
  for (const std::string& key : gacha.GetEnableDrawPool()) {
    const GachaPoolData& pool = gacha.GetGachaPoolData(key);
    const DrawOrder free{.poolKey = key, .payment = DrawOrder::Free};
    if (gacha.MayDraw(free)) gacha.PayAndDraw(free);
    while (gacha.MayDraw(pool.MultiDraw())) gacha.PayAndDraw(pool.MultiDraw());
    while (gacha.MayDraw(pool.SingleDraw())) gacha.PayAndDraw(pool.SingleDraw());
  }
  for (const std::string& key : gacha.GetEnableExchangePool()) {
    GachaExchangePoolData& pool = gacha.GetGachaExchangePoolData(key);
    for (const int item : pool.GetGachaExchangeBaseInfo().ExchangeItem)
      if (!pool.GetExchangeCount(item) &&
          Resources().Pay(ResType::Mithril, pool.GetGachaExchangeBaseInfo().ExchangePrice))
        pool.ExchangeItem(item);
  }
}

// Puts on the piece that is the strongest at the first level. What went into the others comes back when they are taken
// apart.
void Wear() {
  constexpr std::pair<EquipType, const char*> Slots[] = {{EquipType::Weapon, "equipSystem"},
                                                         {EquipType::Necklace, "equipTypeNecklace"},
                                                         {EquipType::Ring, "equipTypeRing"}};
  for (const auto& [slot, feature] : Slots) {
    if (!Unlocks().IsUseUnlock(feature)) continue;
    auto* worn = dynamic_cast<EquipData*>(Bag().GetCurrentEquipData(slot));
    const auto strength = [slot](const EquipData* piece) {
      return EquipStats::Of(slot, piece->GetItemBaseInfo().EquipName.value_or(""), 1, 0).main;
    };
    const std::vector<EquipData*> pieces = Bag().GetAllEquipList(slot, SortType{});
    if (pieces.empty()) continue;
    EquipData* best = *std::ranges::max_element(pieces, {}, strength);
    if (worn && strength(best) <= strength(worn)) best = worn;
    if (best != worn) Bag().EquipItem(best->itemId);
    ItemIds spare;
    for (const EquipData* piece : pieces)
      if (piece != best) spare.Add(piece->itemId);
    RecycleItems(spare);
    best->OneKeyStrengthen();
  }
}

// Takes whatever the shop gives for this resource in exchange for another.
void Exchange(ResType wanted) {
  for (const Config::ResExchange& offer : Tables::TbResExchange.DataList())
    while (offer.ExchangeTo.ItemId == ResData::GetItemId(wanted) &&
           Resources().Pay(ResData::GetResType(offer.ExchangeFrom.ItemId), offer.ExchangeFrom.Count))
      Bag().GetRewards(std::vector<Config::RewardBean>{offer.ExchangeTo});
}

// Dewdrops buy wishes, and whetstones buy notes once the weapon has its highest level.
void Trade() {
  if (!Unlocks().IsUseUnlock("marketSystem")) return;
  Exchange(ResType::GotchaCoin);
  const EquipData* weapon = Bag().GetCurrentWeaponData();
  if (weapon && weapon->lv == weapon->GetMaxLevel()) Exchange(ResType::Gene);
}

void Hatch() {
  BagData& bag = Bag();
  if (!Unlocks().IsUseUnlock("petSystem")) return;
  const auto isRarer = [](const PetData* a, const PetData* b) {
    return a->GetItemBaseInfo().Tire < b->GetItemBaseInfo().Tire;
  };
  for (auto& [number, nest] : bag.nestDataDict) {
    if (!nest.IsUnlock()) continue;
    if (const PetData* egg = bag.GetPetData(nest.eggId); egg && egg->IsHatchingFinish()) nest.StopHatchingEgg();
    std::vector<PetData*> eggs = bag.GetAllEggList(SortType{});
    std::erase_if(eggs, [](const PetData* egg) { return egg->IsHatching; });
    if (nest.IsNestEmpty() && !eggs.empty()) nest.StartHatchingEgg((*std::ranges::max_element(eggs, isRarer))->itemId);
  }
  const std::vector<PetData*> pets = bag.GetAllPetList(SortType{});
  if (!pets.empty()) bag.EquipItem((*std::ranges::max_element(pets, isRarer))->itemId);
}

void Learn() {
  if (Unlocks().IsUseUnlock("towerUpgradeSystem"))
    for (bool isBought = true; std::exchange(isBought, false);)
      for (const AttributeType attribute : {AttributeType::atk, AttributeType::hp})
        isBought |= TowerUpgrades().PayAndUpgrade(attribute);
  if (Unlocks().IsUseUnlock("talentSystem"))
    for (const auto* next = Talents().GetCheapest(); next && Talents().PayAndBuy(next->Id);)
      next = Talents().GetCheapest();
}
}  // namespace

void Grow() {
  ClaimGifts();
  Wish();
  Wear();
  Trade();
  Hatch();
  Learn();
}
