#include <gmock/gmock.h>

#include "game/battle/entity/AffixObjects.h"
#include "game/battle/skills/CheckSkillNumbers.h"
#include "game/battle/skills/UpgradeSkill.h"
#include "game/battle/stage/BattleRunData.h"
#include "game/common/GameEvents.h"
#include "tests/game/battle/BattleFixture.h"

namespace {
using enum AttributeType;
using testing::ElementsAre;

struct ProbeData : AttackCountDataBase {
  float dmgRatio = 0;
  int summonNumber = 1;
  bool isHot = false;
  std::optional<std::string> name;
  RECORD_OF(ProbeData, AttackCountDataBase, dmgRatio, summonNumber, isHot, name)
};
struct ProbeSkill : AttackCountSkillBase<ProbeData> {
  int releases = 0;
  bool needsPause = false;
  void AttackCountSkillRelease() override { releases++; }
  bool ExtraSkillRelease(DamageInfo* hit) override {
    return AttackCountSkillBase::ExtraSkillRelease(hit) || needsPause;
  }
};
REGISTER(Component, ProbeSkill);

struct BellData : UpgradeSkillDataBase {
  float intervalTime = 0;
  RECORD_OF(BellData, UpgradeSkillDataBase, intervalTime)
};
struct BellSkill : AutoSkillBase<BellData> {
  int releases = 0;
  bool CanUseSkill() override { return false; }  // fires only when another skill releases it
  void AutoSkillRelease() override { releases++; }
  bool ExtraSkillRelease(DamageInfo*) override { return false; }
};
REGISTER(Component, BellSkill);

struct UnfinishedData : AttackCountDataBase {
  std::string element;
  RECORD_OF(UnfinishedData, AttackCountDataBase, element)
};
struct UnfinishedSkill : AttackCountSkillBase<UnfinishedData> {
  std::vector<std::string> WeaponNames() const override { return {"SkillWeapon_Snore", "SkillWeapon_Yawn"}; }
  void AttackCountSkillRelease() override {}
};
REGISTER(Component, UnfinishedSkill);

Config::AffixBean Attribute(AttributeType type, float value, AffixCondition condition = AffixCondition::OnAdd) {
  return {.Condition = condition, .AttributeType = type, .AttrValue = value, .RelateSkill = "EffectAttribute"};
}
Config::AffixBean Effect(const char* skill, AffixCondition condition, const char* data = "") {
  return {.AffixType = AffixType::Effect, .Condition = condition, .RelateSkill = skill, .CustomData = data};
}
Config::AffixBean Probe(const char* data, std::vector<ElementType> elements = {}) {
  return {.AffixType = AffixType::Skill, .RelateSkill = "ProbeSkill", .CustomData = data, .ElementList = elements};
}

struct SkillTest : BattleFixture {
  std::vector<Config::AffixBaseInfo> affixes;
  EntityTargetable& hero = Show("Hero");

  SkillTest() {
    battle.hero = &hero;
    for (const char* name : {"ProbeSkill", "BellSkill", "EffectAttribute", "EffectStackAttribute", "EffectAtField",
                             "EffectExtraSkillTrigger", "EffectReleaseAutoSkill", "CalcAttributes"})
      content.Write(std::string(name) + ".tree",
                    std::string("- ") + name + "\n  " + (name[0] == 'C' ? "EffectCalcAttributes" : name) + "\n");
    content.Write("GlobalSkill.tree", "- GlobalSkill\n  EffectGlobalSkill\n");
    content.Write("EffectAuraBuilding.tree",
                  "- EffectAuraBuilding\n  EffectAuraBuilding triggerChance=100 curvedLines=[line]\n"
                  "  - line\n    CurvedLine\n");
    Content::Open(content.path);
  }
  void Affix(const std::string& name, std::vector<Config::AffixBean> levels, std::vector<AffixShowType> types = {}) {
    affixes.push_back({.AffixResName = name, .ShowType = std::move(types), .AffixData = std::move(levels)});
  }
  void Open() { tables.Set(Tables::TbAffixBaseInfo, affixes); }
  void Grant(const std::string& name, AffixFrom from = AffixFrom::Card, const std::string& source = "",
             const std::vector<float>& values = {}) {
    hero.stateInfo->AddAffix(AddAffixInfo::Create(name, from, source, values));
  }
  void TakeBack(const std::string& name, AffixFrom from = AffixFrom::Card, const std::string& source = "") {
    hero.stateInfo->RemoveAffix(AddAffixInfo::Create(name, from, source));
  }
  float Of(AttributeType type) { return hero.GetAttribute(type); }
  ProbeSkill& TheProbe() { return *World::FindAll<ProbeSkill>().at(0); }
};
}  // namespace

TEST_F(SkillTest, CopiesOfAnAffixRaiseItsLevelAndTakingOneBackLowersIt) {
  Affix("Strong", {Attribute(elementRate, 1), Attribute(elementRate, 3)});
  Open();
  Grant("Strong");
  Grant("Strong");  // the skill is still on its way
  RunFrames(2);
  EXPECT_EQ(Of(elementRate), 3);
  TakeBack("Strong");
  EXPECT_EQ(Of(elementRate), 1);
  TakeBack("Strong");
  EXPECT_EQ(Of(elementRate), 0);

  Grant("Strong");
  TakeBack("Strong");  // before it has arrived
  RunFrames(2);
  EXPECT_EQ(Of(elementRate), 0);
}

TEST_F(SkillTest, EachPieceOfEquipmentHasItsOwn) {
  Affix("Strong", {Attribute(elementRate, 1)});
  Affix("Only", {Attribute(skillDmgRatio, 1)}, {AffixShowType::OnlyAffix});
  Open();
  Grant("Strong");
  for (const char* piece : {"7", "8"}) {
    Grant("Strong", AffixFrom::Weapon, piece);
    Grant("Only", AffixFrom::Weapon, piece);
  }
  RunFrames(2);
  EXPECT_EQ(Of(elementRate), 3);
  EXPECT_EQ(Of(skillDmgRatio), 1);
  TakeBack("Strong", AffixFrom::Weapon, "7");
  TakeBack("Strong", AffixFrom::Weapon, "7");  // is gone already: the card's own stays
  EXPECT_EQ(Of(elementRate), 2);
}

TEST_F(SkillTest, AnUpgradeSkillAddsUpWhatAllItsAffixesSay) {
  Affix("Base", {Probe(R"({"hitTimes":3,"dmgRatio":1,"name":"first"})", {ElementType::Fire}),
                 Probe(R"({"hitTimes":2,"dmgRatio":4})", {ElementType::Water})});
  Affix("More", {Probe(R"({"dmgRatio":0.5,"isHot":true,"summonNumber":5})")});
  Affix("Broken", {Probe(R"({"dmgRatio":)", {ElementType::Wind})});
  Open();
  for (const char* name : {"Base", "More", "Broken"}) Grant(name, AffixFrom::Talent);
  RunFrames(2);
  ASSERT_EQ(World::FindAll<ProbeSkill>().size(), 1u);  // they share it
  const ProbeData& data = TheProbe().SkillData;
  EXPECT_EQ(data.dmgRatio, 1.5f);
  EXPECT_EQ(data.hitTimes, 3);
  EXPECT_TRUE(data.isHot);
  EXPECT_EQ(data.name, "first");
  EXPECT_EQ(data.summonNumber, 1 + 1 + 5);  // the default, the one that Base leaves, and that of More

  const auto& elements = hero.affixHolderInfo->elementDict;
  EXPECT_TRUE(elements.Contains(ElementType::Fire) && !elements.Contains(ElementType::Wind));
  Grant("Base", AffixFrom::Talent);
  EXPECT_EQ(data.dmgRatio, 4.5f);
  EXPECT_TRUE(elements.Contains(ElementType::Water) && !elements.Contains(ElementType::Fire));
  TakeBack("More", AffixFrom::Talent);
  EXPECT_TRUE(elements.empty());
}

TEST_F(SkillTest, OnlyAttacksOfTheOwnersWeaponCount) {
  struct Hand : BattleEntityWeaponBase {
    void OnShow(Recyclable*) override {}
    void OnHide(bool) override {}
    void OnUpdate(float, float) override {}
  };
  Affix("Base", {Probe(R"({"hitTimes":3})")});
  Open();
  Grant("Base");
  RunFrames(2);
  auto& own = Show<Hand>("Thing");
  auto& other = Show<Hand>("Thing");
  hero.AttachedWeapon = &own;
  for (int i = 0; i < 5; i++) OnWeaponStartAttack.Send(&own), OnWeaponStartAttack.Send(&other);
  EXPECT_EQ(TheProbe().releases, 1);
  EXPECT_EQ(TheProbe().CurrentHitTimes, 2);
}

TEST_F(SkillTest, ConditionsSwitchEffectsOnAndOff) {
  using enum AffixCondition;
  Config::AffixBean low = Attribute(elementRate, 1, WhenLowHp), full = Attribute(skillDmgRatio, 1, WhenFullHp),
                    hit = Attribute(waterDmgRatio, 1, OnBeHitted);
  low.ConditionValue = 0.3f;
  hit.Duration = 2;
  Affix("Low", {low});
  Affix("Full", {full});
  Affix("Hit", {hit});
  Affix("Moving", {Attribute(windDmgRatio, 1, WhenMove)});
  Open();
  Set(hero, hp, 100);
  hero.HpAddRatio(1);
  for (const char* name : {"Low", "Full", "Hit", "Moving"}) Grant(name);
  RunFrames(2);
  auto all = [&] {
    return std::vector<float>{Of(elementRate), Of(skillDmgRatio), Of(waterDmgRatio), Of(windDmgRatio)};
  };
  EXPECT_THAT(all(), ElementsAre(0, 1, 0, 0));
  Hit(hero, {.Damage = 70});
  EXPECT_EQ(hero.hp, 30);
  EXPECT_THAT(all(), ElementsAre(0, 0, 1, 0));
  RunSeconds(1.5);
  Hit(hero, {.Damage = 1});
  RunSeconds(1.5);  // the second hit restarted the two seconds
  hero.stateInfo->SetIsMove(true);
  EXPECT_THAT(all(), ElementsAre(1, 0, 1, 1));
  RunSeconds(0.6);
  hero.HpAddRatio(1);
  hero.stateInfo->SetIsMove(false);
  EXPECT_THAT(all(), ElementsAre(0, 1, 0, 0));
}

TEST_F(SkillTest, StacksGrowUpToTheirLimitAndEndTogether) {
  Config::AffixBean stacking = Effect("EffectStackAttribute", AffixCondition::OnBeHitted,
                                      R"({"attributeType":"elementRate","algorithm":"plus","value":2,"stack":3})");
  stacking.Duration = 1;
  Affix("Stacking", {stacking});
  Affix("Rolled", {Effect("CalcAttributes", AffixCondition::OnAdd,
                          R"([{"attributeType":"skillDmgRatio"},{"attributeType":"waterDmgRatio"}])")});
  Open();
  Grant("Stacking");
  Grant("Rolled", AffixFrom::Weapon, "7", {0.25f, 0.5f});
  RunFrames(2);
  EXPECT_EQ(Of(skillDmgRatio), 0.25f);
  EXPECT_EQ(Of(waterDmgRatio), 0.5f);
  std::vector<float> values;
  for (int i = 0; i < 4; i++) Hit(hero, {.Damage = 1}), values.push_back(Of(elementRate));
  EXPECT_THAT(values, ElementsAre(2, 4, 6, 6));
  RunSeconds(1.1);
  EXPECT_EQ(Of(elementRate), 0);
  Hit(hero, {.Damage = 1});
  EXPECT_EQ(Of(elementRate), 2);
}

TEST_F(SkillTest, AGlobalSkillReachesMatchingActorsNowAndLater) {
  Affix("Value1", {Attribute(elementRate, 1)});
  Affix("Value2", {Attribute(elementRate, 5)});
  Config::AffixBean first = Effect("GlobalSkill", AffixCondition::OnAdd), second = first;
  first.TriggeredResName = {"Value1"}, second.TriggeredResName = {"Value2"};
  Affix("ForAll", {first, second});
  affixes.back().MainTag = MainEntityTypeTag::Actor;
  Open();
  battle.giveGlobalAffixes = [](GameLogicEntity& entity) { BattleRunData::Instance().GiveGlobalAffixes(entity); };
  EntityTargetable& early = Show("Tower", {5, 0, 0});
  Grant("ForAll");
  RunSeconds(0.3);
  EntityTargetable& late = Show("Tower", {9, 0, 0});
  RunSeconds(0.3);
  EXPECT_EQ(early.GetAttribute(elementRate), 1);
  EXPECT_EQ(late.GetAttribute(elementRate), 1);
  Grant("ForAll");
  RunSeconds(0.3);
  EXPECT_EQ(early.GetAttribute(elementRate), 5);
  TakeBack("ForAll"), TakeBack("ForAll");
  EXPECT_EQ(early.GetAttribute(elementRate), 0);
  EXPECT_EQ(late.GetAttribute(elementRate), 0);
}

TEST_F(SkillTest, TheAuraOfABuildingEndsAsSoonAsTheHeroLeaves) {
  Affix("Value", {Attribute(elementRate, 1)});
  Affix("Aura", {Effect("EffectAuraBuilding", AffixCondition::None)});
  affixes.back().AffixData.front().TriggeredResName = {"Value"};
  Open();
  EntityTargetable& tower = Show("Tower", {5, 0, 0});
  tower.AttackRadius = 8;
  tower.stateInfo->AddAffix(AddAffixInfo::Create("Aura", AffixFrom::Card, ""));
  for (int i = 0; i < 30 && Of(elementRate) == 0; i++) RunFrames(1);
  EXPECT_EQ(Of(elementRate), 1);
  hero.GetNode().SetWorldPosition({-9, 0, 0});
  RunFrames(1);
  EXPECT_EQ(Of(elementRate), 0);
}

TEST_F(SkillTest, AShieldTakesItsHitsAndComesBack) {
  Affix("Shield", {Effect("EffectAtField", AffixCondition::OnBeHitted, R"({"effectCount":2,"intervalTime":10})")});
  Open();
  Grant("Shield");
  RunFrames(5);
  std::vector<int> left;
  auto hit = [&] { Hit(hero, {.Damage = 1}), left.push_back(hero.hp); };
  for (int i = 0; i < 3; i++) hit();
  RunSeconds(9.9), hit();
  RunSeconds(0.2), hit();
  EXPECT_THAT(left, ElementsAre(50, 50, 49, 48, 48));
}

TEST_F(SkillTest, ExtraReleasesKeepToTheirFamilyAndNeedALivingOwner) {
  Affix("Base", {Probe(R"({"hitTimes":3})")});
  Open();
  Grant("Base");
  RunFrames(2);
  OnExtraSkillRelease.Send({0, static_cast<int>(SubEntityTypeTag::AutoSkill)}, nullptr);
  EXPECT_EQ(TheProbe().releases, 0);
  OnExtraSkillRelease.Send({0, static_cast<int>(SubEntityTypeTag::AttackCountSkill)}, nullptr);
  OnExtraSkillRelease.Send({0, 0}, nullptr);
  EXPECT_EQ(TheProbe().releases, 2);
  hero.IsDead = true;
  OnExtraSkillRelease.Send({0, 0}, nullptr);
  EXPECT_EQ(TheProbe().releases, 2);
}

TEST_F(SkillTest, ExtraReleasesOfASkillKeepThePauseOfTheirRequest) {
  Affix("Base", {Probe(R"({"hitTimes":3})")});
  Open();
  Grant("Base");
  RunFrames(2);
  TheProbe().needsPause = true;
  std::vector<int> releases;
  for (const double wait : {0., 0.3, 0.3}) {
    RunSeconds(wait);
    OnExtraSkillRelease.Send({0.5f, 0}, nullptr);
    releases.push_back(TheProbe().releases);
  }
  EXPECT_THAT(releases, ElementsAre(1, 1, 2));
}

TEST_F(SkillTest, TheIntervalOfExtraReleasesGoesOnInAPause) {
  Affix("Encore", {Effect("EffectExtraSkillTrigger", AffixCondition::OnBeHitted, R"({"triggerInterval":5})")});
  Open();
  Grant("Encore");
  RunFrames(2);
  int releases = 0;
  auto listening = OnExtraSkillRelease.Add([&](auto&, auto&) { releases++; });
  Hit(hero, {.Damage = 1});
  Hit(hero, {.Damage = 1});
  EXPECT_EQ(releases, 1);
  Time.paused = true;
  RunSeconds(5.1);
  Time.paused = false;
  Hit(hero, {.Damage = 1});
  EXPECT_EQ(releases, 2);
}

TEST_F(SkillTest, AnEffectWithUnreadableNumbersReleasesTheOtherSkillsAgainAndAgain) {
  Affix("Bell", {{.AffixType = AffixType::Skill, .RelateSkill = "BellSkill", .CustomData = "{}"}});
  Affix("Ring", {Effect("EffectReleaseAutoSkill", AffixCondition::OnBeHitted, R"({"count":)")});
  Open();
  Grant("Bell"), Grant("Ring");
  RunFrames(2);
  std::vector<int> releases;
  for (int i = 0; i < 2; i++) {
    Hit(hero, {.Damage = 1});
    RunSeconds(0.4);
    releases.push_back(World::FindAll<BellSkill>().at(0)->releases);
  }
  EXPECT_THAT(releases, ElementsAre(3, 6));
}

TEST_F(SkillTest, NumbersThatTheirSkillDoesNotReadAreMistakes) {
  Affix("Sound", {Probe(R"({"hitTimes":3})"), Effect("EffectAtField", AffixCondition::OnAdd)});
  Affix("Misspelt", {Probe(R"({"hitTimes":3})"), Probe(R"({"hitTime":3})")});
  Affix("Useless", {Effect("EffectAttribute", AffixCondition::OnAdd, R"({"ratio":1})")});
  Affix("Many", {Effect("CalcAttributes", AffixCondition::OnAdd, R"([{"minValue":1},{"least":1}])")});
  Open();
  EXPECT_THAT(CheckSkillNumbers(),
              testing::ElementsAre(testing::HasSubstr("affix Misspelt: CustomData of ProbeSkill: there is no member"),
                                   testing::StartsWith("affix Useless: "), testing::StartsWith("affix Many: ")));
}

TEST_F(SkillTest, TheCheckTellsWhatANewSkillLacks) {
  content.Write("UnfinishedSkill.tree", "- UnfinishedSkill\n  UnfinishedSkill\n");
  Content::Open(content.path);
  Affix("New",
        {{.AffixType = AffixType::Skill, .RelateSkill = "UnfinishedSkill", .CustomData = R"({"element":"Fire"})"}});
  Open();
  EXPECT_THAT(CheckSkillNumbers(), ElementsAre(testing::HasSubstr("element is no number")));
  EXPECT_THAT(Content::Check(),
              testing::Contains(testing::EndsWith("there is no weapon 'SkillWeapon_Snore', 'SkillWeapon_Yawn'")));
}

TEST_F(SkillTest, ASkillThatNoCardHasBroughtStandsWhereItIsPutAndGoesWithTheOthers) {
  EntityTargetable &tower = Show("Tower"), &leaving = Show("Enemy");
  auto& controller = static_cast<SkillController&>(*hero.affixHolderInfo->skillController);
  SkillController::CreateSkillEntity("ProbeSkill", controller, {1, 2, 3}, {0, 90, 0}, {2, 2, 2});
  SkillController::CreateSkillEntity("ProbeSkill", tower, controller, {4, 0, 0});
  SkillController::CreateSkillEntity("ProbeSkill", leaving, controller, {});
  GameEntities().HideEntity(&leaving);
  RunFrames(2);
  auto skills = World::FindAll<ProbeSkill>();
  ASSERT_EQ(skills.size(), 2u);
  std::ranges::sort(skills, {}, &ProbeSkill::Id);
  EXPECT_EQ(skills[0]->Owner(), &hero);
  EXPECT_EQ(skills[0]->GetNode().Scale(), (Vec3{2, 2, 2}));
  EXPECT_EQ(skills[1]->ParentEntity(), &tower);
  SkillController::ClearSkillGroup();
  RunFrames(1);
  EXPECT_TRUE(World::Running<ProbeSkill>().empty());
}

TEST_F(SkillTest, AnAffixObjectChangesItsAttribute) {
  content.Write("Gale.tree", "- Gale\n  AttributeAffix attType=atk alType=plus value=2.5\n");
  Content::Open(content.path);
  const float before = Of(atk);
  const AffixData gale = AffixData::Create("Gale");
  EXPECT_EQ(gale.Value, 2.5f);
  gale.AffixRes()->TriggerAffix(*hero.stateInfo, 4);
  EXPECT_EQ(Of(atk), before + 10);

  BuffObj buff;
  const Config::AffixBaseInfo card{.AffixData = {{.AffixType = AffixType::Card}}}, number{.AffixData = {{}}};
  EXPECT_THROW(buff.Init(card), std::out_of_range);
  buff.Init(number);
  EXPECT_EQ(buff.currentAffixData, &number.AffixData[0]);
}
