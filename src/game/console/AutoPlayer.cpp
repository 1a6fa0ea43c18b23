#include "game/console/AutoPlayer.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "base/Contains.h"
#include "base/Time.h"
#include "engine/World.h"
#include "framework/Script.h"
#include "framework/Windows.h"
#include "game/battle/actors/BattleEntityBuildingStageTrap.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/battle/stage/BuildActions.h"
#include "game/battle/weapons/MeleeWeapon.h"
#include "game/common/GameEvents.h"
#include "game/config/Card.h"
#include "game/console/Route.h"
#include "game/console/Thumb.h"
#include "game/console/TowersAgainst.h"
#include "ui/Graphics.h"
#include "ui/Pointer.h"

namespace AutoPlayer {
namespace {
bool Shows(const Node& node, std::string_view part) {
  return node.IsActive() && (node.name == part || std::ranges::any_of(node.Children(), [&](const auto& child) {
                               return Shows(*child, part);
                             }));
}

// How much of the next wave fears the tower of that card, shared with the towers of its kind. A card on the screen is
// known by its picture.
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
    const Node& card = hasSense ? **std::ranges::max_element(
                                      cards, {}, [](auto& one) { return std::pair(Promise(*one), Answer(*one)); })
                                : *cards.front();
    Node* button = card.Find("root/m_goPurchase/m_btnPurchase");
    if (!button || !Pointer::CanTap(*button)) continue;
    Pointer::Tap(*button);
    break;
  }
  return isAnyOpen;
}

// What it buys, the most important first.
struct Wish {
  PlaceHolderType type;
  std::optional<int> BuildOffers::* price;
  bool (*buy)(BattleEntityPlaceHolder& slot, int price);
  bool needsSense = false;
};
constexpr Wish Wishes[] = {{PlaceHolderType::BaseCamp, &BuildOffers::build, BuildActions::Build},
                           {PlaceHolderType::MineSite, &BuildOffers::build, BuildActions::Build},
                           {PlaceHolderType::Tower, &BuildOffers::build, BuildActions::Build},
                           {PlaceHolderType::Tower, &BuildOffers::chooseCard, BuildActions::ChooseCard},
                           {PlaceHolderType::Tower, &BuildOffers::promotion, BuildActions::Promote},
                           {PlaceHolderType::BaseCamp, &BuildOffers::upgrade, BuildActions::Upgrade},
                           {PlaceHolderType::MineSite, &BuildOffers::upgrade, BuildActions::Upgrade},
                           {PlaceHolderType::Obstacle, &BuildOffers::build, BuildActions::Build, true},
                           {PlaceHolderType::DamageTrap, &BuildOffers::build, BuildActions::Build, true},
                           {PlaceHolderType::SlowTrap, &BuildOffers::build, BuildActions::Build, true}};

bool Fulfil(const Wish& wish, BattleEntityPlaceHolder& slot) {
  if (slot.placeHolderType != wish.type || !slot.CanBuild || slot.IsInBuildingProgress()) return false;
  const BuildOffers offers = BuildActions::OffersAt(slot);
  const std::optional<int>& price = offers.*wish.price;
  return price && *price <= Run().Gold && !offers.campNeeded && wish.buy(slot, *price);
}

// Of the wanted kind, in place of a card from the hand.
void TakeTower(BattleEntityPlaceHolder& slot) { TakeCard(slot, TowerCard(towerKind, slot.ActorLevel + 1)); }

bool SpendOnce() {
  for (const Wish& wish : Wishes) {
    const bool isTower = wish.type == PlaceHolderType::Tower;
    if ((isTower && towerKind == 0) || (wish.needsSense && !hasSense)) continue;
    for (auto* slot : World::FindAll<BattleEntityPlaceHolder>()) {
      if (!Fulfil(wish, *slot)) continue;
      if (isTower && towerKind > 0 && wish.buy != BuildActions::ChooseCard) TakeTower(*slot);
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
        std::ranges::count_if(battle.EnemyDicts(), [&](const auto& entry) {
          const EntityTargetable* enemy = entry.second.Get();
          return enemy && !enemy->IsDead && (enemy->FootPos() - clock->FootPos()).Length() < Near;
        }) >= Crowd)
      clock->ActiveTrap();
}

// Away from the blows that bosses announce on the ground, and, when the hero is hurt, from all that would strike it;
// zero when it may stay.
Vec3 WayToSafety(const BattleControl& battle, const EntityTargetable& hero) {
  constexpr float Hurt = 0.5f, Spare = 0.5f;  // share of the health; metres beyond the enemy's reach
  constexpr double Warned = 2;                // seconds before the end of a blow: slow ones leave time to strike first
  Vec3 away;
  for (const auto& [id, enemy] : battle.EnemyDicts()) {
    const auto* weapon = enemy ? dynamic_cast<BattleEntityMeleeWeaponBase*>(enemy->AttachedWeapon.Get()) : nullptr;
    if (!weapon || enemy->IsDead) continue;
    const bool isAnnounced = Contains(enemy->actorBaseInfo->SubTypeTag, SubEntityTypeTag::Boss) &&
                             weapon->IsAttacking && weapon->nextFireTime - weapon->finalCoolDown < Time.game + Warned;
    const Vec3 way = (hero.FootPos() - enemy->FootPos()).OnGround();
    const float reach = enemy->AttackRadius + enemy->ActorRadius + hero.ActorRadius;
    if ((isAnnounced || hero.HpRatio() <= Hurt) && way.Length() < reach + Spare) away += way.Normalized();
  }
  return away;
}

// Walks to the enemy nearest to the camp, until the weapon reaches it, and then to and fro, so that shots miss.
void MeetEnemies(BattleControl& battle, Thumb& thumb, Route& route) {
  constexpr float Everywhere = 1000, Surely = 0.8f;  // metres; part of the reach that is surely in sight
  constexpr double Turn = 0.8;                       // seconds
  const EntityTargetable* hero = battle.Hero();
  const EntityTargetable* enemy = battle.GetClosetEnemy(battle.CampBasePos, Everywhere);
  if (!hero || hero->IsDead || !enemy || isStill) return thumb.Release();
  Vec3 way = enemy->FootPos() - hero->FootPos();
  const float reach = Surely * (hero->AttackRadius + enemy->ActorRadius);  // to the edge of a large body
  if (const Vec3 away = WayToSafety(battle, *hero); away != Vec3{})
    way = away;
  else if (way.Length() <= reach)
    way = Quat::AngleAxis(std::fmod(Time.game, 2 * Turn) < Turn ? 90 : -90, {0, 1, 0}) * way.OnGround().Normalized();
  thumb.Push(route.Next(hero->FootPos(), hero->FootPos() + way));
}
}  // namespace

BattleControl& Battle() {
  if (!BattleControl::Instance) FailStep("there is no battle");
  return *BattleControl::Instance;
}

void TakeCard(BattleEntityPlaceHolder& slot, int card) {
  Windows::Close("UICardChoose");
  BuildActions::TakeCard(slot, Tables::TbCardDataBase.Get(card));
}

Task<> Spend() {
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

Task<> Fight(double longest) {
  BattleControl& battle = Battle();
  if (battle.IsBattleFinish()) co_return;
  if (battle.BattleStatusType != BattleStatusType::InBattle) BattleWaveStart.Send();
  Thumb thumb;
  Route route;
  constexpr double Calm = 3.5;  // seconds in which loot flies to the hero, and may bring a level
  const double end = Time.game + longest;
  for (double since = Time.game; Time.game - since < Calm && !battle.IsBattleFinish() && !IsHelperTalking();) {
    if (Time.game >= end && !Time.paused) co_return;
    if (Time.paused)
      thumb.Release();
    else
      MeetEnemies(battle, thumb, route);
    if (hasSense && battle.playerHero && !battle.playerHero->IsDead) RingOverCrowd(battle);
    if (TakeAnyCard() || battle.BattleStatusType == BattleStatusType::InBattle) since = Time.game;
    co_await NextFrame();
  }
}

Task<> FightOut() {
  while (!Battle().IsBattleFinish() && !IsHelperTalking()) {
    co_await Spend();
    co_await Fight();
    co_await NextFrame();
  }
}
}  // namespace AutoPlayer
