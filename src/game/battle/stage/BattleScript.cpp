// Steps of scripts that play a battle by its rules, without hands on the windows.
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
#include "game/player/GameData.h"
#include "ui/Pointer.h"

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

void Check(bool isPaid) {
  if (!isPaid) FailStep("{} gold are too little", BattleRunData::Instance().Gold);
}

// Without the window in which a player would choose it.
void Take(BattleEntityPlaceHolder& slot, int card) {
  Windows::Close("UICardChoose");
  BuildActions::TakeCard(slot, Tables::TbCardDataBase.Get(card));
}
}  // namespace

// enter 1 2 Normal: from the island into that battle
SCRIPT_VERB(enter, args) {
  const StageInfo stage{args.Next<int>(), args.Next<int>(), args.Next<StageType>()};
  IMainMapLogicEvent::GotoBattle.Send(stage);
  co_return;
}

// walk Tower_1: the player's thumb holds the stick until the hero stands on that build slot, or close to what is there
SCRIPT_VERB(walk, args) {
  constexpr Vec2 Thumb{300, 800};
  const Ref<BattleEntityPlaceHolder> slot = &Slot(args.Next());
  auto way = [&] { return slot->GetNode().WorldPosition() - Battle().playerHero->GetNode().WorldPosition(); };
  Pointer::Down(0, Thumb);
  double nearer = Time.real;  // when he last came nearer
  for (float least = 1e9f; slot && least > 0.5f && Time.real - nearer < 0.3;) {
    const Vec3 left = way();
    if (left.Length() < least - 0.02f) least = left.Length(), nearer = Time.real;
    Pointer::Move(0, Thumb + Vec2{left.x, -left.z} * (200 / left.Length()));
    co_await NextFrame();
  }
  Pointer::Up(0, Thumb);
  if (!slot || !slot->IsBuilderTrigger) FailStep("the hero does not get there");
}

// gold 100: so many more, for what the script wants to build
SCRIPT_VERB(gold, args) {
  Battle();
  BattleRunData::Instance().AddGold(args.Next<int>());
  co_return;
}

// build MineSite_1: the next step of that slot, for its price
// build Tower_1 1110: that building card
SCRIPT_VERB(build, args) {
  Battle();
  BattleEntityPlaceHolder& slot = Slot(args.Next());
  const BuildOffers offers = BuildActions::OffersAt(slot);
  if (offers.build)
    Check(BuildActions::Build(slot, *offers.build));
  else if (offers.upgrade)
    Check(BuildActions::Upgrade(slot, *offers.upgrade));
  else if (offers.promotion && !offers.campNeeded)
    Check(BuildActions::Promote(slot, *offers.promotion));
  else
    FailStep("nothing can be built there now");
  if (!args.IsEmpty()) Take(slot, args.Next<int>());
  co_await Until([slot = Ref(&slot)] { return !slot || !slot->IsInBuildingProgress; });
}

// card 1001: the hero takes it, or everybody a contract
// card 2001 Tower_1: the building there does, for its price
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
    if (!offers.chooseCard) FailStep("the building there draws no card now");
    Check(BuildActions::ChooseCard(slot, *offers.chooseCard));
    Take(slot, card.Id);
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
  Battle().TakeLoot();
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
