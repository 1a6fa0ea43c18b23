#include "game/battle/stage/BuildActions.h"

#include <algorithm>

#include "engine/audio/Audio.h"
#include "framework/Windows.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/battle/stage/BattleGoals.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowQuickTip.h"
#include "game/config/Card.h"
#include "game/config/TaskConditionType.h"
#include "game/player/GameProgressData.h"

namespace {
constexpr int RepairPrice = 2;

int CalculateDiscountPrice(const BattleEntityPlaceHolder& slot, int price) {
  if (Run().IsFreeUpgradeBuilding && slot.placeHolderType != PlaceHolderType::BaseCamp) return 0;
  return price < 1 ? price : std::max(1, RoundHalfEven(Run().BuildingUpgradeCostDiscount * static_cast<float>(price)));
}

// A card of the present level, or else the next level.
BuildStep NextCard(const BattleEntityPlaceHolder& slot, const std::vector<Config::BuildDrawBean>& levels) {
  BuildStep step;
  const auto level = static_cast<size_t>(slot.ActorLevel);
  if (level < 1 || level > levels.size()) return step;
  const Config::BuildDrawBean& draw = levels[level - 1];
  step.hasNextLevel = level + 1 < levels.size();  // the last row is no level of its own
  if (step.hasNextLevel && slot.GetMaxLevel() <= slot.ActorLevel) step.campNeeded = levels[level].NeedLevel;
  step.cardsLeft = std::max(0, draw.DrawNum - slot.TheLevelChooseCardCount);
  if (step.cardsLeft > 0) {
    step.kind = BuildStep::ChooseCard;
    step.price = draw.DrawPrice;
  } else if (step.hasNextLevel) {
    step.kind = BuildStep::Promotion;
    step.price = draw.UpgrdePrice;
  }
  return step;
}

bool Pay(int price) {
  if (Run().UseGold(price)) return true;
  ShowQuickTip("UIQuickTips:NoMoney");
  return false;
}

bool PayFor(const BattleEntityPlaceHolder& slot, int price) { return !slot.IsInBuildingProgress() && Pay(price); }

// Records a step that is final and paid. Discounts count them.
void CountStep(BattleEntityPlaceHolder& slot, int fullPrice) {
  const int price = CalculateDiscountPrice(slot, fullPrice);
  slot.TotalCoinUse += price;
  OnBuildingCardChoose.Send(price == 0);
}

// On an empty slot, or one whose building was destroyed for good: that is removed only now.
void CountFirstStep(BattleEntityPlaceHolder& slot) {
  if (slot.IsBuildingTotalBreak()) slot.BuildingRemove();
  CountStep(slot, slot.GetBuildingBaseInfo()->BuildBean.front().Price);
}

// After its attributes have changed and the card window has closed.
Task<> DelayCallPropertyChangeEvent(BattleEntityPlaceHolder& slot) {
  BattleEntityPlaceHolder* changed = &slot;
  co_await Delay(0.5);
  PropertyChangeByPlaceHolder.Send(changed);
  PlaceHolderRefresh.Send();
}
}  // namespace

// ---- What is offered

BuildStep BuildActions::NextStep(const BattleEntityPlaceHolder& slot) {
  const Config::BuildingBaseInfo* row = slot.GetBuildingBaseInfo();
  if (!row) return {};
  const auto& steps = row->BuildBean;
  const auto level = static_cast<size_t>(slot.ActorLevel);
  if (!slot.buildingBase) {
    if (slot.state == SlotState::Broken || steps.empty()) return {};
    return {BuildStep::Build, steps.front().Price};
  }
  if (row->CanUpgrade) {
    if (level >= steps.size() || slot.GetMaxLevel() <= slot.ActorLevel) return {};
    return {BuildStep::Upgrade, steps[level].Price};
  }
  return row->CanChooseCard ? NextCard(slot, row->BuildDraw) : BuildStep();
}

BuildOffers BuildActions::OffersAt(const BattleEntityPlaceHolder& slot) {
  if (!slot.GetBuildingBaseInfo()) return {};
  const BuildStep step = NextStep(slot);
  const auto priceOf = [&](BuildStep::Kind kind) -> std::optional<int> {
    if (step.kind != kind) return {};
    return CalculateDiscountPrice(slot, step.price);
  };
  BuildOffers offers{.build = priceOf(BuildStep::Build),
                     .upgrade = priceOf(BuildStep::Upgrade),
                     .chooseCard = priceOf(BuildStep::ChooseCard),
                     .promotion = priceOf(BuildStep::Promotion),
                     .cardsLeft = step.cardsLeft,
                     .hasNextLevel = step.hasNextLevel,
                     .campNeeded = step.campNeeded};
  if (!slot.buildingBase && slot.IsBuildingTotalBreak()) offers.rebuild = slot.TotalCoinUse;
  if (slot.buildingBase && !slot.IsHpFull()) offers.repair = RepairPrice;
  return offers;
}

// ---- Doing it

bool BuildActions::Build(BattleEntityPlaceHolder& slot, int price) {
  const Config::BuildingBaseInfo* row = slot.GetBuildingBaseInfo();
  if (!row || row->BuildBean.empty() || !PayFor(slot, price)) return false;
  if (slot.placeHolderType == PlaceHolderType::Tower) {  // the player may still cancel
    Windows::Show("UICardChoose", &slot, CardType::Building, price);
    return true;
  }
  CountFirstStep(slot);
  slot.CreateBuildingByName(row->BuildBean.front().BuildingName);
  if (row->ConnectCardId) slot.affixHolder->AddCard(*row->ConnectCardId, CardType::Building);
  return true;
}

bool BuildActions::Upgrade(BattleEntityPlaceHolder& slot, int price) {
  const Config::BuildingBaseInfo* row = slot.GetBuildingBaseInfo();
  const auto level = static_cast<size_t>(slot.ActorLevel);
  if (!row || !row->CanUpgrade || level >= row->BuildBean.size() || !PayFor(slot, price)) return false;
  CountStep(slot, row->BuildBean[level].Price);
  slot.ChangeBuildingByName(row->BuildBean[level].BuildingName);
  return true;
}

bool BuildActions::ChooseCard(BattleEntityPlaceHolder& slot, int price) {
  if (!PayFor(slot, price)) return false;
  CountStep(slot, NextStep(slot).price);
  slot.TotalChooseCardCount++;
  slot.TheLevelChooseCardCount++;
  slot.BuildingRepair();
  Windows::Show("UICardChoose", &slot, CardType::BuildingProperty);
  return true;
}

bool BuildActions::Promote(BattleEntityPlaceHolder& slot, int price) {
  if (!PayFor(slot, price)) return false;
  CountStep(slot, NextStep(slot).price);
  slot.TheLevelChooseCardCount = 0;
  Windows::Show("UICardChoose", &slot, CardType::Building);
  return true;
}

bool BuildActions::Repair(BattleEntityPlaceHolder& slot) {
  if (slot.IsHpFull() || !PayFor(slot, RepairPrice)) return false;
  slot.BuildingRepair();
  return true;
}

bool BuildActions::Rebuild(BattleEntityPlaceHolder& slot) {
  if (!slot.IsBuildingTotalBreak() || !PayFor(slot, slot.TotalCoinUse)) return false;
  slot.BuildingRebuild();
  return true;
}

void BuildActions::TakeCard(BattleEntityPlaceHolder& slot, const Config::CardDataBase& card) {
  if (card.CardType == CardType::Building) {
    const std::string& building = Tables::TbCardDataDetailBuilding.Get(card.Id).BuildingName;
    if (slot.buildingBase) {
      slot.ChangeBuildingByName(building);
    } else {
      CountFirstStep(slot);
      if (TowerKindOf(building) == TowerKind::Cannon) Progress().AddTempData(TaskConditionType::CannonBuildTimes, 1);
      slot.CreateBuildingByName(building);
    }
  }
  slot.affixHolder->AddCard(card.Id, card.CardType);
  if (card.CardType != CardType::BuildingProperty) return;
  Audio::PlayInterface("sfx_player_level");
  DelayCallPropertyChangeEvent(slot);
}
