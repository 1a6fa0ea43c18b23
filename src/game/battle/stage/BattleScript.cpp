// Steps of scripts that play a battle by its rules, mostly without its windows.
#include <array>
#include <optional>
#include <span>

#include "base/Time.h"
#include "engine/World.h"
#include "engine/navigation/FlowField.h"
#include "engine/navigation/Walkers.h"
#include "engine/physics/Colliders.h"
#include "framework/Script.h"
#include "framework/Windows.h"
#include "game/battle/actors/BattleEntityBuildingStageTrap.h"
#include "game/battle/contracts/ContractController.h"
#include "game/battle/entity/TowersAgainst.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/battle/stage/BuildActions.h"
#include "game/battle/stage/DeadZoneTrigger.h"
#include "game/battle/stage/ScriptPlayer.h"
#include "game/common/GameEvents.h"
#include "game/config/Card.h"
#include "ui/Graphics.h"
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
  if (!isPaid) FailStep("{} gold is not enough", Run().Gold);
}

// Without the window in which a player would choose it.
void Take(BattleEntityPlaceHolder& slot, int card) {
  Windows::Close("UICardChoose");
  BuildActions::TakeCard(slot, Tables::TbCardDataBase.Get(card));
}

// The player's thumb on the stick. Let go at the end, whatever ends the step.
class Thumb {
 public:
  ~Thumb() { Release(); }
  void Push(Vec3 way) {
    constexpr float Far = 200;  // units from the middle of the stick: at full speed
    if (!std::exchange(isDown, true)) Pointer::Down(0, Rest);
    Pointer::Move(0, Rest + Vec2{way.x, -way.z} * (Far / std::max(way.Length(), 0.01f)));
  }
  void Release() {
    if (std::exchange(isDown, false)) Pointer::Up(0, Rest);
  }

 private:
  static constexpr Vec2 Rest{300, 800};
  bool isDown = false;
};
}  // namespace

// enter 1 2 Normal: from the island into that battle; enter 3 1 Endless: into that floor
SCRIPT_VERB(enter, args) {
  const StageInfo stage{args.Next<int>(), args.Next<int>(), args.Next<StageType>()};
  if (stage.StageType == StageType::Endless)
    IMainMapLogicEvent::GotoEndlessBattle.Send(stage.ChapterNo);
  else if (IsActivity(stage.StageType))
    IMainMapLogicEvent::GotoActivityBattle.Send(stage);
  else
    IMainMapLogicEvent::GotoBattle.Send(stage);
  co_return;
}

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
// build Tower_1 1110: that building card
SCRIPT_VERB(build, args) {
  Battle();
  if (Time.paused) FailStep("an open window pauses the game");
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
    Take(slot, card.Id);
  }
  co_return;
}

// ---- The automatic player

namespace {
bool Shows(const Node& node, std::string_view part) {
  return node.IsActive() && (node.name == part || std::ranges::any_of(node.Children(), [&](const auto& child) {
                               return Shows(*child, part);
                             }));
}

// How much of the next wave fears the tower of that card, shared with those of its kind.
float Answer(const Node& card) {
  const Node* picture = card.Find("root/m_imgTierbg01/m_imgBaseIcon/m_imgIcon");
  const auto* icon = picture ? picture->Get<Image>() : nullptr;
  if (!icon) return 0;
  float answered = 0;
  std::string kind;  // "Tower_Bow_"
  for (const auto& [enemy, count] : Battle().ComingEnemies())
    for (const Config::CardDataBase* tower : TowersAgainst(enemy)) {
      if (tower->CardIcon != icon->sprite) continue;
      answered += static_cast<float>(count * Tables::TbEnemyExpWeight.Get(enemy).ExpWeight);
      kind = Tables::TbCardDataDetailBuilding.Get(tower->Id).BuildingName;
      kind.resize(kind.rfind('_') + 1);
    }
  const auto alike = std::ranges::count_if(World::FindAll<BattleEntityPlaceHolder>(), [&](const auto* slot) {
    return slot->buildingBase && slot->buildingBase->ActorName.starts_with(kind);
  });
  return answered / static_cast<float>(1 + alike);
}

// An arrow marks a card that raises an owned one, and the face of a card that improves a skill; tags are elements that
// contracts count.
int Promise(const Node& card) {
  const Node* face = card.Find("root/m_imgTire02");
  const auto* picture = face ? face->Get<Image>() : nullptr;
  const bool raises = Shows(card, "m_goLevelUp") || (picture && picture->sprite == "levelUpBg_None");
  return 2 * raises + Shows(card, "m_goTagLayer");
}

// Takes a card from the open hand; false when none is open. Open hands pause the game. Of two, the lower one waits.
bool TakeAnyCard() {
  if (!Time.paused) return false;
  bool isAnyOpen = false;
  for (const char* window : {"UISkillCardChoose", "UICardChoose", "UIContractCardChoose"}) {
    const Node* hand = World::Find(std::string(window) + "/m_goChooseItemRoot/m_itemRoot");
    if (!hand) continue;
    isAnyOpen = true;
    const auto& cards = hand->Children();
    if (cards.empty()) continue;
    const Node& card =
        ScriptPlayer::hasSense
            ? **std::ranges::max_element(cards, {}, [](auto& one) { return std::pair(Promise(*one), Answer(*one)); })
            : *cards.front();
    Node* button = card.Find("root/m_goPurchase/m_btnPurchase");
    if (!button || !Pointer::CanTap(*button)) continue;
    Pointer::Tap(*button);
    break;
  }
  return isAnyOpen;
}

// Buys something there if the gold suffices.
using Purchase = bool (*)(BattleEntityPlaceHolder& slot, const BuildOffers& offers);
template <auto Offer, auto Action>
bool Buy(BattleEntityPlaceHolder& slot, const BuildOffers& offers) {
  const std::optional<int>& price = offers.*Offer;
  return price && *price <= Run().Gold && !offers.campNeeded && Action(slot, *price);
}
constexpr auto Build = Buy<&BuildOffers::build, &BuildActions::Build>;
constexpr auto Upgrade = Buy<&BuildOffers::upgrade, &BuildActions::Upgrade>;
constexpr auto Teach = Buy<&BuildOffers::chooseCard, &BuildActions::ChooseCard>;
constexpr auto Promote = Buy<&BuildOffers::promotion, &BuildActions::Promote>;

// The most important comes first.
struct Wish {
  PlaceHolderType type;
  Purchase purchase;
  bool needsSense = false;
};
constexpr Wish Wishes[] = {{PlaceHolderType::BaseCamp, Build},
                           {PlaceHolderType::MineSite, Build},
                           {PlaceHolderType::Tower, Build},
                           {PlaceHolderType::Tower, Teach},
                           {PlaceHolderType::Tower, Promote},
                           {PlaceHolderType::BaseCamp, Upgrade},
                           {PlaceHolderType::MineSite, Upgrade},
                           {PlaceHolderType::Obstacle, Build, true},
                           {PlaceHolderType::DamageTrap, Build, true},
                           {PlaceHolderType::SlowTrap, Build, true}};

// Of the wanted kind, in place of a card from the hand.
void TakeTower(BattleEntityPlaceHolder& slot) {
  Take(slot, 1000 + 100 * ScriptPlayer::towerKind + 10 * (slot.ActorLevel + 1));
}

bool SpendOnce() {
  for (const auto& [type, purchase, needsSense] : Wishes) {
    const bool isTower = type == PlaceHolderType::Tower;
    if (isTower && ScriptPlayer::towerKind == 0) continue;
    for (auto* slot : World::FindAll<BattleEntityPlaceHolder>())
      if (slot->placeHolderType == type && needsSense <= ScriptPlayer::hasSense && slot->CanBuild &&
          !slot->IsInBuildingProgress && purchase(*slot, BuildActions::OffersAt(*slot))) {
        if (isTower && ScriptPlayer::towerKind > 0 && purchase != Teach) TakeTower(*slot);
        return true;
      }
  }
  return false;
}

void RingOverCrowd(const BattleControl& battle) {
  constexpr char AlarmClock[] = "StageTrap_Clock";  // the others need aiming
  constexpr int Crowd = 4;
  constexpr float Near = 4;  // metres
  for (auto* clock : World::FindAll<BattleEntityBuildingStageTrap>())
    if (clock->ActorName == AlarmClock && clock->IsTrapTriggerActive &&
        std::ranges::count_if(battle.EnemyDicts, [&](const auto& entry) {
          const EntityTargetable* enemy = entry.second.Get();
          return enemy && !enemy->IsDead && (enemy->FootPos() - clock->FootPos()).Length() < Near;
        }) >= Crowd)
      clock->ActiveTrap();
}

// Whether a ball that rolls that way touches a collider for which `isMeant` is true.
template <class Condition>
bool Touches(Vec3 from, Vec3 way, float radius, Condition isMeant) {
  constexpr float Knee = 0.3f;  // metres
  constexpr QueryFilter Obstacles{MaskOf(static_cast<int>(Layer::Default)) | MaskOf(static_cast<int>(Layer::wall))};
  std::array<QueryHit, 32> hits;
  const int count = Physics::World().Sweep(from + Vec3{0, Knee, 0}, way, way.Length(), radius, Obstacles, hits);
  return std::ranges::any_of(std::span(hits).first(static_cast<size_t>(count)), [&](const QueryHit& hit) {
    const Collider* collider = Collider::Of(hit.collider);
    return collider && isMeant(*collider);
  });
}

// Water and holes, which throw the hero back.
bool IsDeadZone(const Collider& collider) { return collider.isTrigger && collider.GetNode().Get<DeadZoneTrigger>(); }

// Whether something on the straight way stops the hero or throws him back.
bool IsBarred(Vec3 from, Vec3 to) {
  constexpr float Radius = 0.35f;  // metres; a little slimmer than he is, or what he touches would count
  return Touches(from, to - from, Radius, [](const Collider& one) { return !one.isTrigger || IsDeadZone(one); });
}

// Turns the way aside where the next step would end in water. Corners of the enemies' ways are too narrow for the hero.
Vec3 KeepDry(Vec3 from, Vec3 way) {
  constexpr float Step = 0.6f, Radius = 0.5f;  // metres
  for (const float angle : {0, 30, -30, 60, -60, 90, -90, 135, -135}) {
    const Vec3 aside = Quat::AngleAxis(angle, {0, 1, 0}) * way;
    if (!Touches(from, aside.Normalized() * Step, Radius, IsDeadZone)) return aside;
  }
  return way;
}

// The first stretch of the way that enemies would walk, for a hero who stands beside its beginning.
std::optional<Vec3> Along(const NavigationGround& ground, Vec3 hero, Vec3 start, Vec3 end) {
  FlowField ways;
  ways.Begin(ground, ground.CellOf(end));
  int cell = ground.CellOf(start), work = ground.CellCount();
  if (!ways.Reach(cell, work)) return {};
  constexpr float Reached = 0.4f;  // metres from a corner, where the next one counts
  while (Distance(ground.Center(cell).OnGround(), hero.OnGround()) < Reached && cell != ground.CellOf(end))
    cell = ways.NextCorner(cell);
  return (ground.Center(cell) - hero).OnGround();
}

// The next stretch of the way to a place: straight on, or else around the obstacles as the enemies walk. Where fences
// shut them out he walks to the nearest one, and ducks under it.
Vec3 WayTo(Vec3 from, Vec3 to) {
  constexpr float Beside = 2.5f;  // metres from the ground that enemies walk on
  if (!IsBarred(from, to)) return to - from;
  const NavigationGround& ground = SceneNavigation::Ground();
  const auto here = ground.Nearest(from, Beside);
  auto end = ground.Nearest(to, Beside);
  if (!here || !end) return to - from;
  auto start = ground.Nearest(from, Beside, ground.RegionOf(*end));
  if (!start) {
    float nearest = 1e9f;
    for (const auto* slot : World::FindAll<BattleEntityPlaceHolder>())
      if (const Vec3 fence = slot->GetNode().WorldPosition();
          slot->placeHolderType == PlaceHolderType::Obstacle && slot->buildingBase && Distance(fence, to) < nearest) {
        nearest = Distance(fence, to);
        end = ground.Nearest(fence, Beside, ground.RegionOf(*here));
      }
    start = here;
  }
  return end ? Along(ground, from, *start, *end).value_or(to - from) : to - from;
}

// Leads around obstacles: a little to one side, then farther to the other, and out of a corner in any direction.
// Without it the hero pushes against a tower for minutes while an enemy behind it destroys the camp.
class Detour {
 public:
  Vec3 Around(Vec3 place, Vec3 way) {
    constexpr double Look = 0.25, Longest = 4;  // seconds
    constexpr float Stuck = 0.3f;               // metres between two looks
    if (Time.game >= nextLook) {
      const bool isStuck = Time.game < nextLook + Look && (place - before).OnGround().Length() < Stuck;
      before = place;
      nextLook = Time.game + Look;
      if (isStuck && Time.game < end) {
        angle = Scatter.Float(0, 360);
        end = Time.game + Shortest;
      } else if (isStuck) {
        angle = -std::copysign(Aside, angle);
        end = Time.game + patience;
        patience = std::min(2 * patience, Longest);
      } else if (Time.game > end + 1) {
        patience = Shortest;
      }
    }
    return Time.game < end ? Quat::AngleAxis(angle, {0, 1, 0}) * way : way;
  }

 private:
  static constexpr double Shortest = 0.5;  // seconds
  static constexpr float Aside = 90;
  Vec3 before;
  double nextLook = 0, end = 0, patience = Shortest;
  float angle = Aside;  // degrees from the straight way
};

// Walks to the enemy nearest to the camp, until the weapon reaches it.
void MeetEnemies(BattleControl& battle, Thumb& thumb, Detour& detour) {
  constexpr float Everywhere = 1000, Surely = 0.8f;  // metres; part of the reach that is surely in sight
  const EntityTargetable* hero = battle.Hero();
  const EntityTargetable* enemy = battle.GetClosetEnemy(battle.CampBasePos, Everywhere);
  if (!hero || hero->IsDead || !enemy || ScriptPlayer::isStill) return thumb.Release();
  const Vec3 way = enemy->FootPos() - hero->FootPos();
  const float reach = Surely * (hero->AttackRadius + enemy->ActorRadius);  // to the edge of a large body
  if (way.Length() <= reach) return thumb.Release();
  const Vec3 here = hero->FootPos();
  thumb.Push(KeepDry(here, detour.Around(here, WayTo(here, enemy->FootPos()))));
}
}  // namespace

Task<> ScriptPlayer::Spend() {
  Battle();
  while (TakeAnyCard()) co_await NextFrame();  // else the next hand would cover it
  while (SpendOnce()) {
    co_await DelayReal(0.5);  // a hand of cards pauses the game
    while (TakeAnyCard()) co_await NextFrame();
    // Late loot may bring the hero another level.
    for (const double end = Time.game + 0.5; Time.game < end; co_await NextFrame()) TakeAnyCard();
  }
}

// The helper of the first battle waits for a tap, which the script must give.
static bool IsHelperTalking() {
  return Time.paused && (World::Find("UIStageGuideChoosePanel") || World::Find("UIStageGuideFinishPanel"));
}

Task<> ScriptPlayer::Fight(double longest) {
  BattleControl& battle = Battle();
  if (battle.IsBattleFinish()) co_return;
  if (battle.BattleStatusType != BattleStatusType::InBattle) BattleWaveStart.Send();
  Thumb thumb;
  Detour detour;
  constexpr double Calm = 3.5;  // seconds in which loot flies to the hero, and may bring a level
  const double end = Time.game + longest;
  for (double since = Time.game; Time.game - since < Calm && !battle.IsBattleFinish() && !IsHelperTalking();) {
    if (Time.game >= end && !Time.paused) co_return;
    if (Time.paused)
      thumb.Release();
    else
      MeetEnemies(battle, thumb, detour);
    if (ScriptPlayer::hasSense && battle.playerHero && !battle.playerHero->IsDead) RingOverCrowd(battle);
    if (TakeAnyCard() || battle.BattleStatusType == BattleStatusType::InBattle) since = Time.game;
    co_await NextFrame();
  }
}

Task<> ScriptPlayer::FightOut() {
  while (!Battle().IsBattleFinish() && !IsHelperTalking()) {
    co_await Spend();
    co_await Fight();
    co_await NextFrame();
  }
}

SCRIPT_VERB(spend, args) { co_await ScriptPlayer::Spend(); }
// fight: one wave; fight 12: at most 12 seconds of it; fight out: all that are left, with the gold spent in between
SCRIPT_VERB(fight, args) {
  if (args.Skip("out"))
    co_await ScriptPlayer::FightOut();
  else
    co_await (args.IsEmpty() ? ScriptPlayer::Fight() : ScriptPlayer::Fight(args.Next<double>()));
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
