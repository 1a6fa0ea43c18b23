// A player's day in short: something changes in each part of the profile, the game ends, and all of it is there again.
#include "game/config/AttributeType.h"
#include "game/config/ResType.h"
#include "game/config/TaskConditionType.h"
#include "game/player/GameData.h"
#include "tests/Folders.h"
#include "tests/game/player/SaveFixture.h"

namespace {
struct Change {
  const char* object;  // its key in the save document
  void (*make)(GameData&);
  bool (*holds)(GameData&);
};
const Change Changes[] = {
    {"progress", [](GameData& p) { p.progressData.AddData(TaskConditionType::TotalKill, 41); },
     [](GameData& p) { return p.progressData.GetData(TaskConditionType::TotalKill) == 41; }},
    {"task", [](GameData& p) { p.taskData.UpdateDailyTaskProgress(TaskConditionType::StageTrapKill, 7); },
     [](GameData& p) { return p.taskData.dailyTaskStatus.Get(TaskConditionType::StageTrapKill).CurrentProgress == 7; }},
    {"actData", [](GameData& p) { p.activityData.AddGiftCount("endless", 3, 2); },
     [](GameData& p) { return p.activityData.GetGiftCount("endless", 3) == 2; }},
    {"base", [](GameData& p) { p.baseData.SetShortcutReward(true); },
     [](GameData& p) { return p.baseData.IsGetShortcutReward; }},
    {"bag", [](GameData& p) { p.bagData.EquipItem(p.bagData.CreateEquipByItemId(21200220, ItemSource::Draw)); },
     [](GameData& p) {
       return p.bagData.GetCurrentWeaponData() && p.bagData.GetCurrentWeaponData()->refItemId == 21200220;
     }},
    {"stage", [](GameData& p) { p.stageData.StageWin(1, 1, StageType::Normal); },
     [](GameData& p) { return p.stageData.IsFinishGuideStage(); }},
    {"res", [](GameData& p) { p.resData.AddRes(ResType::Screw, 123); },
     [](GameData& p) { return p.resData.resGetDict.Get(ResType::Screw) >= 123; }},
    {"skin", [](GameData& p) { p.skinData.UnlockSkin(1300001, true); },
     [](GameData& p) { return p.skinData.IsUnlock(1300001) && p.skinData.HasAnyNewSkin(); }},
    {"talent", [](GameData& p) { p.talentData.BuyTalent(113); },
     [](GameData& p) { return p.talentData.IsTalentBought(113); }},
    {"unlock", [](GameData& p) { p.unlockData.SetFeatureOld("equipSystem"); },
     [](GameData& p) { return p.unlockData.IsUseUnlock("equipSystem") && !p.unlockData.IsNewFeature("equipSystem"); }},
    {"gacha", [](GameData& p) { p.gachaData.DrawOnce(p.gachaData.GetEnableDrawPool().at(0)); },
     [](GameData& p) { return p.gachaData.TotalDrawCount == 1; }},
    {"towerUpgrade", [](GameData& p) { p.towerData.UpgradeAttrLevel(AttributeType::atk); },
     [](GameData& p) { return p.towerData.GetAttrLevel(AttributeType::atk) == 2; }},
    {"battlePass", [](GameData& p) { p.battlePassData.UnlockPassVip1(); },
     [](GameData& p) { return p.battlePassData.GetCurrenBattlePassDetailData()->isUnlockVip1; }},
    {"purchase", [](GameData&) { PurchaseData::HandleReissueByProductId("s.remove_ads", 1, false, "trade-1"); },
     [](GameData& p) { return p.purchaseData.IsRemoveAds() && p.purchaseData.DeliveredTrades.Contains("trade-1"); }},
    {"rewardVideo", [](GameData& p) { p.rewardVideoData.UseRewardVideo("draw_wish"); },
     [](GameData& p) { return p.rewardVideoData.totalUseCount.Get("draw_wish") == 1; }},
    {"guide",
     [](GameData& p) {
       p.tutorialData.finishedConditionGuides.push_back("Chest");
       p.tutorialData.SaveData();
     },
     [](GameData& p) { return p.tutorialData.finishedConditionGuides == std::vector<std::string>{"Chest"}; }},
    {"energy", [](GameData& p) { p.energyData.CostEnergy(5); },
     [](GameData& p) { return p.energyData.lastLogoutTime > 0; }},
    {"monthly", [](GameData& p) { p.monthlyCardData.ActivateOrExtendCard(101); },
     [](GameData& p) { return p.monthlyCardData.IsCardActive(101); }},
    {"vipFeature", [](GameData& p) { p.playerFeatureData.AddFeature("hatch_speed", "102"); },
     [](GameData& p) { return p.playerFeatureData.HasFeature("hatch_speed"); }},
    {"openingGift", [](GameData& p) { p.openingGiftData.OnPurchaseSuccess(1); },
     [](GameData& p) { return p.openingGiftData.IsPackagePurchased(1); }},
    {"leaderboard", [](GameData& p) { p.leaderboardData.MigrateSeasonData("endless", 4); },
     [](GameData& p) { return p.leaderboardData.GetHistoricalSeasonData("endless", 4) != nullptr; }},
    {"battle", [](GameData& p) { p.unfinishedBattleData.Set(BattleSnapshot{.Equipment = {21200220}}); },
     [](GameData& p) { return p.unfinishedBattleData.Battle && p.unfinishedBattleData.Battle->Equipment.size() == 1; }},
};
}  // namespace

struct WholeProfile : SaveFixture {
  WholeProfile() { ConfigSystem::Open(TableFolder); }
};

TEST_F(WholeProfile, IsThereAgainAfterQuitting) {
  Profile();
  RunFrames(200);  // what each start adds
  for (const Change& change : Changes) {
    EXPECT_FALSE(change.holds(Profile())) << change.object;
    change.make(Profile());
    EXPECT_TRUE(change.holds(Profile())) << change.object;
  }
  Quit();
  Start();
  for (const Change& change : Changes) EXPECT_TRUE(change.holds(Profile())) << change.object;
}
