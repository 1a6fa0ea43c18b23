#include "game/app/RoadHome.h"

#include <algorithm>

#include "game/config/AttributeType.h"
#include "game/config/Gacha.h"
#include "game/config/Growth.h"
#include "game/config/Pass.h"
#include "game/config/ResType.h"
#include "game/config/Task.h"
#include "game/player/GameData.h"
#include "game/screens/equipment/Salvage.h"

namespace {
template <class Table>
void Reward(Table& table, const std::vector<int>& ids) {
  for (const int id : ids) Bag().GetRewards(std::vector<Config::RewardBean>{table.Get(id).Rewards});
}

void ClaimTasks() {
  TaskData& tasks = Tasks();
  if (!Unlocks().IsUseUnlock("taskSystem")) return;
  tasks.GetDisplayDailyTaskList();
  tasks.GetDisplayWeeklyTaskList();  // those of a new day begin
  std::vector<int> ids = tasks.GetAllCanCollectDailyTaskList();
  if (tasks.CollectDailyTaskRewards(ids)) Reward(Tables::TbDailyTask, ids);
  ids = tasks.GetAllCanCollectWeeklyTaskList();
  if (tasks.CollectWeeklyTaskRewards(ids)) Reward(Tables::TbWeeklyTask, ids);
  tasks.CollectDailyProgressChests(ids = tasks.GetCollectableDailyChestList());
  Reward(Tables::TbTaskProgressReward, ids);
  tasks.CollectWeeklyProgressChests(ids = tasks.GetCollectableWeeklyChestList());
  Reward(Tables::TbTaskProgressReward, ids);
  for (const int id : tasks.GetDisplayAchievementList())
    if (const GameTaskStatus status = tasks.achievementTaskStatus.Get(id); status.isFinished && !status.isCollected) {
      tasks.CollectAchievementTask(id);
      Reward(Tables::TbAchievementTask, {id});
    }
}

void ClaimGifts() {
  for (auto& [key, stage] : Stages().stageStatusDict)
    for (GameTaskStatus& star : stage.StageTask)
      if (star.isFinished && Stages().CollectStageTask(star)) Reward(Tables::TbStageTask, {star.taskId});
  for (const char* source : {"Vip", "Gift"})
    for (PlayerMonthlyCardInfo* card : MonthlyCards().GetClaimableCards(source)) {
      MonthlyCards().MarkCardAsClaimedToday(card);
      Bag().GetRewards(Tables::TbMonthlyCardTemplate.Get(card->CardTemplateId).DailyRewards);
    }
  if (Unlocks().IsUseUnlock("battlePassSystem") && BattlePass().CanClaim())
    Bag().GetRewards(BattlePass().CollectAllAvailableRewards());
  constexpr int FreePackage = 1;
  OpeningGiftData& welcome = OpeningGifts();
  if (welcome.GetRemainingPurchaseTimeSeconds() > 0) welcome.OnPurchaseSuccess(FreePackage);  // as its window does
  welcome.ClaimAllAvailableRewards(FreePackage);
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

void Wear() {
  constexpr std::pair<EquipType, const char*> Slots[] = {{EquipType::Weapon, "equipSystem"},
                                                         {EquipType::Necklace, "equipTypeNecklace"},
                                                         {EquipType::Ring, "equipTypeRing"}};
  for (const auto& [slot, feature] : Slots) {
    if (!Unlocks().IsUseUnlock(feature)) continue;
    auto* worn = dynamic_cast<EquipData*>(Bag().GetCurrentEquipData(slot));
    EquipData* best = worn;
    int most = 0;  // more than the worn piece, as the bag shows it
    for (EquipData* piece : Bag().GetAllEquipList(slot, SortType{}))
      if (const int more = worn ? piece->MoreThan(*worn).main : piece->GetMainPropertyValue(); more > most) {
        best = piece;
        most = more;
      }
    if (!best) continue;
    if (best != worn) Bag().EquipItem(best->itemId);
    ItemIds spare;
    for (const EquipData* piece : Bag().GetAllEquipList(slot, SortType{}))
      if (piece != best) spare.Add(piece->itemId);
    RecycleItems(spare);
    best->OneKeyStrengthen();
  }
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
  ClaimTasks();
  ClaimGifts();
  Wish();
  Wear();
  Hatch();
  Learn();
}
