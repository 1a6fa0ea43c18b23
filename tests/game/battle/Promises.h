#pragma once
// Checks that cards, affixes and other things do what their English text says: the hero or a tower gets the thing in a
// real battle, and its effect is measured. "Attack +12%" must raise the attack by 12%. New rows with known wording are
// checked automatically; new wording needs a line in a table of `Promise`s.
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

namespace InWords {
using enum AttributeType;

struct Moment {
  double time;
  int attacks = 0;  // of the hero, so far
};
// How many things appear at a time, and the interval to the next time: the shortest in seconds, the average in attacks.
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
    for (size_t i = 2; i < first.size(); i++)  // measuring may have begun in the middle of the first time
      seconds = std::min(seconds, moments[first[i]].time - moments[first[i - 1]].time);
    attacks = (end.attacks - begin.attacks) / gaps;
  }
};
struct Stand : RealBattle {
  EntityTargetable* who = &Hero();  // gets the thing
  std::function<void()> give;
  int attacks = 0;
  std::map<std::string, std::vector<Moment>> sights;
  struct Blow {
    std::string weapon;
    double harm, impact;
    double leaves;       // the chance that it leaves its element, in percent
    double far, behind;  // metres from the hero, and behind its back
    Moment moment;
    int victim;
  };
  std::vector<Blow> blows;          // of our side
  std::string by = "SkillWeapon_";  // prefix of the thing's weapons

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
                     hit.leaves.empty() ? 0. : 100. * hit.leaves.front().Ratio,
                     way.Length(),
                     -Dot(way, Hero().GetNode().Forward()),
                     {Time.game},
                     hit.Targetter->Id()});
  }

  Stand() : RealBattle("Stage_Tower") {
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
  // Up to six enemies stay; the others fall asleep.
  void Spar(double seconds) {
    sights.clear(), blows.clear();
    for (double t = 0; t < seconds; t += 0.5) {
      int stay = 6;
      for (const auto& [id, enemy] : control->EnemyDicts())
        if (enemy && stay-- > 0) MakeSturdy(*enemy);
      GetExpEvent.Send();
      Fight(0.5);
    }
  }
  void Gather(Vec3 place) {
    for (const auto& [id, enemy] : control->EnemyDicts()) dynamic_cast<WalkingActor&>(*enemy).Teleport(place);
  }
  EntityTargetable& Foe() {
    for (;; Fight(0.5, control->EnemyDicts().size() + 1))
      for (const auto& [id, enemy] : control->EnemyDicts())
        if (enemy && enemy->Available() && !enemy->IsDead) return MakeSturdy(*enemy);
  }
  // Without enemies, or only with those of one kind.
  void Alone(std::string_view but = "") {
    for (const auto& [id, enemy] : std::vector(control->EnemyDicts().begin(), control->EnemyDicts().end())) {
      if (enemy && enemy->ActorName == but) continue;
      if (enemy) GameEntities().HideEntity(enemy.Get());
      control->RemoveEnemyFromDict(id);
    }
  }
  // Health lost by a blow of 10,000.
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

// ---- Measurements, with the thing and without it

using Value = std::function<double(Stand&)>;
inline Value InBattle(double seconds, const Value& seen) {
  return [=](Stand& s) {
    s.Spar(seconds);
    return seen(s);
  };
}
inline BattleEntityBuildingStageTrap& Alarm(Stand& s) {
  return dynamic_cast<BattleEntityBuildingStageTrap&>(s.Build(PlaceHolderType::StageTrap, "StageTrap_Clock"));
}
// Blows of the thing itself, see `by`.
inline std::vector<Stand::Blow> SkillBlows(Stand& s) {
  std::vector<Stand::Blow> blows;
  std::ranges::copy_if(s.blows, std::back_inserter(blows), [&](auto& blow) { return blow.weapon.starts_with(s.by); });
  return blows;
}
inline double Hits(Stand& s) { return static_cast<double>(SkillBlows(s).size()); }
inline std::string BulletOf(const std::string& weapon) {
  return Tables::TbRangeActionInfo.Get(Tables::TbWeaponBaseInfo.Get(weapon).ActionDataKey.value_or(weapon))
      .RangeActionData.front()
      .BulletName;
}
inline std::string Bullet(Stand& s) {  // of the weapon that hit first
  const auto blows = SkillBlows(s);
  return blows.empty() ? "" : BulletOf(blows.front().weapon);
}
inline const std::vector<Moment>& Bullets(Stand& s) { return s.sights[Bullet(s)]; }
inline double HitsOfEach(Stand& s) { return Hits(s) / static_cast<double>(Bullets(s).size()); }
inline double Here(const std::string& thing) {  // how many there are now
  return static_cast<double>(std::ranges::count_if(
      World::FindAll<EntityLogic>(), [&](auto* entity) { return entity->Visible() && entity->AssetName() == thing; }));
}
inline Value Greatest(double Stand::Blow::* number) {
  return [=](Stand& s) {
    double most = 0;
    for (const auto& blow : SkillBlows(s)) most = std::max(most, blow.*number);
    return most;
  };
}
// By a weapon that a card adds to a skill: "SkillWeapon_FireBall_FlameArea".
inline bool IsAdded(const Stand::Blow& blow) { return std::ranges::count(blow.weapon, '_') > 1; }
// The most frequent damage, in percent of the hero's attack: some enemies have armour, some hits are special. With a
// card that adds another weapon to a skill, that of the added one.
inline double Share(Stand& s) {
  std::vector<Stand::Blow> blows = SkillBlows(s);
  if (std::ranges::any_of(blows, IsAdded)) std::erase_if(blows, std::not_fn(IsAdded));
  std::map<double, int> counts;
  for (const auto& blow : blows) counts[blow.harm]++;
  if (counts.empty()) return 0;
  const double harm = std::ranges::max_element(counts, {}, [](auto& entry) { return entry.second; })->first;
  const bool isCritical = s.Hero().GetAttribute(critRate) >= 1;
  return 100 * harm / s.Hero().GetAttribute(atk) / (isCritical ? 1 + s.Hero().GetAttribute(critDmgRatio) : 1);
}
inline Value Seen(const char* thing, double seconds = 30) {
  return InBattle(seconds, [=](Stand& s) { return static_cast<double>(s.sights[thing].size()); });
}
inline void Await(Stand& s, const std::function<bool()>& holds) {  // a minute at most
  for (const double end = Time.game + 60; !holds() && Time.game < end;) s.Play(0.02);
}
// An enemy with this buff.
inline EntityTargetable& Under(Stand& s, const char* buff) {
  EntityTargetable& foe = s.Foe();
  foe.BuffLogic->AddBuff(buff, &s.Hero());
  s.Play(0.1);
  return foe;
}

// ---- Promises

enum How {
  Now,
  More,
  Greater,
  Less,
  Times
};  // with the thing; by how much; by how many percent up or down; how many times
struct Promise {
  std::string words;  // # is the number; without one the value only has to be positive
  How how;
  Value value;
};

struct PromisesTest : testing::Test, RealContent {
  PromisesTest() { Localization::SetLanguage(Language::English); }
  ~PromisesTest() override { Localization::SetLanguage(Language::ChineseSimplified); }

  // `prepare` sets `who` and `give`. Each number of the text must be read by a promise.
  static void Check(const std::string& name, const std::string& text, const std::function<void(Stand&)>& prepare,
                    const std::vector<Promise>& promises) {
    SCOPED_TRACE(name + ": " + text);
    const std::string sentence = WithDigits(text);
    bool isKnown = false;
    std::set<std::ptrdiff_t> read;  // where the numbers are that promises read
    for (const Promise& promise : promises) {
      std::smatch found;
      if (!std::regex_search(sentence, found, PatternOf(promise.words))) continue;
      isKnown = true;
      auto measure = [&](bool isGiven, uint64_t battle) {
        Stand stand;
        if (battle > 1) Util::InitRandom(battle);
        prepare(stand);
        if (isGiven) stand.give();
        stand.Play(1);
        const double value = promise.value(stand);
        EXPECT_EQ(stand.errors, "");
        return value;
      };
      auto compare = [&](uint64_t battle) {
        const double with = measure(true, battle), without = promise.how == Now ? 0 : measure(false, battle);
        return promise.how == Greater ? 100 * (with / without - 1)
               : promise.how == Less  ? 100 * (1 - with / without)
               : promise.how == Times ? with / without
                                      : with - without;
      };
      const auto number = std::find_if(found.begin() + 1, found.end(), [](const auto& group) { return group.matched; });
      if (number != found.end()) read.insert(number->first - sentence.begin());
      double seen = compare(1);
      if (number == found.end()) {
        EXPECT_GT(seen, 0.001) << promise.words;
      } else {
        const double promised = std::stod(*number), tolerance = std::max(0.06 * promised, 0.06);
        // A random effect may fail to come in one battle.
        for (uint64_t battle = 2; battle <= 4 && !(std::abs(seen - promised) <= tolerance); battle++)
          seen = compare(battle);
        EXPECT_NEAR(seen, promised, tolerance) << promise.words;
      }
    }
    EXPECT_TRUE(isKnown) << "no promise knows these words";
    // "Every 3 s instead of 4": the card that this one improves promises the 4.
    for (std::sregex_iterator number(sentence.begin(), sentence.end(), Number), end; number != end; ++number) {
      const bool isOldValue = number->prefix().str().ends_with("instead of ");
      EXPECT_TRUE(isOldValue || read.count(number->position())) << "no promise reads " << number->str();
    }
  }
  static inline const std::regex Number{"[0-9]+(\\.[0-9]+)?"};
  // "Every third attack throws two" is "every 3 attack throws 2".
  static std::string WithDigits(std::string text) {
    static const std::pair<const char*, const char*> spoken[]{{"<[^>]*>| (?=%)|[0-9]+% → ", ""},
                                                              {"one(?= )", "1"},
                                                              {"(two|twice|double)", "2"},
                                                              {"(three|third)", "3"},
                                                              {"(four|fourth)", "4"},
                                                              {"(five|fifth)", "5"},
                                                              {"(six|sixth)", "6"},
                                                              {"(eight|eighth)", "8"}};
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

  // Each level of a card that is taken more than once.
  static void CheckCards(CardType type, const std::vector<Promise>& promises, bool areHelpers = false) {
    for (const Config::CardDataBase& card : Tables::TbCardDataBase.DataList()) {
      if (!card.IsEnable || card.CardType != type) continue;
      const auto* skill = Tables::TbCardDataDetailSkill.GetOrDefault(card.Id);
      if (areHelpers != (skill && skill->SkillName && skill->SkillName->starts_with("Enhance"))) continue;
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
              if (areHelpers) take(CompanionOf(card.Id));
              for (const auto& condition : card.PreCondition)
                if (condition.PreConditionType == CardPreCondition::All) std::ranges::for_each(condition.Cards, take);
              stand.give = [=, &card] {
                for (size_t i = 0; i < level; i++) take(card.Id);
              };
            },
            promises);
      }
    }
  }
  // A skill of the element that the helper strengthens.
  static int CompanionOf(int helper) {
    constexpr int Companions[] = {3050, 3030, 3100, 3110, 3140, 3010};
    return Companions[(helper - 3190) / 10];
  }
  static const Config::AffixBaseInfo& AffixOf(const Config::CardDataBase& card) {
    if (const auto* relic = Tables::TbCardDataDetailRelic.GetOrDefault(card.Id)) return *relic->AffixResName_Ref;
    if (const auto* move = Tables::TbCardDataDetailWeaponAction.GetOrDefault(card.Id))
      return Tables::TbAffixBaseInfo.Get(move->FixedAffix.front());
    const auto* tower = Tables::TbCardDataDetailBuildingProperty.GetOrDefault(card.Id);
    return Tables::TbAffixBaseInfo.Get(tower ? tower->FixedAffix.front()
                                             : Tables::TbCardDataDetailSkill.Get(card.Id).RelateEffect);
  }
};
}  // namespace InWords
