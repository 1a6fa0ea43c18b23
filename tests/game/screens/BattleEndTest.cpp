#include "BattleScreenFixture.h"
#include "base/Time.h"
#include "engine/visual/Camera.h"
#include "engine/visual/Daylight.h"
#include "framework/Localization.h"
#include "game/battle/entity/DamageInfo.h"
#include "game/common/GameEvents.h"
#include "game/config/ResType.h"
#include "game/config/StageType.h"
#include "game/config/Task.h"
#include "game/config/TaskConditionType.h"
#include "game/player/StageData.h"

struct BattleEndTest : BattleScreenFixture {
  // Goals of this battle, whatever the tables choose for its stage.
  static void SetGoals(const std::vector<TaskConditionType>& goals) {
    std::vector<GameTaskStatus>& tasks = Stages().GetStageStatus({1, 2, StageType::Normal})->StageTask;
    for (size_t i = 0; i < goals.size(); i++)
      tasks.at(i).taskId =
          std::ranges::find(Tables::TbStageTask.DataList(), goals[i], &Config::StageTask::ConditionType)->TaskId;
  }
};

TEST_F(BattleEndTest, WhatLiesOnTheFieldIsFoundOnceTheWaveIsOver) {
  CreateLootRes(ResType::Screw, 3, {0, 0, 20});
  Seconds(0.1);
  for (const auto& [status, found] : {std::pair{BattleStatusType::InBattle, 0}, {BattleStatusType::Prepare, 3}}) {
    control->BattleStatusType = status;
    EXPECT_EQ(control->TakeLoot().resources.Get(ResData::GetItemId(ResType::Screw)), found);
  }
}

TEST_F(BattleEndTest, LootIsGivenOnceAndTheWayHomeOpens) {
  BagData& bag = Profile().bagData;
  const size_t before = bag.equipDataList.size();
  const int screws = Profile().resData.GetRes(ResType::Screw);
  Run().LootItemIdList = {21200220, 21100110};
  Run().LootResDict[ResData::GetItemId(ResType::Screw)] = 7;
  Windows::Show("UIPackUpPanel");
  Seconds(0.1);
  EXPECT_TRUE(Time.paused);
  EXPECT_EQ(bag.equipDataList.size(), before + 2);
  EXPECT_EQ(Profile().resData.GetRes(ResType::Screw), screws + 7);
  EXPECT_EQ(bag.equipDataList[before].source, ItemSource::Loot);

  Seconds(1);
  EXPECT_EQ(At("UIPackUpPanel/SpoilLayer/SpoilPanel/ItemList/ItemScrollView/Viewport/m_itemContent").Children().size(),
            2u);
  int ways = 0;
  auto home = IBattleLogicEvent::BackToMainMap.Add([&] { ways++; });
  Tap("UIPackUpPanel/safeTop/ContinueRoot/m_btnContinue");
  Tap("UIPackUpPanel/safeTop/ContinueRoot/m_btnContinue");
  Seconds(0.1);
  EXPECT_EQ(ways, 1);

  Windows::Close("UIPackUpPanel");
  EXPECT_FALSE(Time.paused);
  Windows::Show("UIPackUpPanel");
  Seconds(0.1);
  EXPECT_EQ(bag.equipDataList.size(), before + 2);
}

TEST_F(BattleEndTest, GivingUpLosesTheBattleOnceAndTimeGoesOn) {
  BuildCamp();
  ASSERT_TRUE(control->baseCamp);
  Windows::Show("UIBattlePausePanel");
  Seconds(0.5);
  EXPECT_TRUE(Time.paused);
  Tap("UIBattlePausePanel/ani/giveUp_button/m_btnGiveUp");
  Seconds(0.6);
  EXPECT_EQ(World::Find("UIBattlePausePanel"), nullptr);
  Seconds(0.1);
  EXPECT_FALSE(Time.paused);
  EXPECT_TRUE(Run().IsBattleFinish && !Run().IsGameWin);
  EXPECT_FALSE(control->baseCamp);  // the lamp goes out
  Seconds(4);
  EXPECT_TRUE(IsOpen("UIGameoverPanel"));
}

TEST_F(BattleEndTest, TheLightFadesWithTheWavesAndGoesOutWithTheLamp) {
  BuildCamp();
  const auto& light = static_cast<const Daylight&>(*World::Running<Daylight>().front());
  const float first = light.sun.x;
  Run().CurrentWave = Run().TotalWave;
  ::BattleWaveStart.Send();
  Seconds(5);
  const float last = light.sun.x;
  EXPECT_LT(last, first);
  EXPECT_TRUE(light.areLampsLit);
  const size_t lamps = World::Running<LightPool>().size();
  EXPECT_GT(lamps, 1u);
  control->baseCamp->DirectDead();
  Seconds(1.5);
  EXPECT_LT(light.sun.x, last / 2);
  ASSERT_EQ(World::Running<LightPool>().size(), 1u);
  EXPECT_EQ(World::Running<LightPool>()[0]->GetNode().GetInParents<EntityTargetable>(), control->Hero());
}

TEST_F(BattleEndTest, TheWayHomeOpensWhateverCannotBeShown) {
  Run().LootResDict[ResData::GetItemId(ResType::Screw)] = 7;
  TestFolder folder;
  folder.Write("row.tree", "- UIWidgetPickupRes\n");
  Content::Replace("UIWidgetPickupRes", folder.path + "/row.tree");
  for (const char* window : {"UIGameoverPanel", "UIPackUpPanel"}) {
    Show(window);
    EXPECT_TRUE(IsOpen(window)) << window;
  }
}

TEST_F(BattleEndTest, AResumedBattleCanBePausedAgainAtOnce) {
  Windows::Show("UIBattlePausePanel");
  Seconds(0.5);
  Tap("UIBattlePausePanel/ani/resumeGame_button/m_btnResume");
  EXPECT_FALSE(Time.paused);
  Tap("UIExperienceBar/safeTop/m_btnPause");
  Seconds(1);
  EXPECT_TRUE(IsOpen("UIBattlePausePanel"));
  EXPECT_TRUE(Time.paused);
}

TEST_F(BattleEndTest, LongGoalsFitOnTheirPlate) {
  SetGoals({TaskConditionType::FirstClear, TaskConditionType::NoDeath, TaskConditionType::RequireAllMineLv3});
  Windows::Close("UIExperienceBar");
  Seconds(0.1);
  Localization::SetLanguage(Language::Japanese);
  Windows::Show("UIExperienceBar");
  Seconds(1);
  Label& label = *At("UIExperienceBar/safeTop/m_goQuestLayer/m_itemTask3/m_tmpTaskName").Get<Label>();
  const float width = label.SizeWithin({}).x, room = label.GetRect().LaidRect().w;
  const float plate = RectTransform::Of(At("UIExperienceBar/safeTop/m_goQuestLayer/m_btnMaskClick")).LaidRect().w;
  const float seen = RectTransform::Of(At("UIExperienceBar/safeTop/m_goQuestLayer")).LaidRect().w;
  Localization::SetLanguage(Language::ChineseSimplified);
  EXPECT_LE(width, room);  // in one line
  EXPECT_LT(width, plate);
  EXPECT_LE(plate, seen);
}

TEST_F(BattleEndTest, HitsOnTheLampWarnUntilTheBattleIsLost) {
  BuildCamp();
  control->BattleStatusType = BattleStatusType::InBattle;
  for (const bool isLost : {false, true}) {
    if (isLost) control->BattleLose();
    auto hit = DamageInfo::Create(nullptr, control->baseCamp.Get());
    hit->Damage = 1;
    control->baseCamp->TakeDamage(std::move(hit));
    Seconds(0.1);
    EXPECT_EQ(IsOpen("UIBaseWarning"), !isLost);
    Seconds(2.5);
  }
}

TEST_F(BattleEndTest, TheWarningStaysForItsWholeTimeAfterAPause) {
  Windows::Show("UIBaseWarning");
  Seconds(1);
  Time.paused = true;
  Seconds(2);
  Time.paused = false;
  EXPECT_TRUE(IsOpen("UIBaseWarning"));
  Seconds(0.7);
  EXPECT_FALSE(IsOpen("UIBaseWarning"));
}

TEST_F(BattleEndTest, TheWarningLeavesTheLampFree) {
  BuildCamp();
  control->BattleStatusType = BattleStatusType::InBattle;
  EntityTargetable& lamp = *control->baseCamp;
  const Vec3 place = lamp.GetNode().WorldPosition();
  for (const float aside : {-7.f, 0.f, 7.f}) {  // the camera follows the hero
    control->Hero()->GetNode().SetWorldPosition(place + Vec3{0, 0, aside});
    Seconds(3);
    auto hit = DamageInfo::Create(nullptr, &lamp);
    hit->Damage = lamp.maxHp / 10;
    lamp.TakeDamage(std::move(hit));
    Seconds(0.05);
    const float start = RectTransform::Of(At("UIBaseWarning/Animation")).ScreenRect().Center().y;
    Seconds(0.45);
    const Rect warning = RectTransform::Of(At("UIBaseWarning/Animation")).ScreenRect();
    EXPECT_NEAR(warning.Center().y, start, 5);
    const float foot = Camera::Main()->ToScreen(place).y, top = Camera::Main()->ToScreen(place + Vec3{0, 4, 0}).y;
    EXPECT_TRUE(foot < warning.y || top > warning.Bottom()) << aside << ": " << top << " to " << foot;
  }
}
