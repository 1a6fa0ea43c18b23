// Steps of scripts that play a battle by its rules, mostly without its windows.
#include "base/Time.h"
#include "engine/World.h"
#include "framework/Script.h"
#include "framework/Windows.h"
#include "game/battle/contracts/ContractController.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/battle/stage/BuildActions.h"
#include "game/common/GameEvents.h"
#include "game/config/Card.h"
#include "game/console/AutoPlayer.h"
#include "game/console/Thumb.h"

namespace {
using AutoPlayer::Battle;

BattleEntityPlaceHolder& Slot(const std::string& name) {
  std::string names;
  for (auto* slot : World::FindAll<BattleEntityPlaceHolder>()) {
    if (slot->holderName == name) return *slot;
    names += " " + slot->holderName;
  }
  FailStep("there is no build slot '{}'; the stage has{}", name, names);
}

// The card that brings the next level of a tower. `choice` is its id, or a kind such as "Bow"; without one the tower
// stays what it is, and a new one is a bow.
int TowerCard(const BattleEntityPlaceHolder& slot, std::string choice) {
  const auto kindOf = [](const std::string& tower) { return tower.substr(6, tower.size() - 8); };  // Tower_Bow_1
  if (choice.empty()) choice = slot.buildingBase ? kindOf(slot.BuildingName) : "Bow";
  if (choice[0] >= '0' && choice[0] <= '9') return ReadText<int>(choice);
  std::string kinds;
  for (const Config::CardDataDetail_Building& card : Tables::TbCardDataDetailBuilding.DataList()) {
    const std::string kind = kindOf(card.BuildingName);
    const int level = card.BuildingName.back() - '0';
    if (kind == choice && level == slot.ActorLevel + 1) return card.Id;
    if (level == 1) kinds += " " + kind;
  }
  FailStep("there is no tower '{}'; there are{}", choice, kinds);
}

void CheckTime() {
  if (!Time.paused) return;
  std::string names;
  for (const auto& [name, window] : WindowClass::All())
    if (window->traits.settings.stopsGame && Windows::IsOpen(*window)) names += " " + name;
  FailStep("an open window pauses the game:{}", names);
}

void Check(bool isPaid) {
  if (!isPaid) FailStep("{} gold is not enough; 'gold 100' gives more", Run().Gold);
}
}  // namespace

// walk Tower_1: the player's thumb holds the stick until the hero stands on that build slot, or close to what is there
SCRIPT_VERB(walk, args) {
  const Ref<BattleEntityPlaceHolder> slot = &Slot(args.Next());
  co_await Until([] { return Battle().playerHero != nullptr; });  // the slots are shown before the hero
  auto way = [&] { return slot->GetNode().WorldPosition() - Battle().playerHero->GetNode().WorldPosition(); };
  Thumb thumb;
  double nearer = Time.real;  // when the hero last came nearer
  for (float least = 1e9f; slot && least > 0.5f && Time.real - nearer < 0.3;) {
    const Vec3 left = way();
    if (left.Length() < least - 0.02f) {
      least = left.Length();
      nearer = Time.real;
    }
    thumb.Push(left);
    co_await NextFrame();
  }
  thumb.Release();
  constexpr float Beside = 2.5f;  // metres from the middle of a large building
  if (!slot || way().Length() > Beside) FailStep("the hero cannot reach the build slot");
}

// gold 100: adds 100 gold for what the script wants to build
SCRIPT_VERB(gold, args) {
  Battle();
  Run().AddGold(args.Next<int>());
  co_return;
}

// build MineSite_1: the next step of that slot, for its price
// build Tower_1, build Tower_1 Cannon, build Tower_1 1110: a tower, of that kind, by that card
SCRIPT_VERB(build, args) {
  Battle();
  CheckTime();
  BattleEntityPlaceHolder& slot = Slot(args.Next());
  if (!slot.isOpen) FailStep("that place opens with a larger lamp, by 'build BaseCamp'");
  const BuildOffers offers = BuildActions::OffersAt(slot);
  const bool isTower = slot.placeHolderType == PlaceHolderType::Tower && (offers.build || offers.promotion);
  const int card = isTower ? TowerCard(slot, args.IsEmpty() ? "" : args.Next()) : 0;
  if (offers.build)
    Check(BuildActions::Build(slot, *offers.build));
  else if (offers.upgrade)
    Check(BuildActions::Upgrade(slot, *offers.upgrade));
  else if (offers.promotion && !offers.campNeeded)
    Check(BuildActions::Promote(slot, *offers.promotion));
  else if (offers.campNeeded)
    FailStep("the next level needs a larger lamp, by 'build BaseCamp'");
  else
    FailStep("nothing can be built there now");
  if (card) AutoPlayer::TakeCard(slot, card);
  co_await Until([slot = Ref(&slot)] { return !slot || !slot->IsInBuildingProgress(); });
}

// card 5001: for the hero, or for all if it is a contract
// card 2001 Tower_1: for the building there, at its price
SCRIPT_VERB(card, args) {
  Battle();
  const Config::CardDataBase& card = Tables::TbCardDataBase.Get(args.Next<int>());
  if (card.CardType == CardType::Contract) {
    ContractController::Instance->AddContract(card.Id);
  } else if (args.IsEmpty()) {
    Slot("PlayerBornPoint").affixHolder->AddCard(card.Id, card.CardType);
  } else {
    BattleEntityPlaceHolder& slot = Slot(args.Next());
    const BuildOffers offers = BuildActions::OffersAt(slot);
    if (!offers.chooseCard) FailStep("the building there offers no cards now");
    Check(BuildActions::ChooseCard(slot, *offers.chooseCard));
    AutoPlayer::TakeCard(slot, card.Id);
  }
  co_return;
}

SCRIPT_VERB(spend, args) { co_await AutoPlayer::Spend(); }
// fight: one wave; fight 12: at most 12 seconds of it; fight out: all that are left, with the gold spent in between
SCRIPT_VERB(fight, args) {
  if (args.Skip("out"))
    co_await AutoPlayer::FightOut();
  else
    co_await (args.IsEmpty() ? AutoPlayer::Fight() : AutoPlayer::Fight(args.Next<double>()));
}

// kill: defeats all enemies that are here or still to come in this wave, until a level of the hero opens its window
SCRIPT_VERB(kill, args) {
  while (!Battle().IsBattleFinish() && Battle().BattleStatusType == BattleStatusType::InBattle && !Time.paused) {
    Battle().TestSpawnAllEnemyAndKill();
    co_await NextFrame();
  }
}

// leave: back to the island with the loot; a battle that still runs is given up
SCRIPT_VERB(leave, args) {
  Battle().BattleLose();
  IBattleLogicEvent::BackToMainMap.Send();
  co_return;
}

// battle: true as soon as its build slots stand; also `battle won`
SCRIPT_CONDITION(battle, args) {
  const bool isReady = BattleControl::Instance && !World::FindAll<BattleEntityPlaceHolder>().empty();
  return isReady && (!args.Skip("won") || Run().IsGameWin);
}

// wave 3, also `wave over`: how far the battle has come
SCRIPT_CONDITION(wave, args) {
  const bool isInWave = BattleControl::Instance && Battle().BattleStatusType == BattleStatusType::InBattle;
  if (args.Skip("over")) return !isInWave;
  return isInWave && Run().CurrentWave == args.Next<int>();
}
