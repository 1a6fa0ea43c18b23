// Steps of scripts that play a battle by its rules, without hands on the windows.
#include "engine/World.h"
#include "framework/Script.h"
#include "game/battle/contracts/ContractController.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/common/GameEvents.h"
#include "game/config/Card.h"
#include "game/player/GameData.h"

namespace {
BattleControl& Battle() {
  if (!BattleControl::Instance) FailStep("there is no battle");
  return *BattleControl::Instance;
}

BattleEntityPlaceHolder& Slot(const std::string& name) {
  for (auto* slot : World::FindAll<BattleEntityPlaceHolder>())
    if (slot->holderName == name) return *slot;
  FailStep("there is no build slot '{}'", name);
}

void Pay(BattleEntityPlaceHolder& slot, int price) {
  if (!BattleRunData::Instance().UseGold(price)) FailStep("{} gold are too little", BattleRunData::Instance().Gold);
  slot.TotalCoinUse += price;
}
}  // namespace

// build MineSite_1: the next step of that slot, for its price
// build Tower_1 301: that building card
SCRIPT_VERB(build, args) {
  Battle();
  BattleEntityPlaceHolder& slot = Slot(args.Next());
  const Config::BuildingBaseInfo* row = slot.GetBuildingBaseInfo();
  if (!row || row->BuildBean.empty()) FailStep("nothing is built there");
  const bool isNew = !slot.buildingBase;
  if (args.IsEmpty()) {
    const Config::BuildBean& step = row->BuildBean.at(static_cast<size_t>(slot.ActorLevel));
    Pay(slot, step.Price);
    if (isNew)
      slot.CreateBuildingByName(step.BuildingName, 0.1f, 1);
    else
      slot.ChangeBuildingByName(step.BuildingName, 0.1f);
    if (isNew && row->ConnectCardId) slot.affixHolder->AddCard(*row->ConnectCardId, CardType::Building);
  } else {
    const int card = args.Next<int>();
    const std::string& building = Tables::TbCardDataDetailBuilding.Get(card).BuildingName;
    Pay(slot,
        isNew ? row->BuildBean.front().Price : row->BuildDraw.at(static_cast<size_t>(slot.ActorLevel - 1)).UpgrdePrice);
    slot.TheLevelChooseCardCount = 0;
    if (isNew)
      slot.CreateBuildingByName(building, 0.1f, 1);
    else
      slot.ChangeBuildingByName(building, 0.1f);
    slot.affixHolder->AddCard(card, CardType::Building);
  }
  co_await Until([slot = Ref(&slot)] { return !slot || !slot->IsInBuildingProgress; });
}

// card 1001: the hero takes it, or everybody a contract; card 301 Tower_1: the building there does
SCRIPT_VERB(card, args) {
  Battle();
  const Config::CardDataBase& card = Tables::TbCardDataBase.Get(args.Next<int>());
  if (card.CardType == CardType::Contract) {
    ContractController::Instance->AddContract(card.Id);
    co_return;
  }
  BattleEntityPlaceHolder& slot = Slot(args.IsEmpty() ? "PlayerBornPoint" : args.Next());
  slot.affixHolder->AddCard(card.Id, card.CardType);
  if (card.CardType == CardType::BuildingProperty) {
    slot.TotalChooseCardCount++;
    slot.TheLevelChooseCardCount++;
    PropertyChangeByPlaceHolder.Send(&slot);
  }
  co_return;
}

// kill: sends home everybody who is here or still to come in this wave
SCRIPT_VERB(kill, args) {
  while (Battle().BattleStatusType == BattleStatusType::InBattle) {
    Battle().TestSpawnAllEnemyAndKill();
    co_await NextFrame();
  }
}

// leave: back to the island with the loot; a battle that still runs is given up
SCRIPT_VERB(leave, args) {
  Battle().BattleLose();
  Battle().LootController->GrantAll();
  const BattleRunData& run = BattleRunData::Instance();
  BagData& bag = GameData::Instance().bagData;
  std::vector<std::unique_ptr<ItemData>> equipment;
  for (const int item : run.LootItemIdList) equipment.push_back(bag.MakeEquipOnlyByItemId(item, ItemSource::Loot));
  bag.SaveEquipsToBag(std::move(equipment));
  GameData::Instance().resData.SaveResToBag(run.LootResDict);
  IBattleLogicEvent::BackToMainMap.Send();
  co_return;
}

SCRIPT_CONDITION(battle, args) { return static_cast<bool>(BattleControl::Instance); }

// wave 3, also `wave over`: how far the battle has come
SCRIPT_CONDITION(wave, args) {
  const bool isInWave = BattleControl::Instance && Battle().BattleStatusType == BattleStatusType::InBattle;
  if (args.Skip("over")) return !isInWave;
  return isInWave && BattleRunData::Instance().CurrentWave == args.Next<int>();
}
