// Cards, relics, affixes, talents and floors do what their words say.
#include "game/console/TowersAgainst.h"
#include "game/screens/battle/CardParts.h"
#include "tests/game/battle/Promises.h"

using namespace InWords;

namespace {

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
double Gold(Stand& s) {
  s.Alone();
  s.Play(3);
  return s.Run().Gold;
}
double Income(Stand& s) {  // at the end of a wave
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
// How often steady blows are blocked.
Rhythm Blocks(Stand& s, EntityTargetable& victim) {
  std::vector<Moment> blocked;
  s.Play(2);
  for (int i = 0; i < 900; i++, s.Play(0.05)) {
    s.Alone();
    if (s.Loss(victim, nullptr) == 0) blocked.push_back({Time.game});
  }
  return Rhythm(blocked);
}
// For how many building steps `holds` stays true in a window, which checks it again when the coins change.
double Choices(Stand& s, const std::function<bool()>& holds) {
  bool isShown = holds();
  auto listening = CoinChangeEvent.Add([&] { isShown = holds(); });
  int choices = 0;
  for (; isShown && choices < 20; choices++) {
    OnBuildingCardChoose.Send(s.Run().IsFreeUpgradeBuilding);
    s.Play(1.2);
  }
  return choices;
}
// By how many percent towers near the hero are faster.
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
// How an attribute grows when something happens, in percent: the first time, the next time after that has ended, at
// most, and for how many seconds.
enum Growth { First, Next, Most, Seconds };
Value Grows(AttributeType type, void (*happens)(Stand&), Growth growth) {
  return [=](Stand& s) {
    if (growth == Next) dynamic_cast<TestPlayer&>(s.Hero()).RemoveWeapon();  // nothing more happens by itself
    s.Foe();
    const double before = s.Hero().GetAttribute(type);
    auto more = [&] { return 100 * std::abs(s.Hero().GetAttribute(type) / before - 1); };
    for (int i = 0; i < (growth == Most ? 20 : 1); i++) happens(s);
    if (growth == First || growth == Most) return more();
    const double last = Time.game;
    for (; more() > 0.01 && Time.game < last + 30; s.Alone()) s.Play(0.02);
    if (growth == Seconds) return Time.game - last;
    happens(s);
    return more();
  };
}
void Sleeper(Stand& s) { s.SendHome(s.Foe(), &s.Hero()); }
void Hit(Stand& s) { s.Loss(s.Foe(), &s.Hero(), {DamageTag::Action}); }

// ---- Elements: how their effects end or hurt, while nothing else does

EntityTargetable& OnlyUnder(Stand& s, const char* buff) {
  dynamic_cast<TestPlayer&>(s.Hero()).RemoveWeapon();
  if (s.tower) GameEntities().HideEntity(s.tower.Get());
  EntityTargetable& foe = s.Foe();
  foe.BuffLogic->RemoveAllBuff();
  foe.BuffLogic->AddBuff(buff, &s.Hero());
  return foe;
}
Value Lasts(const char* buff) {
  return [=](Stand& s) {
    EntityTargetable& foe = OnlyUnder(s, buff);
    const double began = Time.game;
    for (s.Play(0.1); foe.BuffLogic->HaveBuff(buff);) s.Play(0.02);
    return Time.game - began;
  };
}
double Burns(Stand& s) {  // in percent of the attack, each second
  EntityTargetable& foe = OnlyUnder(s, "Fire");
  const int before = foe.hp;
  s.Play(4);
  return 100. * (before - foe.hp) / 3 / s.Hero().GetAttribute(atk);
}
double Slows(Stand& s) {
  EntityTargetable& foe = OnlyUnder(s, "Water");
  s.Play(0.1);
  const double slow = foe.GetAttribute(moveSpeed);
  foe.BuffLogic->RemoveAllBuff();
  s.Play(0.1);
  return 100 * (1 - slow / foe.GetAttribute(moveSpeed));
}
std::pair<int, double> Stuns(Stand& s) {  // how many, and the seconds of each
  EntityTargetable& foe = OnlyUnder(s, "Thunder");
  int stuns = 0;
  double held = 0;
  s.Play(0.02);
  for (bool was = false; foe.BuffLogic->HaveBuff("Thunder"); s.Play(0.02)) {
    const bool is = foe.stateInfo->CurrentControlType == ControlType::Electrify;
    stuns += is && !std::exchange(was, is);
    was = is;
    held += is ? 0.02 : 0;
  }
  return {stuns, held / stuns};
}
double CostOfAStep(Stand& s) {  // in percent of the health
  constexpr int Steps = 3;
  EntityTargetable& foe = OnlyUnder(s, "Knife");
  foe.maxHp = foe.hp = 100'000;  // a giant's steps cost no more than one and a half blows
  s.Play(0.1);
  const int before = foe.hp;
  for (int i = 0; i < Steps; i++) {
    dynamic_cast<WalkingActor&>(foe).Teleport(foe.FootPos() + Vec3{0, 0, i % 2 ? -1.f : 1.f});
    s.Play(0.02);
  }
  return (before - foe.hp) / 1000. / Steps;
}

double ReachOfNeighbours(Stand& s) {  // in metres
  EntityTargetable& tower = s.Tower();
  s.Play(1);
  const auto walk = [&](float away) {
    s.Hero().GetNode().Get<CharacterControllerMovement>()->SetPosition(tower.FootPos() + Vec3{away, 0, 0});
    s.Play(0.5);
    return tower.GetAttribute(coolDown);
  };
  const float usual = walk(50);
  float reach = 0;
  while (walk(reach + 0.25f) < usual) reach += 0.25f;
  return reach - tower.ActorRadius;
}
// The fewest and the most glints at the start of a battle.
std::pair<int, int> PocketMoney(Stand& s) {
  int least = 1000, most = 0;
  Gold(s);  // what has been paid already arrives
  for (int i = 0; i < 60; i++) {
    s.Run().AffixEffectData.clear();  // as in a new battle
    s.Hero().stateInfo->RemoveAffix(AddAffixInfo::Create("Wonder_PocketMoney", AffixFrom::Weapon, "test"));
    const int before = s.Run().Gold;
    s.Hero().stateInfo->AddAffix(AddAffixInfo::Create("Wonder_PocketMoney", AffixFrom::Weapon, "test"));
    Gold(s);
    least = std::min(least, s.Run().Gold - before), most = std::max(most, s.Run().Gold - before);
  }
  return {least, most};
}

const std::vector<Promise> Promises{
    // Elements
    {"burn: #% damage a second", Now, Burns},
    {"burn: .* for # s", Now, Lasts("Fire")},
    {"slow enemies by #%", Now, Slows},
    {"slow enemies by .* for # s", Now, Lasts("Water")},
    {"stun enemies # times", Now, [](Stand& s) { return Stuns(s).first; }},
    {"stun enemies .* times, # s each", Now, [](Stand& s) { return Stuns(s).second; }},
    {"wobble for # s", Now, Lasts("Wind")},
    {"steps painful for # s", Now, Lasts("Knife")},
    {"each costs #% health", Now, CostOfAStep},

    // Numbers, of the hero or of the tower that learns it
    {"^attack +#%$", Greater, Of(atk)},
    {"^health +#%", Greater, Of(hp)},
    {"^speed +#%", Greater, Of(moveSpeed)},
    {"^cooldown -#%|^speed .*, cooldown -#%", Less, OfWeapon(&BattleEntityWeaponBase::finalCoolDown)},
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
    {"damage .*, chance +#%", More, Sticks},
    {"#% of hits burn", More, PercentOf(fireRate)},
    {"#% of hits slow", More, PercentOf(waterRate)},
    {"#% of hits stun", More, PercentOf(thunderRate)},
    {"#% of hits make enemies wobble", More, PercentOf(windRate)},
    {"#% of hits make steps painful", More, PercentOf(knifeRate)},
    {"counts towards contracts", More, ElementsHeld},
    {"chance of any element +#%", More, [](Stand& s) { return Sticks(s) / 5; }},
    {"back on your feet #% sooner", Less, SecondsOfAbsence},
    {"glints a wave +#", More, Income},
    {"start with a bigger spoon", Greater, Of(atk)},
    {"shots in each attack +#", More,
     InBattle(12, [](Stand& s) { return Rhythm(s.sights["Bullet_Arrow"], 0.35).each; })},
    {"your attack +#% while you are in its reach", Greater,
     [](Stand& s) {
       s.Hero().GetNode().Get<CharacterControllerMovement>()->SetPosition(s.Tower().FootPos() + Vec3{2, 0, 0});
       s.Play(1);
       return s.Hero().GetAttribute(atk);
     }},

    // All towers
    {"all towers: attack +#%", Greater, OfTowers(atk)},
    {"all towers: health +#%", Greater, OfTowers(hp)},
    {"all towers: critical rate +#%", More, [](Stand& s) { return 100. * s.Tower().GetAttribute(critRate); }},
    {"while you are down: attack of all towers +#%", Greater, AttackOfTowersWithoutHim},
    {"the # towers nearest to you", Now, [](Stand& s) { return FasterTowers(s).size(); }},
    {"nearest to you, up to # m away", Now, ReachOfNeighbours},
    {"nearest to you, .* cooldown -#%", Now, [](Stand& s) { return FasterTowers(s).at(0); }},
    {"tower blocks # hit", Now, [](Stand& s) { return Blocks(s, s.Tower()).each; }},
    {"tower blocks .* # s", Now, [](Stand& s) { return Blocks(s, s.Tower()).seconds; }},
    {"next # builds or upgrades are free", Now,
     [](Stand& s) { return Choices(s, [&] { return s.Run().IsFreeUpgradeBuilding; }); }},
    {"# builds or upgrades cost", Now,
     [](Stand& s) { return Choices(s, [&] { return s.Run().BuildingUpgradeCostDiscount < 1; }); }},
    {"upgrades cost #% less", Less, [](Stand& s) { return s.Run().BuildingUpgradeCostDiscount; }},
    {"neighbours card: reach +#%", More, [](Stand& s) { return 100 * s.Run().CommandData.radiusRatio; }},
    {"# more tower", More, [](Stand& s) { return s.Run().CommandData.targetCount; }},

    // Relics, talents, rare affixes and suits
    {"heal #% health for each enemy you", More, HealedByASleeper(true)},
    {"heal #% health for each enemy that falls asleep", More, HealedByASleeper(false)},
    {"^blocks # hit", Now, [](Stand& s) { return Blocks(s, s.Hero()).each; }},
    {"^blocks .* # s", Now, [](Stand& s) { return Blocks(s, s.Hero()).seconds; }},
    {"^# glints, right now|^start with # more glints", More, Gold},
    {"#% of enemies drop a glint", Now,
     [](Stand& s) {
       for (int i = 0; i < 4000; i++) OnEnemyDeadEvent.Send(Vec3{});
       s.Play(0.1);
       return static_cast<double>(s.sights["Loot_coin"].size()) / 40;
     }},
    {"start with # to", Now, [](Stand& s) { return PocketMoney(s).first; }},
    {"to # more glints", Now, [](Stand& s) { return PocketMoney(s).second; }},
    {"and # for towers", More, [](Stand& s) { return s.Run().hands.TotalBuildingFreeRefreshCount; }},
    {"# free refreshes for level-ups|# more free refresh for level-ups", More,
     [](Stand& s) { return s.Run().hands.TotalSkillFreeRefreshCount; }},
    {"# free refresh for every hand", More, [](Stand& s) { return s.Run().hands.OnceFreeRefreshCount; }},
    {"refreshing costs #% less", Less, [](Stand& s) { return s.Run().hands.RealRefreshPrice(); }},
    {"each enemy you put to sleep: .* for # s", Now, Grows(atk, Sleeper, Seconds)},
    {"each enemy you put to sleep: attack +#%", Now, Grows(atk, Sleeper, First)},
    {"each enemy you put to sleep.* makes it +#%", Now, Grows(atk, Sleeper, Next)},
    {"each enemy you put to sleep.* up to +#%", Now, Grows(atk, Sleeper, Most)},
    {"each hit: cooldown -#%", Now, Grows(coolDown, Hit, First)},
    {"each hit.* up to -#%", Now, Grows(coolDown, Hit, Most)},
    {"each hit.* for # s", Now, Grows(coolDown, Hit, Seconds)},
    {"attack +#% for each glint you hold", Greater,
     [](Stand& s) {
       s.Run().UseGold(s.Run().Gold - 1);
       return s.Hero().GetAttribute(atk);
     }},
    {"# glints for each contract that begins", More, [](Stand& s) { return s.Sign(7003), Gold(s); }},
    {"attack +#% for each active contract", Greater, [](Stand& s) { return s.Sign(7003), s.Hero().GetAttribute(atk); }},
    {"fights beside you, #%", Now,
     [](Stand& s) {
       s.by = "Weapon_Droplet";
       s.Spar(10);
       return Share(s);
     }},
    {"buildings that fall explode: #% of the lamp's attack", Now,
     [](Stand& s) {
       EntityTargetable& lamp = s.Build(PlaceHolderType::BaseCamp, "BaseCamp_1");
       EntityTargetable& tower = s.Tower();
       s.Spar(1);
       s.Gather(tower.FootPos());
       tower.DirectDead();
       s.Play(0.5);
       return 100 * Greatest(&Stand::Blow::harm)(s) / lamp.GetAttribute(atk);
     }},
    {"alarm clocks are ready #% sooner", Less, [](Stand& s) { return Alarm(s).RealTriggerTime(); }},
    {"alarm clocks: damage +#%", More, [](Stand& s) { return 100 * s.Run().StageTrapAtkTimes; }},
    {"alarm clocks hit # times as hard", Now, [](Stand& s) { return 1 + s.Run().StageTrapAtkTimes; }},
    {"a critical hit sets off all timed skills, once every # s", Now,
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
       for (; s.Run().hands.LevelUpOnceChooseCount > 1 && levels < 20; levels++) OnLevelUpChooseFinish.Send();
       return levels;
     }},
    {"level-ups bring # cards", Now, [](Stand& s) { return s.Run().hands.LevelUpOnceChooseCount; }},
    {"# more balls? of experience a wave", More,
     [](Stand& s) {
       BattleWaveStart.Send();
       s.Spar(60);
       return s.sights["EntityLootSecondaryExp"].size();
     }},
    {"(?:hot tea|thunderbolt), #% damage", Now, InBattle(30, Share)},
    {"every # attacks: hot tea", Now, InBattle(30, [](Stand& s) { return Rhythm(Bullets(s)).attacks; })},
    {"every # s: a thunderbolt", Now, InBattle(60, [](Stand& s) { return Rhythm(Bullets(s)).seconds; })},
    {"a special move sets off all timed skills", Now,
     [](Stand& s) {
       s.Cards().AddCard(3140, CardType::Skill);  // knives by themselves, every 3 s
       s.Spar(4);
       s.sights.clear();
       OnSpecialActionEvent.Send();
       s.Play(0.4);
       return s.sights["Bullet_FlyingSword"].size();
     }},

    // Floors of Sleepwalk
    {"everybody: cooldown -#%", Less, Of(coolDown)},
    {"everybody: cooldown", Less, [](Stand& s) { return s.Foe().GetAttribute(coolDown); }},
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

// Gives the affix as equipment, talents and floors do, with values rolled for an Uncommon item: they are never whole.
void CheckAffix(const std::string& name, AffixFrom from) {
  const std::vector<float> values = AffixUtil::CreateAffixValues(name, 1, Tire::Uncommon);
  PromisesTest::Check(
      name, AffixUtil::GetAffixDescWithName(name, values, false),
      [&](Stand& stand) {
        stand.give = [&] { stand.Hero().stateInfo->AddAffix(AddAffixInfo::Create(name, from, "test", values)); };
      },
      Promises);
}
std::vector<std::string> TowerKinds() {  // "Bow": of the cards for an empty place
  constexpr std::string_view Prefix = "Building:Tower_";
  std::vector<std::string> kinds;
  for (const Config::CardDataBase& card : Tables::TbCardDataBase.DataList())
    if (card.IsEnable && card.CardType == CardType::Building && card.PreCondition.empty())
      kinds.push_back(card.CardName.substr(Prefix.size()));
  return kinds;
}
}  // namespace

TEST_F(PromisesTest, CardsOfTowers) { CheckCards(CardType::BuildingProperty, Promises); }
TEST_F(PromisesTest, Towers) {
  auto near = [](const Value& seen) {
    return [=](Stand& s) {
      s.Spar(1);
      s.sights.clear(), s.blows.clear();
      for (int i = 0; i < 30; i++, s.Fight(0.5)) {
        s.Alone("Enemy_Pillowfoot");  // no tower is better against them
        s.Gather(s.who->FootPos() + Vec3{0, 0, 3});
      }
      return seen(s);
    };
  };
  const std::vector<Promise> ofTowers{
      {"every # s", Now, near([](Stand& s) { return Rhythm(Bullets(s), 0.3).seconds; })},
      {"every .* s: #", Now, near([](Stand& s) { return Rhythm(Bullets(s), 0.3).each; })},
      {"# damage", Now, near(Greatest(&Stand::Blow::harm))},
      {"through # enemies", Now, near([](Stand& s) { return HitsOfEach(s) - 1; })},
      {"knocks back", Now, near(Greatest(&Stand::Blow::impact))},
  };
  for (const std::string& kind : TowerKinds())
    Check(
        kind, Localization::GetString(FormatText("Card:Tower_{0}", kind)),
        [=](Stand& stand) {
          stand.who = &stand.MakeSturdy(stand.Build(PlaceHolderType::Tower, FormatText("Tower_{0}_1", kind)));
          stand.by = "Weapon_Tower";
          stand.give = [] {};
        },
        ofTowers);
}
namespace {
bool Fears(const char* enemy, const std::string& kind) {  // as simulated players see it
  return std::ranges::any_of(TowersAgainst(enemy), [&](const Config::CardDataBase* card) {
    return card->CardName == FormatText("Building:Tower_{0}", kind);
  });
}
}  // namespace
TEST_F(PromisesTest, WhomATowerIsGoodAgainst) {
  const std::map<std::string, std::vector<const char*>> victimsOf{
      {"whatever flies", {"Enemy_Lampmoth", "Enemy_Snoregull", "Boss_Laundry"}},
      {"big ones",
       {"Enemy_Bedpost", "Enemy_CushionBrute", "Enemy_HotBottle", "Enemy_Hamperlump", "Boss_Bolster", "Boss_Night"}},
      {"musicians", {"Enemy_Yawnpipe", "Enemy_Lullabell", "Enemy_TickTock", "Enemy_Shiverglobe"}},
      {"quick ones", {"Enemy_Slipperdash", "Enemy_Undertuck", "Enemy_BootExpress"}}};
  std::set<std::string> told;
  for (const std::string& kind : TowerKinds()) {
    const std::string text = Localization::GetString(FormatText("Card:Tower_{0}", kind));
    std::smatch promise;
    if (!std::regex_search(text, promise, std::regex("Sevenfold damage to (.*)"))) continue;
    const std::string words = *told.insert(promise[1]).first;
    ASSERT_TRUE(victimsOf.contains(words)) << text;
    auto harm = [&](const char* enemy) {
      Stand stand;
      stand.by = "Weapon_Tower";
      EntityTargetable& tower = stand.MakeSturdy(stand.Build(PlaceHolderType::Tower, FormatText("Tower_{0}_2", kind)));
      BattleWaveStart.Send();
      stand.Alone();
      stand.control->SpawnEnemy(enemy, tower.FootPos() + Vec3{0, 0, 3});
      stand.Play(0.5);
      stand.MakeSturdy(stand.Foe());
      stand.Play(3);
      return Greatest(&Stand::Blow::harm)(stand);
    };
    const double usual = harm("Enemy_Pillowfoot");
    for (const char* enemy : victimsOf.at(words)) {
      const double times = harm(enemy) / usual;  // small numbers gain a little: each of its steps is rounded up
      EXPECT_TRUE(times >= 7 && times < 8.2) << kind << " against " << enemy << ": " << times;
      EXPECT_TRUE(Fears(enemy, kind)) << kind << " against " << enemy;
    }
    EXPECT_FALSE(Fears("Enemy_Pillowfoot", kind));
  }
  EXPECT_EQ(told.size(), victimsOf.size());
  EXPECT_TRUE(Fears("Enemy_Pillowfoot", "Cannon"));
}
TEST_F(PromisesTest, TheNextLevelOfATower) {
  std::smatch promise;
  const std::string text = Localization::GetString("Building:PromotedDesc");
  ASSERT_TRUE(std::regex_match(text, promise, std::regex("Attack, health \\+(\\d+)%"))) << text;
  const float times = 1 + std::stof(promise[1]) / 100;
  for (const std::string& kind : TowerKinds())
    for (int level : {1, 2}) {
      auto name = [&](int of) { return FormatText("Tower_{0}_{1}", kind, of); };
      auto attack = [&](int of) { return static_cast<float>(Tables::TbWeaponBaseInfo.Get("Weapon_" + name(of)).Atk); };
      auto health = [&](int of) { return static_cast<float>(Tables::TbActorBaseInfo.Get(name(of)).Hp); };
      EXPECT_NEAR(attack(level + 1), times * attack(level), 1) << name(level);
      EXPECT_NEAR(health(level + 1), times * health(level), 2) << name(level);
    }
}
TEST_F(PromisesTest, ACriticalHitOfATowerIsHarder) {
  auto hardest = [](float rate) {
    Stand stand;
    stand.by = "Weapon_Tower";
    Stand::Strengthen(stand.Tower(), critRate, rate);
    stand.Spar(1);
    stand.Gather(stand.Tower().FootPos());
    stand.Play(3);
    return Greatest(&Stand::Blow::harm)(stand);
  };
  EXPECT_GT(hardest(1), 1.4 * hardest(0));
}
TEST_F(PromisesTest, CardsForAllTowers) { CheckCards(CardType::GlobalSkill, Promises); }
TEST_F(PromisesTest, Relics) { CheckCards(CardType::Relic, Promises); }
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

TEST_F(PromisesTest, TwoPlatesIsBannedFromTheEndlessModes) {
  Stand stand;
  EntityActorStateInfo& hero = *stand.Hero().stateInfo;
  auto isClosed = [&] { return hero.holderInfo->skillController->HasBannedAffix(); };
  auto plates = [](const char* piece) { return AddAffixInfo::Create("Wonder_TwoPlates", AffixFrom::Weapon, piece); };
  hero.AddAffix(AddAffixInfo::Create("Wonder_LoudAlarm", AffixFrom::Weapon, "ring"));
  EXPECT_FALSE(isClosed());
  for (const char* piece : {"ring", "sword"}) hero.AddAffix(plates(piece));
  EXPECT_TRUE(isClosed());
  hero.RemoveAffix(plates("ring"));
  EXPECT_TRUE(isClosed());
  hero.RemoveAffix(plates("sword"));
  EXPECT_FALSE(isClosed());
}

TEST_F(PromisesTest, DiscountsOfATalentAndACardAreCountedApart) {
  Stand stand;
  stand.Hero().stateInfo->AddAffix(AddAffixInfo::Create("Talent_Wonder_5", AffixFrom::Talent, "test"));
  stand.Play(0.5);
  auto isCheaper = [&] { return stand.Run().BuildingUpgradeCostDiscount < 1; };
  EXPECT_EQ(Choices(stand, isCheaper), 3);
  stand.Cards().AddCard(4007, CardType::GlobalSkill);
  stand.Play(0.5);
  EXPECT_EQ(Choices(stand, isCheaper), 6);
}

TEST_F(PromisesTest, AnHeirloomEndsWithTheItemThatGaveIt) {
  Stand stand;
  auto heirloom = [] { return AddAffixInfo::Create("Wonder_Heirloom", AffixFrom::Weapon, "test"); };
  auto attack = [&] { return stand.Hero().stateInfo->AttributeHolder->GetAttValueF(AttributeType::atk); };
  const float bare = attack();
  stand.Hero().stateInfo->AddAffix(heirloom());
  stand.Fight(0.1);
  EXPECT_GT(attack(), bare);
  stand.Hero().stateInfo->RemoveAffix(heirloom());
  stand.Fight(0.1);
  EXPECT_EQ(attack(), bare);
}

TEST_F(PromisesTest, HitsOnABouncyNightGiveEnemiesTheWindBuff) {
  Stand stand;
  stand.Again([] {}, {1, 1, StageType::Activity_JumpJoy});
  stand.Spar(10);
  EXPECT_FALSE(stand.sights["Buff_Wind"].empty());
}
