// Words are promises. The English text of each card, affix, talent, floor rule and building is read as a player reads
// it; then he gets the thing in a real battle, and what happens is held against the sentence: "Attack +12%" must make
// his attack 12% greater. A new row whose words are known is checked by itself; new words need a line in `Promises`.
#include <gtest/gtest.h>

#include <regex>
#include <set>

#include "base/Format.h"
#include "base/Time.h"
#include "framework/Localization.h"
#include "game/battle/actors/BattleEntityBuildingStageTrap.h"
#include "game/battle/actors/TestPlayer.h"
#include "game/battle/actors/WalkingActor.h"
#include "game/battle/contracts/ContractController.h"
#include "game/battle/entity/ActorMovement.h"
#include "game/battle/skills/Skill.h"
#include "game/battle/stage/BattleRunData.h"
#include "game/battle/weapons/SkillWeapon.h"
#include "game/config/Endless.h"
#include "game/config/Equip.h"
#include "game/config/Growth.h"
#include "game/player/AffixUtil.h"
#include "tests/game/battle/RealBattle.h"

namespace {
using enum AttributeType;

struct Moment {
  double time;
  int attacks = 0;  // of the hero, so far
};
// How many things come at a time, and what lies between one time and the next: seconds at least, attacks on average.
struct Rhythm {
  double each = 0, seconds = 0, attacks = 0;
  explicit Rhythm(const std::vector<Moment>& moments, double pause = 0.7) {
    std::vector<size_t> first;
    for (size_t i = 0; i < moments.size(); i++)
      if (i == 0 || moments[i].time - moments[i - 1].time > pause) first.push_back(i);
    if (first.size() < 2) return;
    const Moment &begin = moments[first.front()], &end = moments[first.back()];  // the last time may be incomplete
    const auto gaps = static_cast<double>(first.size() - 1);
    std::vector<size_t> counts;
    for (size_t i = 1; i < first.size(); i++) counts.push_back(first[i] - first[i - 1]);
    std::ranges::nth_element(counts, counts.begin() + static_cast<std::ptrdiff_t>(counts.size() / 2));
    each = static_cast<double>(counts[counts.size() / 2]);  // now and then two times run together
    seconds = end.time - begin.time;
    for (size_t i = 1; i < first.size(); i++)
      seconds = std::min(seconds, moments[first[i]].time - moments[first[i - 1]].time);
    attacks = (end.attacks - begin.attacks) / gaps;
  }
};

struct Stand : RealBattle {
  EntityTargetable* who = &Hero();  // who gets it
  std::function<void()> give;
  int attacks = 0;
  std::map<std::string, std::vector<Moment>> sights;
  struct Blow {
    std::string weapon;
    double harm, impact;
    double far, behind;  // metres from the hero, and behind his back
    Moment moment;
  };
  std::vector<Blow> blows;          // of our side
  std::string by = "SkillWeapon_";  // with which weapons the thing strikes

  Subscription shows =
      ShowEntitySuccess.Add([this](EntityLogic& thing) { sights[thing.AssetName()].push_back({Time.game, attacks}); });
  Subscription strikes =
      OnWeaponStartAttack.Add([this](auto* weapon) { attacks += weapon == Hero().AttachedWeapon.Get(); });
  Subscription hurts = OnHurtEvent.Add([this](DamageInfo* hit) { Write(*hit); });
  Subscription ends = OnDeadEvent.Add([this](DamageInfo* hit) { Write(*hit); });
  void Write(const DamageInfo& hit) {
    if (!hit.attackWeapon || hit.Damage <= 0 || !hit.Targetter || hit.Targetter->campType != CampType::Attacker) return;
    const Vec3 way = hit.Targetter->FootPos() - Hero().FootPos();
    blows.push_back({hit.attackWeapon->equipName,
                     static_cast<double>(hit.Damage),
                     hit.Impact,
                     way.Length(),
                     -Dot(way, Hero().GetNode().Forward()),
                     {Time.game}});
  }

  Stand() : RealBattle("Stage_1_3") {
    Strengthen(Hero(), atk, 10'000);  // so that rounding does not show
    MakeSturdy(Hero());
  }
  static void Strengthen(EntityTargetable& actor, AttributeType type, float value) {
    actor.stateInfo->AttributeHolder->AddAttribute(type, AlgorithmType::plus, value, "test");
  }
  static constexpr int Sturdy = 100'000'000;
  static EntityTargetable& MakeSturdy(EntityTargetable& actor) {
    if (actor.maxHp < Sturdy) {
      actor.stateInfo->AttributeHolder->AddAttribute(hp, AlgorithmType::initial, Sturdy, "test");
      actor.hp = actor.maxHp = Sturdy;
    }
    return actor;
  }
  // Some of the enemies stay; the others fall asleep.
  void Spar(double seconds) {
    sights.clear(), blows.clear();
    for (double t = 0; t < seconds; t += 0.5) {
      int stay = 6;
      for (const auto& [id, enemy] : control->EnemyDicts)
        if (enemy && stay-- > 0) MakeSturdy(*enemy);
      GetExpEvent.Send();
      Fight(0.5);
    }
  }
  void Gather(Vec3 place) {
    for (const auto& [id, enemy] : control->EnemyDicts) dynamic_cast<WalkingActor&>(*enemy).Teleport(place);
  }
  EntityTargetable& Foe() {
    for (;; Fight(0.5, control->EnemyDicts.size() + 1))
      for (const auto& [id, enemy] : control->EnemyDicts)
        if (enemy && enemy->Available() && !enemy->IsDead) return MakeSturdy(*enemy);
  }
  void Alone() {
    for (const auto& [id, enemy] : std::vector(control->EnemyDicts.begin(), control->EnemyDicts.end()))
      if (enemy) GameEntityLoader::Instance().Loader().HideEntity(enemy.Get());
    control->EnemyDicts.clear();
  }
  // What a blow of 10,000 costs.
  double Loss(EntityTargetable& victim, EntityTargetable* attacker, const std::vector<DamageTag>& tags = {},
              DamageType kind = DamageType::None) {
    if (control->BattleStatusType != BattleStatusType::InBattle) BattleWaveStart.Send();
    const int before = victim.hp;
    auto hit = DamageInfo::Create(nullptr, &victim);
    hit->Attacker = attacker;
    hit->Damage = 10'000;
    hit->DamageTags = tags;
    hit->damageType = kind;
    victim.TakeDamage(std::move(hit));
    return before - victim.hp;
  }
  void SendHome(EntityTargetable& foe, EntityTargetable* attacker) {
    foe.hp = 1;
    Loss(foe, attacker);
  }
  EntityTargetable& Tower() {
    if (!tower) tower = &MakeSturdy(Build(PlaceHolderType::Tower, "Tower_Bow_1"));
    return *tower;
  }
  Ref<EntityTargetable> tower;
  // A contract, and the elements that it asks for.
  void Sign(int card) {
    for (const auto& [element, count] : Tables::TbCardDataDetailContract.Get(card).ElementCondition)
      ContractController::Instance->AddElements(std::vector(count, element));
    ContractController::Instance->AddContract(card);
    Play(0.5);
  }
  static BattleRunData& Run() { return BattleRunData::Instance(); }
};

// ---- What is measured, with the thing and without it

using Value = std::function<double(Stand&)>;

Value Of(AttributeType type) {
  return [type](Stand& s) { return s.who->GetAttribute(type); };
}
Value PercentOf(AttributeType type) {
  return [type](Stand& s) { return 100. * s.who->GetAttribute(type); };
}
Value OfTowers(AttributeType type) {
  return [type](Stand& s) { return s.Tower().GetAttribute(type); };
}
Value OfWeapon(float BattleEntityWeaponBase::* number) {
  return [number](Stand& s) {
    s.Spar(3);
    return s.who->AttachedWeapon.Get()->*number;
  };
}
Value Harm(DamageTag tag) {
  return [tag](Stand& s) { return s.Loss(s.Foe(), s.who, {tag}); };
}
Value InBattle(double seconds, const Value& seen) {
  return [=](Stand& s) {
    s.Spar(seconds);
    return seen(s);
  };
}
double Gold(Stand& s) {
  s.Alone();
  s.Play(3);
  return s.Run().Gold;
}
double Income(Stand& s) {  // of the end of a wave
  s.Alone();
  const int before = s.Run().Gold;
  s.control->EndWave();
  s.Play(4);
  return s.Run().Gold - before;
}
double SecondsOfAbsence(Stand& s) {
  s.Hero().hp = 0, s.Hero().IsDead = true;
  s.Hero().Dead();
  const double fell = Time.game;
  while (s.Hero().IsDead && Time.game < fell + 60) s.Play(0.02);
  return Time.game - fell;
}
double AttackOfTowersWithoutHim(Stand& s) {
  s.Tower();
  s.Hero().hp = 0, s.Hero().IsDead = true;
  s.Hero().Dead();
  return s.Tower().GetAttribute(atk);
}
double Healed(Stand& s) {
  s.who->hp = 1;
  s.who->HpAdd(10'000);
  return s.who->hp;
}
// Percent of all health.
Value HealedByASleeper(bool isHis) {
  return [=](Stand& s) {
    EntityTargetable& foe = s.Foe();
    s.Hero().hp = s.Sturdy / 2;
    s.SendHome(foe, isHis ? &s.Hero() : nullptr);
    return 100. * (s.Hero().hp - s.Sturdy / 2) / s.Sturdy;
  };
}
// Blows come all the time; when do they not arrive?
Rhythm Blocks(Stand& s, EntityTargetable& victim) {
  std::vector<Moment> blocked;
  s.Play(2);
  for (int i = 0; i < 900; i++, s.Play(0.05)) {
    s.Alone();
    if (s.Loss(victim, nullptr) == 0) blocked.push_back({Time.game});
  }
  return Rhythm(blocked);
}
BattleEntityBuildingStageTrap& Alarm(Stand& s) {
  return dynamic_cast<BattleEntityBuildingStageTrap&>(s.Build(PlaceHolderType::StageTrap, "StageTrap_Clock"));
}
// How many tower cards something lasts.
double Choices(Stand& s, const std::function<bool()>& holds) {
  int choices = 0;
  for (; holds() && choices < 20; choices++) {
    OnBuildingCardChoose.Send(s.Run().IsFreeUpgradeBuilding);
    s.Play(1.2);
  }
  return choices;
}
// Of three towers around him, by how many percent.
std::vector<double> FasterTowers(Stand& s) {
  std::vector<double> faster;
  std::vector<EntityTargetable*> towers;
  for (int i = 0; i < 3; i++) towers.push_back(&s.Build(PlaceHolderType::Tower, "Tower_Bow_1"));
  std::vector<float> before;
  s.Hero().GetNode().Get<CharacterControllerMovement>()->SetPosition({100, 0, 100});
  s.Play(1);
  for (auto* tower : towers) before.push_back(tower->GetAttribute(coolDown));
  s.Hero().GetNode().Get<CharacterControllerMovement>()->SetPosition((towers[0]->FootPos() + towers[1]->FootPos()) / 2);
  s.Play(1);
  for (size_t i = 0; i < towers.size(); i++)
    if (const double less = 100 * (1 - towers[i]->GetAttribute(coolDown) / before[i]); less > 1) faster.push_back(less);
  return faster;
}
double ElementsHeld(Stand&) {
  int sum = 0;
  for (int i = 1; i < static_cast<int>(ElementType::All); i++)
    sum += ContractController::Instance->GetElementCount(static_cast<ElementType>(i));
  return sum;
}
double Sticks(Stand& s) {  // all elements together
  double sum = 0;
  for (AttributeType rate : {fireRate, thunderRate, waterRate, windRate, knifeRate})
    sum += 100 * s.who->GetAttribute(rate);
  return sum;
}
// An attribute that grows each time that something happens, in percent: by the first time, at most, and for how long.
enum Growth { First, Most, Seconds };
Value Grows(AttributeType type, void (*happens)(Stand&), Growth growth) {
  return [=](Stand& s) {
    s.Foe();
    const double before = s.Hero().GetAttribute(type);
    auto more = [&] { return 100 * std::abs(s.Hero().GetAttribute(type) / before - 1); };
    for (int i = 0; i < (growth == First ? 1 : 20); i++) happens(s);
    if (growth != Seconds) return more();
    const double last = Time.game;
    for (; more() > 0.01 && Time.game < last + 30; s.Alone()) s.Play(0.02);
    return Time.game - last;
  };
}
void Sleeper(Stand& s) { s.SendHome(s.Foe(), &s.Hero()); }
void Hit(Stand& s) { s.Loss(s.Foe(), &s.Hero(), {DamageTag::Action}); }

// ---- What skills do: he has no other one

std::vector<Stand::Blow> SkillBlows(Stand& s) {
  std::vector<Stand::Blow> blows;
  std::ranges::copy_if(s.blows, std::back_inserter(blows), [&](auto& blow) { return blow.weapon.starts_with(s.by); });
  return blows;
}
double Hits(Stand& s) { return static_cast<double>(SkillBlows(s).size()); }
std::string Bullet(Stand& s) {  // of the weapon that hit first
  const auto blows = SkillBlows(s);
  if (blows.empty()) return "";
  const std::string weapon = blows.front().weapon;
  return Tables::TbRangeActionInfo.Get(Tables::TbWeaponBaseInfo.Get(weapon).ActionDataKey.value_or(weapon))
      .RangeActionData.front()
      .BulletName;
}
const std::vector<Moment>& Bullets(Stand& s) { return s.sights[Bullet(s)]; }
double HitsOfEach(Stand& s) { return Hits(s) / static_cast<double>(Bullets(s).size()); }
double Each(Stand& s) { return Rhythm(Bullets(s)).each; }
double OtherHits(Stand& s) {  // by what the skill's own weapon leaves behind: "SkillWeapon_Popcorn_Flames"
  return static_cast<double>(std::ranges::count_if(s.blows, [](auto& blow) {
    return std::ranges::count(blow.weapon, '_') > 1 && blow.weapon.starts_with("Skill");
  }));
}
Value Greatest(double Stand::Blow::* number) {
  return [=](Stand& s) {
    double most = 0;
    for (const auto& blow : SkillBlows(s)) most = std::max(most, blow.*number);
    return most;
  };
}

double AtATime(Stand& s) {
  const std::string name = Bullet(s);
  return static_cast<double>(std::ranges::count_if(
      World::FindAll<EntityLogic>(), [&](auto* thing) { return thing->Visible() && thing->AssetName() == name; }));
}
double MostAtATime(Stand& s) {
  s.Spar(5);
  double most = 0;
  for (int i = 0; i < 40; i++, s.Fight(0.5)) most = std::max(most, AtATime(s));
  return most;
}
// A bird that comes and goes: when it comes, and how long it stays.
std::pair<Rhythm, double> Visits(Stand& s) {
  std::vector<Moment> came;
  double stayed = 0;
  s.Spar(2);
  for (bool was = true; came.size() < 4 && Time.game < 300; s.Play(0.02)) {
    const bool is =
        std::ranges::any_of(World::FindAll<BattleEntitySkillWeapon>(), [](auto* weapon) { return weapon->Visible(); });
    if (is && !was) came.push_back({Time.game});
    if (is && !came.empty() && came.size() < 4) stayed += 0.02;
    was = is;
  }
  return {Rhythm(came), stayed / 3};
}
double Louder(Stand& s) {  // from one whom it meets to the next
  std::set<double> harms;
  for (const auto& blow : SkillBlows(s)) harms.insert(blow.harm);
  return harms.size() < 2 ? 0 : 100 * (*std::next(harms.begin()) / *harms.begin() - 1);
}
double Life(Stand& s) {
  s.Spar(10);
  s.sights.clear();
  double there = 0;
  for (int i = 0; i < 120; i++, s.Fight(0.5)) there += AtATime(s) / 2;
  return there / static_cast<double>(Bullets(s).size());
}
double Passes(Stand&) {  // how many more one goes through
  double most = 0;
  for (auto* weapon : World::FindAll<BattleEntitySkillWeapon>())
    most = std::max<double>(most, weapon->attributeHolders.Get(pierceNumber));
  return most;
}
// How many it takes until something happens.
double BallsOfExperience(Stand& s) {
  for (const int card : {3140, 3160}) s.Cards().AddCard(card, CardType::Skill);
  int balls = 0, releases = 0;
  auto counting = GetExpEvent.Add([&] { balls++; });
  auto listening = AfterSkillRelease.Add([&](Skill* skill) { releases += skill->AssetName().starts_with("SkillExp"); });
  s.Spar(60);
  return static_cast<double>(balls) / releases;
}

// ---- What is promised

enum How {
  Now,
  More,
  Greater,
  Less,
  Times
};  // with the thing; by how much; by how many percent up or down; how many times
struct Promise {
  std::string words;  // # is the number; without one it only has to be more than nothing
  How how;
  Value value;
};
const std::vector<Promise> Promises{
    // Numbers, of the hero or of the tower that learns it
    {"^attack +#%$", Greater, Of(atk)},
    {"^health +#%", Greater, Of(hp)},
    {"^speed +#%", Greater, Of(moveSpeed)},
    {"^cool-down -#%", Less, OfWeapon(&BattleEntityWeaponBase::finalCoolDown)},
    {"^reach +#%", Greater, OfWeapon(&BattleEntityWeaponBase::finalAttackRadius)},
    {"^critical rate +#%", More, PercentOf(critRate)},
    {"^critical damage +#%", More, PercentOf(critDmgRatio)},
    {"^defence +#%", Less, [](Stand& s) { return s.Loss(*s.who, nullptr); }},
    {"^healing +#%", Greater, Healed},
    {"^skill damage +#%", Greater, Harm(DamageTag::Skill)},
    {"fire damage +#%", Greater, Harm(DamageTag::Fire)},
    {"thunder damage +#%", Greater, Harm(DamageTag::Thunder)},
    {"water damage +#%", Greater, Harm(DamageTag::Water)},
    {"wind damage +#%", Greater, Harm(DamageTag::Wind)},
    {"blade damage +#%", Greater, Harm(DamageTag::Knife)},
    {"sticks +#%", More, Sticks},
    {"counts as # element", More, ElementsHeld},
    {"elements stick #% more often", More, PercentOf(elementRate)},
    {"back on your feet #% sooner", Less, SecondsOfAbsence},
    {"+# glints a wave", More, Income},
    {"start with a bigger spoon", Greater, Of(atk)},
    {"# more with every shot", More,
     InBattle(12, [](Stand& s) { return Rhythm(s.sights["Bullet_Arrow"], 0.35).each; })},
    {"while you are in its reach: your attack +#%", Greater,
     [](Stand& s) {
       s.Hero().GetNode().Get<CharacterControllerMovement>()->SetPosition(s.Tower().FootPos() + Vec3{2, 0, 0});
       s.Play(1);
       return s.Hero().GetAttribute(atk);
     }},

    // All towers
    {"all towers: attack +#%", Greater, OfTowers(atk)},
    {"all towers: health +#%", Greater, OfTowers(hp)},
    {"all towers: critical rate +#%", More, [](Stand& s) { return 100. * s.Tower().GetAttribute(critRate); }},
    {"towers attack +#% while dollop is out", Greater, AttackOfTowersWithoutHim},
    {"# towers near you", Now, [](Stand& s) { return FasterTowers(s).size(); }},
    {"near you are #% faster", Now, [](Stand& s) { return FasterTowers(s).at(0); }},
    {"tower blocks # hit", Now, [](Stand& s) { return Blocks(s, s.Tower()).each; }},
    {"tower blocks .* # s", Now, [](Stand& s) { return Blocks(s, s.Tower()).seconds; }},
    {"next # tower upgrades are free", Now,
     [](Stand& s) { return Choices(s, [&] { return s.Run().IsFreeUpgradeBuilding; }); }},
    {"# upgrades cost", Now,
     [](Stand& s) { return Choices(s, [&] { return s.Run().BuildingUpgradeCostDiscount < 1; }); }},
    {"upgrades cost #% less", Less, [](Stand& s) { return s.Run().BuildingUpgradeCostDiscount; }},
    {"neighbours reach #% farther", More, [](Stand& s) { return 100 * s.Run().CommandData.radiusRatio; }},
    {"and # more tower", More, [](Stand& s) { return s.Run().CommandData.targetCount; }},

    // Relics, talents, rare affixes and suits
    {"heal #% for each sleeper", More, HealedByASleeper(true)},
    {"heal #% whenever anybody falls asleep", More, HealedByASleeper(false)},
    {"^blocks # hit", Now, [](Stand& s) { return Blocks(s, s.Hero()).each; }},
    {"^blocks .* # s", Now, [](Stand& s) { return Blocks(s, s.Hero()).seconds; }},
    {"^# glints, right now|^start with # more glints", More, Gold},
    {"#% of the sleepers drop a glint", Now,
     [](Stand& s) {
       for (int i = 0; i < 4000; i++) OnEnemyDeadEvent.Send(Vec3{});
       s.Play(0.1);
       return static_cast<double>(s.sights["Loot_coin"].size()) / 40;
     }},
    {"start with [0-9]* to", More, Gold},
    {"to [0-9]* more glints", More, Gold},
    {"# free refreshes of each kind", More, [](Stand& s) { return s.Run().TotalBuildingFreeRefreshCount; }},
    {"# free refreshes of each kind|# more free card refresh", More,
     [](Stand& s) { return s.Run().TotalSkillFreeRefreshCount; }},
    {"# free refresh for every hand", More, [](Stand& s) { return s.Run().OnceFreeRefreshCount; }},
    {"refreshing costs #% less", Less, [](Stand& s) { return s.Run().RealRefreshPrice(); }},
    {"each sleeper: attack +#%", Now, Grows(atk, Sleeper, First)},
    {"each sleeper.* up to #%", Now, Grows(atk, Sleeper, Most)},
    {"each sleeper.* for # s", Now, Grows(atk, Sleeper, Seconds)},
    {"each hit: cool-down -#%", Now, Grows(coolDown, Hit, First)},
    {"each hit.* up to #%", Now, Grows(coolDown, Hit, Most)},
    {"each hit.* for # s", Now, Grows(coolDown, Hit, Seconds)},
    {"attack +#% for each glint you hold", Greater,
     [](Stand& s) {
       s.Run().UseGold(s.Run().Gold - 1);
       return s.Hero().GetAttribute(atk);
     }},
    {"# glints for each contract that begins", More, [](Stand& s) { return s.Sign(7003), Gold(s); }},
    {"attack +#% for each active contract", Greater, [](Stand& s) { return s.Sign(7003), s.Hero().GetAttribute(atk); }},
    {"fights beside you in each wave", More,
     [](Stand& s) {
       s.by = "Weapon_Droplet";
       s.Spar(10);
       return Hits(s);
     }},
    {"what falls down goes off with a bang", Now,
     [](Stand& s) {
       s.Build(PlaceHolderType::BaseCamp, "BaseCamp_1");
       EntityTargetable& tower = s.Tower();
       s.Spar(1);
       s.Gather(tower.FootPos());
       tower.DirectDead();
       s.Play(0.5);
       return Hits(s);
     }},
    {"alarm clocks are ready #% sooner", Less, [](Stand& s) { return Alarm(s).RealTriggerTime(); }},
    {"alarm clocks +#%|alarm clocks are #% louder", More, [](Stand& s) { return 100 * s.Run().StageTrapAtkTimes; }},
    {"alarm clocks are # as loud", Now, [](Stand& s) { return 1 + s.Run().StageTrapAtkTimes; }},
    {"a critical hit hurries automatic skills, every # s", Now,
     [](Stand& s) {
       std::vector<Moment> hurried;
       auto listening = OnExtraSkillRelease.Add([&](auto&, auto&) { hurried.push_back({Time.game}); });
       s.Strengthen(s.Hero(), critRate, 1);
       s.Cards().AddCard(3020, CardType::Skill);  // hits all the time
       s.Spar(30);
       return Rhythm(hurried).seconds;
     }},
    {"first # level-ups", Now,
     [](Stand& s) {
       int levels = 0;
       for (; s.Run().LevelUpOnceChooseCount > 1 && levels < 20; levels++) OnLevelUpChooseFinish.Send();
       return levels;
     }},
    {"level-ups bring # cards each", Now, [](Stand& s) { return s.Run().LevelUpOnceChooseCount; }},
    {"# more balls? of experience a wave", More,
     [](Stand& s) {
       BattleWaveStart.Send();
       s.Spar(60);
       return s.sights["EntityLootSecondaryExp"].size();
     }},
    {"a special move plays all automatic skills once", Now,
     [](Stand& s) {
       s.Cards().AddCard(3140, CardType::Skill);  // knives by themselves, every 3 s
       s.Spar(4);
       s.sights.clear();
       OnSpecialActionEvent.Send();
       s.Play(0.4);
       return s.sights["Bullet_FlyingSword"].size();
     }},

    // Floors of Sleepwalk
    {"everybody strikes faster", Less, Of(coolDown)},
    {"strikes faster", Less, [](Stand& s) { return s.Foe().GetAttribute(coolDown); }},
    {"fire does # damage", Times, Harm(DamageTag::Fire)},
    {"nothing slows the enemies down", Greater,
     [](Stand& s) {
       EntityTargetable& foe = s.Foe();
       foe.BuffLogic->AddBuff("Water", &s.Hero());
       s.Play(0.2);
       return foe.GetAttribute(moveSpeed);
     }},
    {"enemies fly at the lightest push", Less, [](Stand& s) { return 1000 + s.Foe().GetAttribute(impactResistance); }},
    {"stamps every # s", Now,
     [](Stand& s) {
       std::vector<Moment> stamps;
       for (int i = 0; i < 100; i++) {
         s.Fight(0.5);
         if (s.Hero().hp < 0.9 * s.Sturdy) stamps.push_back({Time.game});
       }
       return Rhythm(stamps).seconds;
     }},
};

// Those of skills.
const std::vector<Promise> OfSkills{
    {"^every # s|every # s$|every # s[.]", Now, InBattle(30, [](Stand& s) { return Rhythm(Bullets(s)).seconds; })},
    {"every # attack", Now, InBattle(30, [](Stand& s) { return Rhythm(Bullets(s)).attacks; })},
    {"bring # bolts|# kernels|^# ducks|^# of them every|throws #|^# words|# note", Now, InBattle(30, Each)},
    {"^# more$", More, InBattle(30, Each)},
    {"jumps # times$", Now, InBattle(30, [](Stand& s) { return HitsOfEach(s) - 1; })},
    {"jumps # times more", More, InBattle(30, HitsOfEach)},
    {"damage +#%", Greater, InBattle(30, Greatest(&Stand::Blow::harm))},
    {"bang|go off at the end|burn|a wet one|follows|rolls after|fire", More, InBattle(30, OtherHits)},
    {"wider|longer", More, InBattle(30, Hits)},
    {"knocks them over|up into the air", More, InBattle(30, Greatest(&Stand::Blow::impact))},
    {"# bulbs|# bubbles|# more of them", More, MostAtATime},
    {"through # more", More, InBattle(10, Passes)},
    {"through #$", Now, InBattle(10, Passes)},
    {"comes every # s", Now, [](Stand& s) { return Visits(s).first.seconds; }},
    {"stays for #", Now, [](Stand& s) { return Visits(s).second; }},
    {"spinning for # s", Now, Life},
    {"#% louder with each", Now, InBattle(30, Louder)},
    {"every # ball|already every #", Now, BallsOfExperience},
    {"may|spill|waters everybody|wide front|puff", Now, InBattle(30, Hits)},
};

// ---- Special moves of the hero's weapons

double Together(const std::vector<Moment>& moments) {  // most of them within a third of a second
  size_t most = 0;
  for (size_t first = 0, last = 0; last < moments.size(); last++) {
    while (moments[last].time - moments[first].time > 0.34) first++;
    most = std::max(most, last - first + 1);
  }
  return static_cast<double>(most);
}
double Volley(Stand& s) { return Together(Bullets(s)); }
double InALine(Stand& s) {  // whom one arrow passes before it stops
  double most = 0;
  for (int i = 0; i < 60; i++) {
    s.Gather(s.Hero().FootPos() + Vec3{0, 0, 4});
    s.Spar(0.5);
    std::vector<Moment> moments;
    for (const auto& blow : SkillBlows(s)) moments.push_back(blow.moment);
    most = std::max(most, Together(moments));
  }
  return most - 1;
}
Value Seen(const char* thing, double seconds = 30) {
  return InBattle(seconds, [=](Stand& s) { return static_cast<double>(s.sights[thing].size()); });
}
const std::vector<Promise> OfMoves{
    {"everybody flies|off they go", More, InBattle(30, Greatest(&Stand::Blow::impact))},
    {"a bite|stings|hard$|heavy one", More, InBattle(30, Greatest(&Stand::Blow::harm))},
    {"all round|all the way round", More, InBattle(90, Greatest(&Stand::Blow::behind))},
    {"reaches very far", More, InBattle(30, Greatest(&Stand::Blow::far))},
    {"# arrows at once|# wet arrows|# pins", Now, InBattle(40, Volley)},
    {"through #", Now, InALine},
    {"with a spark", More, Seen("Buff_Thunder")},
    {"wet", More, Seen("Buff_Water", 90)},
    {"sets them alight", More, Seen("Buff_Fire")},
};

// ---- Contracts

EntityTargetable& Under(Stand& s, const char* buff) {
  EntityTargetable& foe = s.Foe();
  foe.BuffLogic->AddBuff(buff, &s.Hero());
  s.Play(0.1);
  return foe;
}
const std::vector<Promise> OfContracts{
    {"hits may burst|bursts more often|landing shakes", More, InBattle(90, Hits)},
    {"thunder damage +#%", Greater,
     [](Stand& s) { return s.Loss(s.Foe(), &s.Hero(), {DamageTag::Thunder}, DamageType::Thunder); }},
    {"holds more often", More,
     [](Stand& s) {
       s.Cards().AddCard(5023, CardType::Relic);  // some thunder
       return Seen("Buff_Thunder", 60)(s);
     }},
    {"hold is followed by a strike", More,
     [](Stand& s) {
       Under(s, "Thunder");
       s.Play(3);
       return Hits(s);
     }},
    {"#% to throw|make that #%", Now,
     [](Stand& s) {
       EntityTargetable& foe = s.Foe();
       auto& contracts = *ContractController::Instance;
       const bool isStronger = contracts.IsContractActive(ContractType::FlowPulse);
       IContract& contract = *contracts.GetContract(isStronger ? ContractType::FlowPulse : ContractType::Pulse);
       constexpr int Blows = 100'000;
       int flights = 0;
       for (int i = 0; i < Blows; i++) {
         auto hit = DamageInfo::Create(nullptr, &foe);
         contract.CheckHitDown(foe, *hit);
         flights += hit->Impact > 0;
       }
       return 100. * flights / Blows;
     }},
    {"# hit on a wet enemy freezes", Now,
     [](Stand& s) {
       EntityTargetable& foe = Under(s, "Water");
       int hits = 0;
       for (; !foe.BuffLogic->HaveBuff("Ice") && hits < 20; hits++, s.Play(0.04)) s.Loss(foe, &s.Hero());
       return hits;
     }},
    {"frozen below #% health: asleep", Now,
     [](Stand& s) {
       int percent = 50;
       for (bool sleeps = false; !sleeps && percent > 0; percent--) {
         EntityTargetable& foe = s.Foe();
         foe.hp = static_cast<int>(static_cast<double>(foe.maxHp) * percent / 100);
         foe.BuffLogic->AddBuff("Ice", &s.Hero());
         s.Play(0.1);
         sleeps = foe.IsDead || !foe.Available();
         if (!sleeps) s.Alone();
       }
       return percent + 1;
     }},
    {"every step hurts more", More,
     [](Stand& s) {
       EntityTargetable& foe = Under(s, "Knife");
       const int before = foe.hp;
       for (int i = 0; i < 10; i++) {
         dynamic_cast<WalkingActor&>(foe).Teleport(s.Hero().FootPos() + Vec3{0, 0, i % 2 ? 5.f : 8.f});
         s.Play(0.1);
       }
       return before - foe.hp;
     }},
};

// ---- Helpers: they answer or strengthen what other skills do

// By how many percent an attribute rises at first, and at most, while enemies catch something.
std::pair<double, double> Rises(Stand& s, AttributeType type, const char* buff) {
  const double before = s.Hero().GetAttribute(type);
  double first = 0, most = 0;
  for (int i = 0; i < 40; i++) {
    if (buff) s.SendHome(Under(s, buff), &s.Hero());
    if (!buff) s.Spar(1.5);
    const double risen = 100 * (s.Hero().GetAttribute(type) - before);
    if (first == 0) first = risen;
    most = std::max(most, risen);
  }
  return {first, most};
}
std::pair<int, int> Tips(Stand& s) {  // the smallest and the largest
  int least = 1000, most = 0;
  for (int i = 0; i < 20; i++) {
    BattleWaveStart.Send();  // only some are given in a wave
    for (int gold = s.Run().Gold, k = 0; k < 60; k++, gold = s.Run().Gold) {
      if (k % 25 == 0) s.Spar(0.5), gold = s.Run().Gold;
      s.Play(0.02);
      if (const int tip = s.Run().Gold - gold; tip > 0) least = std::min(least, tip), most = std::max(most, tip);
    }
  }
  return {least, most};
}
double Flames(Stand& s, const char* flame) {
  double most = 0;
  for (int i = 0; i < 20; i++) {
    s.SendHome(Under(s, "Fire"), &s.Hero());
    s.Play(0.04);
    most = std::max(most, static_cast<double>(std::ranges::count_if(World::FindAll<EntityLogic>(), [&](auto* thing) {
                      return thing->Visible() && thing->AssetName() == flame;
                    })));
  }
  return most;
}
// Wet enemies bring towels; then he is struck until none is left.
std::pair<double, double> Towels(Stand& s) {
  for (int i = 0; i < 30; i++) s.SendHome(Under(s, "Water"), &s.Hero());
  EntityTargetable& foe = s.Foe();
  double softened = 0, healed = 0;
  for (int i = 0; i < 10; i++) {
    s.Hero().hp = s.Sturdy / 2;
    const double loss = s.Loss(s.Hero(), &foe);
    softened += loss < 9'000;
    if (i == 0) healed = -100 * loss / s.Sturdy;
  }
  return {softened, healed};
}
const std::vector<Promise> OfHelpers{
    {"little flames, up to #", Now, [](Stand& s) { return Flames(s, "Bullet_FireSpirit"); }},
    {"they bring friends", More, [](Stand& s) { return Flames(s, "Bullet_FireSpirit_Split"); }},
    {"up to # tingles", Now,
     [](Stand& s) {
       s.Cards().AddCard(3202, CardType::Skill);  // 5% critical damage for each
       return Rises(s, critDmgRatio, "Thunder").second / 5;
     }},
    {"+#% critical damage a tingle", More, [](Stand& s) { return Rises(s, critDmgRatio, "Thunder").first; }},
    {"up to #; each softens a hit", Now, [](Stand& s) { return Towels(s).first; }},
    {"^each heals #%", More, [](Stand& s) { return Towels(s).second; }},
    {"speed up everybody near you", More, Seen("Buff_Breeze")},
    {"and heal #%", More,
     [](Stand& s) {
       double most = 0;
       for (int i = 0; i < 600; i++) {
         if (i % 25 == 0) s.Foe();
         s.Hero().hp = s.Sturdy / 2;
         s.Play(0.02);
         most = std::max(most, 100. * (s.Hero().hp - s.Sturdy / 2) / s.Sturdy);
       }
       return most;
     }},
    {"drop # to", Now, [](Stand& s) { return Tips(s).first; }},
    {"to # glints", Now, [](Stand& s) { return Tips(s).second; }},
    {"+#% blade damage a tip", More, [](Stand& s) { return Rises(s, knifeDmgRatio, nullptr).first; }},
    {"# more balls of experience a wave", More, Seen("EntityLootSecondaryExp", 60)},
    {"they come by themselves", More, Seen("EntityLootSecondaryExpNoExp", 60)},
    {"damage +#%", Greater,
     [](Stand& s) {
       for (int i = 0; i < 60; i++) {
         EntityTargetable& foe = Under(s, i % 3 == 0 ? "Fire" : i % 3 == 1 ? "Thunder" : "Water");
         s.Loss(s.Hero(), &foe);
         s.SendHome(foe, &s.Hero());
       }
       double most = 0;
       for (const char* own : {"SkillWeapon_FireSpirit", "SkillWeapon_ThunderAoe", "SkillWeapon_WaterCounterattack"}) {
         s.by = own;
         most = std::max(most, Greatest(&Stand::Blow::harm)(s));
       }
       return most;
     }},
};

// ---- Traps

double Ring(Stand& s, double (*seen)(Stand&)) {  // the alarm clock in a crowd
  auto& alarm = Alarm(s);
  s.by = "Weapon_StageTrap";
  s.Spar(alarm.RealTriggerTime() + 1);
  s.Gather(alarm.FootPos() + Vec3{2, 0, 0});
  alarm.ActiveTrap();
  s.Play(4);
  return seen(s);
}
const std::vector<Promise> OfTraps{
    {"rings # times", Now,
     [](Stand& s) { return Ring(s, [](Stand& r) { return static_cast<double>(r.sights["Bullet_Ring"].size()); }); }},
    {"everybody jumps", Now,
     [](Stand& s) { return Ring(s, [](Stand& r) { return Greatest(&Stand::Blow::impact)(r); }); }},
    {"hurts whoever walks", Now,
     [](Stand& s) {
       s.by = "Weapon_DamageTrap";
       auto& bricks = s.Build(PlaceHolderType::DamageTrap, "DamageTrap_Bricks");
       s.Foe();
       s.Gather(bricks.FootPos());
       s.Play(2);
       return Hits(s);
     }},
};

struct PromisesTest : testing::Test, RealContent {
  PromisesTest() { Localization::SetLanguage(Language::English); }
  ~PromisesTest() override { Localization::SetLanguage(Language::ChineseSimplified); }

  // `prepare` says who gets the thing, and how.
  static void Check(const std::string& name, const std::string& text, const std::function<void(Stand&)>& prepare,
                    const std::vector<Promise>& promises = Promises) {
    SCOPED_TRACE(name + ": " + text);
    const std::string sentence = WithDigits(text);
    size_t read = 0;
    for (const Promise& promise : promises) {
      std::smatch found;
      if (!std::regex_search(sentence, found, PatternOf(promise.words))) continue;
      auto measure = [&](bool isGiven) {
        Stand stand;
        prepare(stand);
        if (isGiven) stand.give();
        stand.Play(1);
        const double value = promise.value(stand);
        EXPECT_EQ(stand.errors, "");
        return value;
      };
      const double with = measure(true), without = promise.how == Now ? 0 : measure(false);
      const double seen = promise.how == Greater ? 100 * (with / without - 1)
                          : promise.how == Less  ? 100 * (1 - with / without)
                          : promise.how == Times ? with / without
                                                 : with - without;
      const auto number = std::find_if(found.begin() + 1, found.end(), [](const auto& group) { return group.matched; });
      if (number == found.end()) {
        EXPECT_GT(seen, 0.001) << promise.words;
      } else {
        const double promised = std::stod(*number);
        EXPECT_NEAR(seen, promised, std::max(0.06 * promised, 0.06)) << promise.words;
      }
      read += 1;
    }
    const auto numbers = std::distance(std::sregex_iterator(sentence.begin(), sentence.end(), Number), {});
    EXPECT_GE(read, std::max<size_t>(static_cast<size_t>(numbers), 1)) << "some of these words are not known";
  }
  static inline const std::regex Number{"[0-9]+(\\.[0-9]+)?"};
  // "Every third attack throws two" is "every 3 attack throws 2".
  static std::string WithDigits(std::string text) {
    static const std::pair<const char*, const char*> spoken[]{
        {"<[^>]*>| (?=%)", ""}, {"one(?= )", "1"},     {"(two|twice|double)", "2"}, {"(three|third)", "3"},
        {"(four|fourth)", "4"}, {"(five|fifth)", "5"}, {"(six|sixth)", "6"},        {"(eight|eighth)", "8"}};
    for (const auto& [word, digit] : spoken)
      text = std::regex_replace(
          text, std::regex(*word == '<' ? word : "\\b" + std::string(word) + "\\b", std::regex::icase), digit);
    return text;
  }
  static std::regex PatternOf(std::string words) {
    for (const auto& [sign, pattern] : {std::pair{"\\+", "\\+"}, {"#", "([0-9.]+)"}})
      words = std::regex_replace(words, std::regex(sign), pattern);
    return std::regex(words, std::regex::icase);
  }

  // As equipment, talents and floors give it, with numbers rolled for it.
  static void CheckAffix(const std::string& name, AffixFrom from) {
    const std::vector<float> values = AffixUtil::CreateAffixValues(name, 1, Tire::Common);
    Check(name, AffixUtil::GetAffixDescWithName(name, values, false), [&](Stand& stand) {
      stand.give = [&] { stand.Hero().stateInfo->AddAffix(AddAffixInfo::Create(name, from, "test", values)); };
    });
  }
  // Each level of a card that is taken more than once.
  static void CheckCards(CardType type) {
    for (const Config::CardDataBase& card : Tables::TbCardDataBase.DataList()) {
      if (!card.IsEnable || card.CardType != type) continue;
      const auto* skill = Tables::TbCardDataDetailSkill.GetOrDefault(card.Id);
      const bool isHelper = skill && skill->SkillName && skill->SkillName->starts_with("Enhance");
      const Config::AffixBaseInfo& affix = AffixOf(card);
      const size_t levels = affix.AffixData.front().ShowInDesc ? affix.AffixData.size() : 1;
      for (size_t level = 1; level <= levels; level++) {
        const Config::AffixBean& bean = affix.AffixData[level - 1];
        const std::vector<FormatArgument> numbers(bean.DescValue.begin(), bean.DescValue.end());
        const std::string text = Localization::GetString(bean.ShowInDesc ? bean.DescKey : card.CardDesc);
        Check(
            std::to_string(card.Id) + " level " + std::to_string(level), FormatTextWith(text, numbers),
            [&](Stand& stand) {
              auto take = [&stand](int id) {
                stand.who->stateInfo->holderInfo->AddCard(id, Tables::TbCardDataBase.Get(id).CardType);
              };
              if (type == CardType::BuildingProperty) stand.who = &stand.Tower();
              if (type == CardType::Skill) stand.Strengthen(stand.Hero(), critRate, 1);
              if (isHelper) take(CompanionOf(card.Id));
              for (const auto& condition : card.PreCondition)
                if (condition.PreConditionType == CardPreCondition::All) std::ranges::for_each(condition.Cards, take);
              stand.give = [=, &card] {
                for (size_t i = 0; i < level; i++) take(card.Id);
              };
            },
            isHelper                  ? OfHelpers
            : type == CardType::Skill ? OfSkills
                                      : Promises);
      }
    }
  }
  // A skill of the element that the helper answers.
  static int CompanionOf(int helper) {
    constexpr int Companions[] = {3050, 3030, 3100, 3110, 3140, 3010};
    return Companions[(helper - 3190) / 10];
  }
  static const Config::AffixBaseInfo& AffixOf(const Config::CardDataBase& card) {
    if (const auto* relic = Tables::TbCardDataDetailRelic.GetOrDefault(card.Id)) return *relic->AffixResName_Ref;
    const auto* tower = Tables::TbCardDataDetailBuildingProperty.GetOrDefault(card.Id);
    return Tables::TbAffixBaseInfo.Get(tower ? tower->FixedAffix.front()
                                             : Tables::TbCardDataDetailSkill.Get(card.Id).RelateEffect);
  }
};
}  // namespace

TEST_F(PromisesTest, CardsOfTowers) { CheckCards(CardType::BuildingProperty); }
TEST_F(PromisesTest, CardsForAllTowers) { CheckCards(CardType::GlobalSkill); }
TEST_F(PromisesTest, Relics) { CheckCards(CardType::Relic); }
TEST_F(PromisesTest, Skills) { CheckCards(CardType::Skill); }
TEST_F(PromisesTest, AffixesOfEquipmentAndPets) {
  std::set<std::string> names;
  for (const auto& pool : Tables::TbEquipAffixPool.DataList())
    for (const auto& affix : pool.AffixWeightList) names.insert(affix.AffixName);
  for (const std::string& name : names) CheckAffix(name, AffixFrom::Weapon);
}
TEST_F(PromisesTest, Suits) {
  for (const auto& suit : Tables::TbSuitBaseInfo.DataList())
    for (const auto& part : suit.SuitData) CheckAffix(part.AffixName, AffixFrom::Global);
}
TEST_F(PromisesTest, Talents) {
  std::set<std::string> names;
  for (const auto& talent : Tables::TbTalentBaseInfo.DataList()) names.insert(talent.AffixResName.value_or(""));
  names.erase("");
  for (const std::string& name : names) CheckAffix(name, AffixFrom::Talent);
}
TEST_F(PromisesTest, FloorsOfSleepwalk) {
  std::set<std::string> names;
  for (const auto& floor : Tables::TbEndlessStageInfo.DataList())
    names.insert(floor.StageAffixs.begin(), floor.StageAffixs.end());
  names.erase("");
  for (const std::string& name : names) CheckAffix(name, AffixFrom::Global);
}
TEST_F(PromisesTest, SpecialMoves) {
  for (const auto& card : Tables::TbCardDataDetailWeaponAction.DataList()) {
    const auto& weapons = Tables::TbWeaponBaseInfo.DataList();
    const auto weapon = std::ranges::find(weapons, card.WeaponSubType, &Config::WeaponBaseInfo::WeaponSubType);
    const std::string text = Localization::GetString(Tables::TbCardDataBase.Get(card.Id).CardDesc);
    Check(
        std::to_string(card.Id), text,
        [&](Stand& stand) {
          dynamic_cast<TestPlayer&>(stand.Hero()).RemoveWeapon();
          BattleEntityWeaponBase::CreateWeapon(weapon->WeaponName, stand.Hero());
          stand.by = weapon->WeaponName;
          stand.Play(0.5);
          stand.give = [&] { stand.Cards().AddCard(card.Id, CardType::WeaponAction); };
        },
        OfMoves);
  }
}
TEST_F(PromisesTest, Contracts) {
  for (const auto& contract : Tables::TbCardDataDetailContract.DataList()) {
    const Config::CardDataBase& card = Tables::TbCardDataBase.Get(contract.Id);
    Check(
        std::to_string(card.Id), Localization::GetString(card.CardDesc),
        [&](Stand& stand) {
          for (const auto& condition : card.PreCondition)
            std::ranges::for_each(condition.Cards, [&](int id) { stand.Sign(id); });
          stand.give = [&] { stand.Sign(card.Id); };
        },
        OfContracts);
  }
}
TEST_F(PromisesTest, Traps) {
  for (const char* text : {"Building:StageTrapDesc", "Building:DamageTrapDesc"})
    Check(text, Localization::GetString(text), [](Stand& stand) { stand.give = [] {}; }, OfTraps);
}
