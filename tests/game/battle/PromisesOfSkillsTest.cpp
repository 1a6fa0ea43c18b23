// Skills, the helpers that react to them, and the special moves of weapons do what their words say.
#include "game/battle/actors/TestPlayer.h"
#include "game/battle/skills/EnhanceSkillThunder.h"
#include "game/battle/skills/EnhanceSkillWater.h"
#include "game/battle/skills/EnhanceSkillWind.h"
#include "tests/game/battle/Promises.h"

using namespace InWords;

namespace {
// ---- Skills: the hero has no other one

double Each(Stand& s) { return Rhythm(Bullets(s)).each; }
double OtherHits(Stand& s) {  // by what the skill's own weapon leaves behind
  return static_cast<double>(std::ranges::count_if(SkillBlows(s), IsAdded));
}
double AtATime(Stand& s) { return Here(Bullet(s)); }
double MostAtATime(Stand& s) {
  s.Spar(5);
  double most = 0;
  for (int i = 0; i < 200; i++, s.Fight(0.1)) most = std::max(most, AtATime(s));  // some burst at once
  return most;
}
bool HasBirds() {
  return std::ranges::any_of(World::FindAll<BattleEntitySkillWeapon>(),
                             [](auto* weapon) { return weapon->AssetName() == "SkillWeapon_Phoenix"; });
}
// Birds or bulbs that come and go: when they come, and how long they stay.
std::pair<Rhythm, double> Visits(Stand& s) {
  std::vector<Moment> came;
  double stayed = 0;
  s.Spar(2);
  for (bool was = true; came.size() < 4 && Time.game < 300; s.Play(0.02)) {
    const bool is = HasBirds() ? std::ranges::any_of(World::FindAll<BattleEntitySkillWeapon>(),
                                                     [](auto* weapon) { return weapon->Visible(); })
                               : Here("Bullet_ThunderBall") > 0;
    if (is && !was) came.push_back({Time.game});
    if (is && !came.empty() && came.size() < 4) stayed += 0.02;
    was = is;
  }
  return {Rhythm(came), stayed / 3};
}
double ASecond(Stand& s) {  // what an enemy loses that stays within reach
  std::map<int, double> last;
  std::vector<double> gaps;
  for (const auto& blow : SkillBlows(s))
    if (auto [before, isFirst] = last.try_emplace(blow.victim, blow.moment.time); !isFirst)
      gaps.push_back(blow.moment.time - std::exchange(before->second, blow.moment.time));
  std::ranges::sort(gaps);
  return gaps.empty() ? 0 : Share(s) / gaps[gaps.size() / 2];
}
double Chance(Stand& s) {  // in percent, as soon as it may come again
  constexpr int Tries = 20'000;
  s.Foe();
  int comes = 0;
  for (auto* skill : World::FindAll<SkillBase>())
    for (int i = 0; i < Tries && dynamic_cast<IPassiveSkill*>(skill); i++) {
      skill->leftTriggerInterval = 0;
      comes += skill->CanUseSkill();
    }
  return 100. * comes / Tries;
}
double Louder(Stand& s) {  // from one target to the next
  std::set<double> harms;
  for (const auto& blow : SkillBlows(s)) harms.insert(blow.harm);
  return harms.size() < 2 ? 0 : 100 * (*std::next(harms.begin()) / *harms.begin() - 1);
}
double LifeOf(Stand& s, const std::string& thing) {
  s.sights.clear();
  double there = 0;
  for (int i = 0; i < 120; i++, s.Fight(0.5)) there += Here(thing) / 2;
  return there / static_cast<double>(s.sights[thing].size());
}
double Life(Stand& s) {
  s.Spar(10);
  return LifeOf(s, Bullet(s));
}
double LifeOfFire(Stand& s) {
  s.Spar(10);
  double longest = 0;
  for (const auto& [thing, seen] : std::map(s.sights))
    if (thing.find("_Flame") != std::string::npos) longest = std::max(longest, LifeOf(s, thing));
  return longest;
}
constexpr const char* Bird = "SkillWeapon_Phoenix";
double Birds(Stand& s) {
  double most = 0;
  for (int i = 0; i < 60; i++, s.Fight(0.5)) most = std::max(most, Here(Bird));
  return most;
}
Value StayOfBirds(int sleepers) {  // who fall asleep meanwhile
  return [=](Stand& s) {
    const auto are = [] { return Here(Bird) > 0; };
    s.Spar(2);
    Await(s, std::not_fn(are));
    Await(s, are);
    const double came = Time.game;
    for (int i = 0; i < sleepers; i++) s.SendHome(s.Foe(), &s.Hero());
    Await(s, [&] { return s.Alone(), !are(); });
    return Time.game - came;
  };
}
double WithoutBubbles(Stand& s) {  // in seconds, after the last one has burst
  const auto are = [] { return Here("Bullet_Bubble") > 0; };
  s.Spar(2);
  Await(s, are);
  Await(s, [&] { return s.Loss(s.Hero(), &s.Foe()), !are(); });
  const double burst = Time.game;
  Await(s, are);
  return Time.game - burst;
}
double Return(Stand& s) {  // from one ring of balls, or visit of birds, to the next
  if (HasBirds()) return Visits(s).first.seconds;
  s.Spar(60);
  return Rhythm(Bullets(s)).seconds;
}
double Greatest(AttributeType type) {  // of the weapons of skills
  double most = 0;
  for (auto* weapon : World::FindAll<BattleEntitySkillWeapon>())
    most = std::max<double>(most, weapon->attributeHolders.Get(type));
  return most;
}
Value Custom(const char* number) {  // the greatest of the weapons of skills
  return [=](Stand&) {
    double most = 0;
    for (auto* weapon : World::FindAll<BattleEntitySkillWeapon>())
      most = std::max<double>(most, weapon->customAttributeDict.Get(number));
    return most;
  };
}
double Passes(Stand&) { return Greatest(pierceNumber); }  // how many more targets it pierces
double Reach(Stand&) { return Greatest(bulletRadius); }   // in metres
double Width(Stand& s) { return Greatest(explosionRadius) > 0 ? Greatest(explosionRadius) : Reach(s); }
double Stay(Stand& s) {
  constexpr double Endless = 999;  // the ring of balls ends them
  const double own = Greatest(lifeTime);
  return own > 0 && own < Endless ? own : Visits(s).second;
}
double ExtraSharp(Stand& s) {  // in percent: twice or three times as hard as the others
  const auto blows = SkillBlows(s);
  if (blows.empty()) return 0;
  const double usual = std::ranges::min_element(blows, {}, &Stand::Blow::harm)->harm;
  return 100. * static_cast<double>(std::ranges::count_if(blows, [&](auto& blow) { return blow.harm > 1.5 * usual; })) /
         static_cast<double>(blows.size());
}
std::pair<double, double> SharpHits(Stand& s) {  // the weakest and the hardest of them, in percent of the attack
  std::set<double> harms;
  for (const auto& blow : SkillBlows(s)) harms.insert(blow.harm);
  const double usual = harms.empty() ? 0 : *harms.begin();
  if (harms.upper_bound(1.5 * usual) == harms.end()) return {};
  return {Share(s) * *harms.upper_bound(1.5 * usual) / usual, Share(s) * *harms.rbegin() / usual};
}
// Balls of experience per release of the skill.
double BallsOfExperience(Stand& s) {
  for (const int card : {3140, 3160}) s.Cards().AddCard(card, CardType::Skill);
  int balls = 0, releases = 0;
  auto counting = GetExpEvent.Add([&] { balls++; });
  auto listening = AfterSkillRelease.Add([&](Skill* skill) { releases += skill->AssetName().starts_with("SkillExp"); });
  s.Spar(60);
  return static_cast<double>(balls) / releases;
}
const std::vector<Promise> OfSkills{
    {"^every # s(?:: (?!.*birds)| instead)", Now, InBattle(30, [](Stand& s) { return Rhythm(Bullets(s)).seconds; })},
    {"every # attacks", Now, InBattle(30, [](Stand& s) { return Rhythm(Bullets(s)).attacks; })},
    {"# (?:bolts|kernels|ducks|knives|plates|sleepy|timers)", Now, InBattle(30, Each)},
    {"^# more (?:knives|plates|timers|bolts|kernels|ducks|words)", More, InBattle(30, Each)},
    {"jumps # times,", Now, InBattle(30, [](Stand& s) { return HitsOfEach(s) - 1; })},
    {"# more jumps", More, InBattle(30, HitsOfEach)},
    {"^damage +#%$", Greater, InBattle(30, Greatest(&Stand::Blow::harm))},
    {"#% damage(?! a second)", Now, InBattle(30, Share)},
    {"#% damage a second", Now, InBattle(30, ASecond)},
    {"#% chance: ", Now, Chance},
    {"explodes? at the end|explode when|(?:sleep|hit) explode|burns|slow|follows|rolls after|fire", More,
     InBattle(30, OtherHits)},
    {"splash .* wider", More, InBattle(60, Hits)},
    {"splash #% wider", Greater, Custom("arcAngle")},
    {"sleep: # s longer", More, StayOfBirds(1)},
    {"longer, up to # s", More, StayOfBirds(12)},
    {"(?:burns|fire) for # s", Now, LifeOfFire},
    {"#% of its hits", Now, InBattle(30, Greatest(&Stand::Blow::leaves))},
    {"#% wider area", Greater, Width},
    {"in from #% farther", Greater, Reach},
    {"puff # as wide", Times, Reach},
    {"# s sooner", More, [](Stand& s) { return -Return(s); }},
    {"stays # s longer", More, Stay},
    {"^chance #%", Now, Chance},
    {"extra sharp: #%", Now, InBattle(300, ExtraSharp)},
    {"sharp ones .#%", Now, [](Stand& s) { return 100 * Custom("superChance")(s); }},
    {"#% to", Now, InBattle(300, [](Stand& s) { return SharpHits(s).first; })},
    {"to #%", Now, InBattle(300, [](Stand& s) { return SharpHits(s).second; })},
    {"all around you", More, InBattle(60, HitsOfEach)},
    {"reaches # m farther", More, Reach},
    {"knocks enemies back|into the air", More, InBattle(30, Greatest(&Stand::Blow::impact))},
    {"# bulbs|# bubbles|# more (?:bulbs|bubbles)", More, MostAtATime},
    {"through # more", More, InBattle(10, Passes)},
    {"through # enemies", Now, InBattle(10, Passes)},
    {"^every # s: .*birds", Now, [](Stand& s) { return Visits(s).first.seconds; }},
    {"(?:attack with|circle) you for #", Now, [](Stand& s) { return Visits(s).second; }},
    {"# birds", Now, Birds},
    {"new ones after # s", Now, WithoutBubbles},
    {"a wheel for # s", Now, Life},
    {"damage +#% with each", Now, InBattle(30, Louder)},
    {"every # ball", Now, BallsOfExperience},
    {"needs # balls fewer", More, [](Stand& s) { return -BallsOfExperience(s); }},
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
double InALine(Stand& s) {  // how many one arrow passes before it stops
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
double SpecialAttacks(Stand& s) {  // in percent
  constexpr int Attacks = 4000;
  s.Alone();
  int special = 0;
  auto counting = OnSpecialActionEvent.Add([&] { special++; });
  for (int i = 0; i < Attacks; i++) {
    s.Hero().AttachedWeapon->AttackBySkill();
    s.Hero().AttachedWeapon->CancelAttack();
  }
  return 100. * special / Attacks;
}
double ShareOfSpecialAttacks(Stand& s) {
  for (int i = 0; i < 100; i++) s.Hero().AttachedWeapon->AddSpecialActionCount(100, 0);
  s.Spar(3);  // the first may have begun before
  s.Spar(20);
  return Share(s);
}
const std::vector<Promise> OfMoves{
    {"^each (?:attack|shot), #% chance", Now, SpecialAttacks},
    {"#% damage", Now, ShareOfSpecialAttacks},
    {"everybody flies|off they go|knocks", More, InBattle(90, Greatest(&Stand::Blow::impact))},
    {"a bite|a cut|stirs|a heavy one", More, InBattle(90, Greatest(&Stand::Blow::harm))},
    {"all round|all the way round", More, InBattle(90, Greatest(&Stand::Blow::behind))},
    {"reaches very far", More, InBattle(90, Greatest(&Stand::Blow::far))},
    {"# arrows at once|# wet arrows|# pins", Now, InBattle(90, Volley)},
    {"through # enemies", Now, InALine},
    {"with a spark", More, Seen("Buff_Thunder", 90)},
    {"wet", More, Seen("Buff_Water", 90)},
    {"with fire", More, Seen("Buff_Fire", 90)},
};

// ---- Helpers: they react to other skills or strengthen them

// By how many percent an attribute rises at first, and at most, while enemies get the buff.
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
    most = std::max(most, Here(flame));
  }
  return most;
}
// Wet enemies of one wave bring towels; then the hero is hit until none is left.
std::pair<double, double> Towels(Stand& s) {
  for (int i = 0, wave = 0; i < 12; i++) {
    if (std::exchange(wave, Run().CurrentWave) != wave) i = 0;
    s.SendHome(Under(s, "Water"), &s.Hero());
  }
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
// What a buff brings, in percent of the enemies that get it. They resist the element, so that hits don't give it, too.
double Comes(Stand& s, const char* buff, AttributeType resistance, const std::function<bool()>& hasCome) {
  constexpr int Tries = 1000;
  EntityTargetable& foe = s.Foe();
  s.Strengthen(foe, resistance, 1);
  int comes = 0;
  for (int i = 0; i < Tries; i++) {
    s.Gather(s.Hero().FootPos() + Vec3{0, 0, 12});
    foe.BuffLogic->AddBuff(buff, &s.Hero());
    s.Play(0.02);
    foe.BuffLogic->RemoveAllBuff();
    comes += hasCome();
  }
  return 100. * comes / Tries;
}
constexpr const char* Discharge = "Bullet_ThunderAoe";  // comes with each charge
double Charges(Stand& s) {
  return Comes(s, "Thunder", thunderResistance, [&] {
    s.Play(0.02);
    return !std::exchange(s.sights[Discharge], {}).empty();
  });
}
double HealedByACharge(Stand& s) {  // in percent, in the first second
  s.sights.clear();
  Await(s, [&] { return Under(s, "Thunder").BuffLogic->RemoveAllBuff(), !s.sights[Discharge].empty(); });
  s.Hero().hp = s.Sturdy / 2;
  s.Play(1);
  return 100. * (s.Hero().hp - s.Sturdy / 2) / s.Sturdy;
}
double Softened(Stand& s) {  // by how many percent
  Await(s, [&] { return s.SendHome(Under(s, "Water"), &s.Hero()), !s.sights["skill_WaterShield_hold"].empty(); });
  EntityTargetable& foe = s.Foe();
  const double softened = s.Loss(s.Hero(), &foe);
  for (int i = 0; i < 10; i++) s.Loss(s.Hero(), &foe);
  return 100 * (1 - softened / s.Loss(s.Hero(), &foe));
}
// Damage by a helper's own weapon, after enemies with the buff have come and gone.
Value ShareOf(const char* weapon, const char* buff) {
  return [=](Stand& s) {
    s.by = weapon;
    s.Spar(2);
    s.blows.clear();
    for (int i = 0; i < 40; i++) {
      s.Gather(s.Hero().FootPos() + Vec3{0, 0, 2});
      EntityTargetable& foe = Under(s, buff);
      s.Loss(s.Hero(), &foe);
      s.SendHome(foe, &s.Hero());
      s.Play(0.2);
    }
    return Share(s);
  };
}
double SecondsOfAContract(Stand& s) {  // from flame to flame, while no burning enemy falls asleep
  dynamic_cast<TestPlayer&>(s.Hero()).RemoveWeapon();
  s.Sign(7001);
  s.sights.clear();
  for (int i = 0; i < 50; i++, s.Fight(0.5))
    for (const auto& [id, enemy] : s.control->EnemyDicts())
      if (enemy) s.MakeSturdy(*enemy);
  return Rhythm(s.sights["Bullet_FireSpirit"]).seconds;
}
double WorthOfABall(Stand& s) {  // in percent of the wave's experience
  s.Alone();
  BattleWaveStart.Send();
  const float ofWave = s.control->BattleModeLogic->GetWaveExp();
  s.sights.clear();
  const float before = s.Run().HeroExp;
  for (int i = 0; i < 100; i++) NormalExpBallGeneratedEvent.Send(s.Hero().FootPos());
  s.Play(2);
  s.control->EndWave();  // brings all balls to the hero
  s.Play(2);
  const auto balls = static_cast<double>(s.sights["EntityLootSecondaryExp"].size());
  return 100 * (s.Run().HeroExp - before) / balls / ofWave;
}
// How often hits of blade skills bring glints, for each wave of so many hits.
double Tipped(Stand& s, int waves, int hits) {
  int tips = 0;
  for (int wave = 0; wave < waves; wave++) {
    BattleWaveStart.Send();
    for (int i = 0; i < hits; i++) {
      const int gold = s.Run().Gold;
      s.Loss(s.Foe(), &s.Hero(), {DamageTag::Skill, DamageTag::Knife});
      tips += s.Run().Gold > gold;
    }
  }
  return static_cast<double>(tips) / waves;
}
double FasterByABreeze(Stand& s) {  // in percent
  const double before = s.Hero().GetAttribute(coolDown);
  s.Hero().BuffLogic->AddBuff("Breeze", &s.Hero());
  s.Play(0.02);
  return 100 * (1 - s.Hero().GetAttribute(coolDown) / before);
}
const std::vector<Promise> OfHelpers{
    {"leave flames, .* up to #", Now, [](Stand& s) { return Flames(s, "Bullet_FireSpirit"); }},
    {"leave flames, #%", Now, ShareOf("SkillWeapon_FireSpirit", "Fire")},
    {"small ones, #%", Now, ShareOf("SkillWeapon_FireSpirit_Split", "Fire")},
    {"contract adds some every # s", Now, SecondsOfAContract},
    {"flames bring small ones", More, [](Stand& s) { return Flames(s, "Bullet_FireSpirit_Split"); }},
    {"each stun, #% chance", Now, Charges},
    {"each charge: #%", Now, ShareOf("SkillWeapon_ThunderAoe", "Thunder")},
    {"heals #% a second", Now, HealedByACharge},
    {"a charge, up to #", Now,
     [](Stand& s) {
       s.Cards().AddCard(3202, CardType::Skill);  // 5% critical damage for each
       return Rises(s, critDmgRatio, "Thunder").second / 5;
     }},
    {"+#% critical damage for each charge", More, [](Stand& s) { return Rises(s, critDmgRatio, "Thunder").first; }},
    {"you slow, #% chance", Now,
     [](Stand& s) { return Comes(s, "Water", waterResistance, [&] { return s.Loss(s.Hero(), &s.Foe()) < 9'000; }); }},
    {"softens a hit by #%", Now, Softened},
    {"strikes back, #%", Now, ShareOf("SkillWeapon_WaterCounterattack", "Water")},
    {"a towel, up to #", Now, [](Stand& s) { return Towels(s).first; }},
    {"each towel heals #%", More, [](Stand& s) { return Towels(s).second; }},
    {"cooldown -.* for the next attack", More, Seen("Buff_Breeze")},
    {"cooldown -#% for the next attack", Now, FasterByABreeze},
    {"and heals them #%", More,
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
    {"#% of blade skill hits", Now, [](Stand& s) { return 100 * Tipped(s, 2000, 1); }},
    {"up to # times a wave", Now, [](Stand& s) { return Tipped(s, 5, 100); }},
    {"for each tip, up to #%", More,
     [](Stand& s) {
       const double before = s.Hero().GetAttribute(knifeDmgRatio);
       Tipped(s, 20, 100);
       return 100 * (s.Hero().GetAttribute(knifeDmgRatio) - before);
     }},
    {"drop # to", Now, [](Stand& s) { return Tips(s).first; }},
    {"to # glints", Now, [](Stand& s) { return Tips(s).second; }},
    {"blade damage +#% for each tip", More, [](Stand& s) { return Rises(s, knifeDmgRatio, nullptr).first; }},
    {"# more balls of experience a wave", More, Seen("EntityLootSecondaryExp", 60)},
    {"a wave, each worth #%", Now, WorthOfABall},
    {"# appears beside you", Now,
     InBattle(60, [](Stand& s) { return Rhythm(s.sights["EntityLootSecondaryExpNoExp"]).each; })},
    {"every # s, .* beside you", Now,
     InBattle(60, [](Stand& s) { return Rhythm(s.sights["EntityLootSecondaryExpNoExp"]).seconds; })},
    {"^damage +#%", Greater,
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

}  // namespace

TEST_F(PromisesTest, Skills) { CheckCards(CardType::Skill, OfSkills); }
TEST_F(PromisesTest, Helpers) { CheckCards(CardType::Skill, OfHelpers, true); }
TEST_F(PromisesTest, SpecialMoves) {
  for (const auto& card : Tables::TbCardDataDetailWeaponAction.DataList()) {
    const auto& weapons = Tables::TbWeaponBaseInfo.DataList();
    const auto weapon = std::ranges::find(weapons, card.WeaponSubType, &Config::WeaponBaseInfo::WeaponSubType);
    const std::string& affix = card.FixedAffix.front();
    Check(
        std::to_string(card.Id), AffixUtil::GetAffixDescWithName(affix, {}, false),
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

// Lantern Whale brings up to seven balls of experience a wave, each worth 4% of the wave's; Night Light three more,
// each worth 20%.
TEST_F(PromisesTest, ACardAddsToWhatAPetCanDo) {
  Stand stand;
  stand.Hero().stateInfo->AddAffix(AddAffixInfo::Create("Pet_LanternWhale_6", AffixFrom::Weapon, "test"));
  stand.Play(0.5);
  stand.Cards().AddCard(3240, CardType::Skill);
  stand.Play(0.5);
  EXPECT_NEAR(WorthOfABall(stand), (7 * 4 + 3 * 20) / 10., 0.3);
  EXPECT_EQ(stand.sights["EntityLootSecondaryExp"].size(), 10u);
}

// An early wave leaves no more than some fifteen balls, and the Lantern Whale keeps its word in that one too.
TEST_F(PromisesTest, TheWhaleBringsItsBallsInASmallWave) {
  constexpr int Waves = 10, Balls = 15, Promised = 7;
  Stand stand;
  stand.Alone();
  stand.Hero().stateInfo->AddAffix(AddAffixInfo::Create("Pet_LanternWhale_6", AffixFrom::Weapon, "test"));
  stand.Play(0.5);
  stand.sights.clear();
  for (int wave = 0; wave < Waves; wave++) {
    BattleWaveStart.Send();
    for (int ball = 0; ball < Balls; ball++) NormalExpBallGeneratedEvent.Send(stand.Hero().FootPos());
    stand.Play(0.5);
  }
  EXPECT_GE(stand.sights["EntityLootSecondaryExp"].size(), 0.9 * Waves * Promised);
}

// Skills can also react in ways that none of their cards brings.
TEST_F(PromisesTest, ReactionsOfSkillsWithoutACard) {
  const auto hurt = [](Stand& s, const std::function<void(DamageInfo&)>& describe) {
    auto hit = DamageInfo::Create(nullptr, &s.Foe());
    hit->Attacker = &s.Hero();
    describe(*hit);
    OnHurtEvent.Send(hit.get());
  };
  struct Reaction {
    int card;
    const char* affix;
    const char* data;  // in place of what the card says
    Value seen;
    double expected;
  };
  const Reaction reactions[] = {
      {3200, "Skill_Tingle",
       R"({"maxThunderLayers":5, "duration":5, "enableCritTrigger":true, "critTriggerChance":1, "critTriggerLayers":2,
           "enableThunderDamageBonus":true, "thunderDamageBonusPerLayer":0.05})",
       [&](Stand& s) {
         hurt(s, [](DamageInfo& hit) { hit.ElementType = {ElementType::Thunder}, hit.IsCritical = true; });
         return 100 * s.Hero().GetAttribute(thunderDmgRatio);
       },
       10},
      {3190, "Skill_MatchstickFriends",
       R"({"fireSpiritLimit":8, "stayDuration":3, "enableWildfire":true, "wildfireTriggerChance":1,
           "enableSpreadingFlames":true, "perAtkTimes":0.05, "maxAtkTimes":0.1})",
       [&](Stand& s) {
         for (int i = 0; i < 3; i++) hurt(s, [](DamageInfo& hit) { hit.damageType = DamageType::Fire; });
         s.Play(0.1);
         return 100 * s.Hero().GetAttribute(fireDmgRatio) + Here("Bullet_FireSpirit");
       },
       10 + 3},
      {3210, "Skill_WetTowelStance",
       R"({"maxCountercurrentLayers":5, "damageReductionPercent":0.5, "enableWaterSkillTrigger":true,
           "waterSkillTriggerLayers":2})",
       [](Stand& s) {
         s.Cards().AddCard(3070, CardType::Skill);
         s.Play(0.5);
         for (auto* skill : World::FindAll<SkillBase>())
           if (skill->AssetName() == "SkillWaterGun") skill->AfterSkillTrigger();
         int softened = 0;
         for (int i = 0; i < 5; i++) softened += s.Loss(s.Hero(), &s.Foe()) < 9'000;
         return softened;
       },
       2},
      {3220, "Skill_HelpfulBreeze",
       R"({"maxStack":3, "searchRadius":6, "enableVortex":true, "vortexStack":1, "vortexTriggerChance":1})",
       [](Stand& s) {
         s.Foe().BuffLogic->AddBuff("Wind", &s.Hero());
         s.Play(0.1);
         return s.Hero().BuffLogic->HaveBuff("Breeze");
       },
       1},
      {3240, "Skill_NightLight", R"({"enableLightDance":true, "attackDamageBonus":0.5, "maxStackLayers":2})",
       [](Stand& s) {
         s.Foe();
         BattleEntityWeaponBase& weapon = *s.Hero().AttachedWeapon;
         for (int i = 0; i < 3; i++) GetExpEvent.Send();
         int charges = 0;
         for (; weapon.IsSpecialAction() && charges < 10; charges++) weapon.AttackBySkill(), weapon.CancelAttack();
         return charges;
       },
       2},
      {3240, "Skill_NightLight", R"({"enableLightReload":true, "reloadTriggerChance":1})",
       [&](Stand& s) {
         s.Cards().AddCard(3280, CardType::Skill);
         s.Play(0.5);
         s.sights.clear();
         for (auto* weapon : World::FindAll<BattleEntitySkillWeapon>())
           hurt(s, [&](DamageInfo& hit) { hit.attackWeapon = weapon; });
         s.Play(0.1);
         return s.sights["EntityLootSecondaryExpNoExp"].size();
       },
       1},
      {3240, "Skill_NightLight",
       R"({"expRatio":0.3, "maxSecondaryExpBallsPerWave":3, "enableLightMultiplier":true, "multiplierChance":1,
           "enableLightEssence":true, "essenceExpBonus":0.5})",
       WorthOfABall, (30 + 22.5 + 11.25) / 3},
      {3080, "Skill_BathBubbles",
       R"({"intervalTime":8, "lifeTime":6, "ballCount":4, "switchShieldHealth":true, "explosionRadius":4, "hpRatio":0.1})",
       [](Stand& s) {
         s.Foe();
         Await(s, [] { return Here("Bullet_Bubble") > 0; });
         s.Hero().hp = Stand::Sturdy / 2;
         return -100 * s.Loss(s.Hero(), &s.Foe()) / Stand::Sturdy;
       },
       10}};
  for (const Reaction& reaction : reactions) {
    auto& row = const_cast<Config::AffixBaseInfo&>(Tables::TbAffixBaseInfo.Get(reaction.affix));
    const std::string usual = std::exchange(row.AffixData.front().CustomData, reaction.data);
    Stand stand;
    stand.Cards().AddCard(reaction.card, CardType::Skill);
    stand.Play(0.5);
    EXPECT_NEAR(reaction.seen(stand), reaction.expected, 0.1) << reaction.data;
    row.AffixData.front().CustomData = usual;
  }
}

TEST_F(PromisesTest, DevelopersCanTriggerHelpersDirectly) {
  Stand s;
  for (const int card : {3200, 3210, 3220}) s.Cards().AddCard(card, CardType::Skill);
  s.Play(0.5);
  s.Foe();
  s.sights.clear();

  auto& thunder = *World::FindAll<EnhanceSkillThunder>().at(0);
  thunder.TestAddThunderLayers();
  thunder.TestRemoveThunderLayers();
  EXPECT_EQ(thunder.GetCurrentThunderLayers(), 1);
  EXPECT_GT(thunder.GetRemainingDuration(), 0);
  thunder.TestClearThunderLayers();
  EXPECT_EQ(thunder.GetCurrentThunderLayers(), 0);
  EXPECT_EQ(thunder.GetRemainingDuration(), 0);
  thunder.TestTriggerAoe();

  auto& water = *World::FindAll<EnhanceSkillWater>().at(0);
  for (int i = 0; i < 2; i++) water.TestAddCountercurrentLayers();
  water.TestConsumeCountercurrentLayers();
  EXPECT_EQ(water.GetCurrentCountercurrentLayers(), 1);
  water.TestBulletCounterattack();

  World::FindAll<EnhanceSkillWind>().at(0)->Test();
  s.Play(0.1);
  for (const char* thing : {Discharge, "Bullet_WaterCounterattack", "Buff_Breeze"})
    EXPECT_EQ(s.sights[thing].size(), 1u) << thing;
}

// Popcorn's card for more damage is for its explosions only.
TEST_F(PromisesTest, MoreDamageIsAlsoForTheBurningGround) {
  constexpr int Popcorn = 3040, HotPotato = 3050, LongMatch = 3260;
  for (const auto& [skill, times] : {std::pair{Popcorn, 1.}, {HotPotato, 1.8}, {LongMatch, 1.8}}) {
    Stand stand;
    const auto heat = [&](std::initializer_list<int> cards) {
      for (const int card : cards) stand.Cards().AddCard(card, CardType::Skill);
      stand.Play(0.5);
      for (auto* weapon : World::FindAll<BattleEntitySkillWeapon>())
        if (weapon->equipName.ends_with("_FlameArea")) return weapon->attributeHolders.Get(dmgRatio);
      return 0.f;
    };
    const float usual = heat({skill, skill + 2});
    EXPECT_NEAR(heat({skill + 1}) / usual, times, 0.01) << skill;
  }
}
