#include <gmock/gmock.h>

#include "engine/Content.h"
#include "game/common/CheckTables.h"
#include "game/config/Actor.h"
#include "game/config/Affix.h"
#include "game/config/Card.h"
#include "game/config/Equip.h"
#include "game/config/EquipActor.h"
#include "game/config/GlobalConfig.h"
#include "game/config/Season.h"
#include "game/config/SecretRealm.h"
#include "game/config/Shop.h"
#include "game/config/Stage.h"
#include "game/config/StageType.h"
#include "game/config/Task.h"
#include "game/config/TaskConditionType.h"
#include "game/config/Wave.h"
#include "tests/game/TestTables.h"

namespace {
using testing::Contains;
using testing::HasSubstr;

// All tables exist and are empty, except for the settings of the game; a test fills those that it needs.
struct CheckTablesTest : testing::Test, TestTables {
  CheckTablesTest() {
    Content::Open(content.path);
    for (TableBase* table : TableBase::All()) Set(*table, std::vector<int>{});
    Set(Tables::TbGameConfig, std::vector<Config::GameConfig>(1));
  }
  TestFolder content;
};
}  // namespace

TEST_F(CheckTablesTest, UnknownNamesAreMistakes) {
  Set(Tables::TbActorBaseInfo,
      std::vector<Config::ActorBaseInfo>{
          {.ActorName = "Enemy_Nowhere", .HitSound = {"sfx_none"}, .ActorShowName = "Actor:None"}});
  Set(Tables::TbCardDataDetailSkill,
      std::vector<Config::CardDataDetail_Skill>{{.Id = 7, .RelateEffect = "Skill_None"}});
  std::vector<std::string> mistakes = CheckTables();
  for (const char* part :
       {"RelateEffect: there is no affix 'Skill_None'", "Enemy_Nowhere\": HitSound: there is no sound 'sfx_none'",
        "there is no text 'Actor:None'", "there is no object 'Enemy_Nowhere'"})
    EXPECT_THAT(mistakes, Contains(HasSubstr(part)));
}

TEST_F(CheckTablesTest, UpgradesOfSkillsWithoutACardAreMistakes) {
  Set(Tables::TbAffixBaseInfo, std::vector<Config::AffixBaseInfo>{
                                   {.AffixResName = "Skill_Sock"}, {.AffixResName = "Skill_Sock_3"}, {"Global_Sock"}});
  Set(Tables::TbCardDataDetailSkill,
      std::vector<Config::CardDataDetail_Skill>{{.Id = 7, .RelateEffect = "Skill_Sock"}});
  std::vector<std::string> mistakes = CheckTables();
  EXPECT_THAT(mistakes, Contains(HasSubstr("affix Skill_Sock_3: no row of TbCardDataDetailSkill has it")));
  for (const char* fine : {"affix Skill_Sock:", "affix Global_Sock:"})
    EXPECT_THAT(mistakes, Not(Contains(HasSubstr(fine))));
}

TEST_F(CheckTablesTest, ASkillThatHurtsNeedsItsCardForMoreDamage) {
  const auto affix = [](const char* name, const char* numbers) {
    return Config::AffixBaseInfo{.AffixResName = name, .AffixData = {{.CustomData = numbers}}};
  };
  Set(Tables::TbAffixBaseInfo, std::vector{affix("Skill_Sock", R"({"dmgRatio":1})"), affix("Skill_Light", "{}"),
                                           affix("Skill_Sock_1", R"({"dmgRatioTimes":0.8})")});
  Set(Tables::TbCardDataDetailSkill,
      std::vector<Config::CardDataDetail_Skill>{
          {.Id = 1, .IsBaseCard = true, .SkillName = "SkillSock", .RelateEffect = "Skill_Sock"},
          {.Id = 2, .SkillName = "SkillSock", .RelateEffect = "Skill_Sock_1"},
          {.Id = 3, .IsBaseCard = true, .SkillName = "SkillLight", .RelateEffect = "Skill_Light"}});
  for (const bool isEnabled : {false, true}) {
    Set(Tables::TbCardDataBase,
        std::vector<Config::CardDataBase>{
            {.Id = 1, .IsEnable = true}, {.Id = 2, .IsEnable = isEnabled}, {.Id = 3, .IsEnable = true}});
    const std::vector<std::string> mistakes = CheckTables();
    EXPECT_EQ(std::ranges::count(mistakes, "skill SkillSock: it does damage, but no enabled card adds to that"),
              !isEnabled);
    EXPECT_THAT(mistakes, Not(Contains(HasSubstr("SkillLight:"))));
  }
}

TEST_F(CheckTablesTest, DifferentCardsOfOneHandWithTheSamePictureAreMistakes) {
  using enum CardType;
  Set(Tables::TbCardDataBase,
      std::vector<Config::CardDataBase>{{.Id = 1, .CardName = "Sock", .CardIcon = "socks", .CardType = Skill},
                                        {.Id = 2, .CardName = "Sock", .CardIcon = "socks", .CardType = Skill},
                                        {.Id = 3, .CardName = "Socks", .CardIcon = "socks", .CardType = Relic},
                                        {.Id = 4, .CardName = "Bow", .CardIcon = "socks", .CardType = Building}});
  std::vector<std::string> mistakes = CheckTables();
  EXPECT_THAT(mistakes, Contains("card 3: a card with another name in the same hand shows socks, too"));
  for (const char* card : {"card 2: a card", "card 4: a card"}) EXPECT_THAT(mistakes, Not(Contains(HasSubstr(card))));
}

TEST_F(CheckTablesTest, GoalsOfStagesThatCannotBeReachedAreMistakes) {
  using enum TaskConditionType;
  Set(Tables::TbStageTask, std::vector<Config::StageTask>{{.TaskId = 1, .ConditionType = FirstClear},
                                                          {.TaskId = 2, .ConditionType = NoDeath},
                                                          {.TaskId = 3, .ConditionType = RequireMeleeWeapon},
                                                          {.TaskId = 4, .ConditionType = NormalStarCollect}});
  std::vector<std::string> mistakes = CheckTables();
  EXPECT_THAT(mistakes, Contains(HasSubstr("stage task 4: NormalStarCollect is not a goal")));
  for (const char* fine : {"FirstClear", "NoDeath", "RequireMeleeWeapon"})
    EXPECT_THAT(mistakes, Not(Contains(HasSubstr(fine))));
}

TEST_F(CheckTablesTest, MainAffixesOfPetsWithRolledValuesAreMistakes) {
  Set(Tables::TbPetBaseInfo,
      std::vector<Config::PetBaseInfo>{{.EquipName = "24100110", .MainAffixPool = {"pet_Sock"}}});
  Set(Tables::TbEquipAffixPool, std::vector<Config::EquipAffixPool>{
                                    {.PoolName = "pet_Sock", .AffixWeightList = {{"Fixed", 1, 1}, {"Global", 1, 1}}}});
  Set(Tables::TbAffixBaseInfo,
      std::vector<Config::AffixBaseInfo>{
          {.AffixResName = "Fixed", .AffixData = {{.RelateSkill = "EffectAttribute"}}},
          {.AffixResName = "Global", .AffixData = {{.RelateSkill = "GlobalSkill", .TriggeredResName = {"Rolled"}}}},
          {.AffixResName = "Rolled", .AffixData = {{.RelateSkill = "CalcAttribute"}}}});
  std::vector<std::string> mistakes = CheckTables();
  EXPECT_THAT(mistakes, Contains(HasSubstr("so Global would do nothing")));
  EXPECT_THAT(mistakes, Not(Contains(HasSubstr("so Fixed would"))));
}

TEST_F(CheckTablesTest, WrongNumbersAreMistakes) {
  Set(Tables::TbPackageReformRes,
      std::vector<Config::PackageReformRes>{{.Id = 1, .RewardResList = {{7, 5}}, .Limit = -1},
                                            {.Id = 2, .RewardResList = {{7, -5}}}});
  Set(Tables::TbIapProduct, std::vector<Config::IapProduct>{{.ProductId = "pass", .Price = -6}});
  Set(Tables::TbSecretStageStar,
      std::vector<Config::SecretStageStar>{{.Chapter = 1, .Id = 1}, {.Chapter = 1, .Id = 2}, {.Chapter = 1, .Id = 4}});
  Set(Tables::TbSecretStageDifficulty, std::vector<Config::SecretStageDifficulty>{{.Chapter = 1, .Id = 2}});
  Set(Tables::TbHeroBattleExp, std::vector<Config::HeroBattleExp>{{.Level = 2}, {.Level = 3}});
  Set(Tables::TbStageData, std::vector<Config::StageData>{{.Chapter = 7, .Id = 3, .StageType = StageType::Normal}});
  std::vector<std::string> mistakes = CheckTables();
  for (const char* part :
       {"packagereformres 2: Count cannot be -5", "packagereformres 2 gives nothing", "Price cannot be -6",
        "secretstagestar 1, 4: there is no row for the step before",
        "secretstagedifficulty 1, 2: there is no row for the step before", "stage 7-3 Normal would never open"})
    EXPECT_THAT(mistakes, Contains(HasSubstr(part)));
  for (const char* part : {"packagereformres 1", "secretstagestar 1, 2", "herobattleexp"})
    EXPECT_THAT(mistakes, Not(Contains(HasSubstr(part))));
}

TEST_F(CheckTablesTest, OverlappingSeasonsAreMistakes) {
  Set(Tables::TbActivityInfo, std::vector<Config::ActivityInfo>{
                                  {.Mode = "tower", .ActivityId = 1, .StartTime = 0, .ProduceEnd = 5, .EndTime = 9},
                                  {.Mode = "tower", .ActivityId = 2, .StartTime = 8, .ProduceEnd = 9, .EndTime = 12}});
  EXPECT_THAT(CheckTables(), Contains("tower season 2 overlaps the one before it"));
}

TEST_F(CheckTablesTest, EveryLockCanBeOpenedAndLocksSomething) {
  using Lock = FeatureLockType;
  constexpr auto Use = FeatureLockPhaseType::Usability;
  Set(Tables::TbStageData, std::vector<Config::StageData>{{.Chapter = 2, .Id = 1, .StageType = StageType::Hard}});
  const std::string stage = R"({"chapterNo": 2, "stageNo": 1, "stageType": "Hard"})";
  Set(Tables::TbUnlockConfig, std::vector<Config::UnlockConfig>{
                                  {"sound1", "petSystem", Use, {Lock::StageUnlock, stage}},
                                  {"sound2", "chapter_12", Use, {Lock::StarUnlock, R"({"star": 5})"}},
                                  {"twice", "petSystem", Use, {Lock::DefaultUnlock}},
                                  {"nobodyAsks", "petsSystem", Use, {Lock::DefaultUnlock}},
                                  {"noStage", "nest_1", Use, {Lock::EnterStage, R"({"chapterNo": 3})"}},
                                  {"noCard", "nest_2", Use, {Lock::VipFeature, R"({"VipFeatureKey": "nest"})"}},
                                  {"noJson", "nest_3", Use, {Lock::StarUnlock, "5"}},
                                  {"neverSeen", "nest_3", FeatureLockPhaseType::Visibility, {Lock::DefaultUnlock}}});
  std::vector<std::string> mistakes = CheckTables();
  for (const char* phase : {"twice", "nobodyAsks", "noStage", "noCard", "noJson", "neverSeen"})
    EXPECT_THAT(mistakes, Contains(HasSubstr(std::string("unlock ") + phase)));
  EXPECT_THAT(mistakes, Not(Contains(HasSubstr("unlock sound"))));
}

TEST_F(CheckTablesTest, WavesLandWhereTheirStageHasAPlace) {
  content.Write("Stage_1.tree", "- light\n- LevelDesign\n  - North\n");
  Content::Open(content.path);
  Set(Tables::TbStageData,
      std::vector<Config::StageData>{{.Chapter = 98, .WaveDetail = "waves", .StageSceneName = "Stage_1"}});
  Set(Tables::TbWaveDetailData,
      std::vector<Config::WaveDetailData>{
          {.Id = "waves", .Wave = {{.WaveData = {{.BornPoint = "North"}, {.BornPoint = "Nord"}}}}}});
  std::vector<std::string> mistakes = CheckTables();
  EXPECT_THAT(mistakes, Contains(HasSubstr("there is no place 'Nord'")));
  EXPECT_THAT(mistakes, Not(Contains(HasSubstr("there is no place 'North'"))));
}

TEST_F(CheckTablesTest, EveryStageHasItsPlaceOnTheIsland) {
  content.Write("MainMap.tree",
                "- first\n  MainMapBattlePoint chapter=7 level=1\n- third\n  MainMapBattlePoint chapter=7 level=3\n");
  content.Write("MainMapFirst.tree", "- first\n  MainMapBattlePoint chapter=1 level=1\n");
  Content::Open(content.path);
  Set(Tables::TbStageData, std::vector<Config::StageData>{{.Chapter = 1, .Id = 1, .StageType = StageType::Normal},
                                                          {.Chapter = 1, .Id = 2, .StageType = StageType::Normal},
                                                          {.Chapter = 7, .Id = 1, .StageType = StageType::Normal},
                                                          {.Chapter = 7, .Id = 2, .StageType = StageType::Normal}});
  std::vector<std::string> mistakes = CheckTables();
  EXPECT_THAT(mistakes, Contains("MainMap.tree: stage 7-2 needs a HubStagePoint"));
  EXPECT_THAT(mistakes, Contains("MainMap.tree: there is no stage 7-3 for its HubStagePoint"));
  EXPECT_THAT(mistakes, Contains("MainMapFirst.tree: stage 1-2 needs a HubStagePoint"));
  for (const char* fine : {"MainMap.tree: stage 7-1", "MainMapFirst.tree: stage 1-1", "MainMapFirst.tree: stage 7"})
    EXPECT_THAT(mistakes, Not(Contains(HasSubstr(fine))));
}
