// A player's day in short: something changes in each part of the profile, the game ends, and all of it is there again.
#include "game/config/AttributeType.h"
#include "game/config/ResType.h"
#include "game/config/TaskConditionType.h"
#include "game/player/DataObjects.h"
#include "game/player/GameData.h"
#include "tests/Folders.h"
#include "tests/game/player/SaveFixture.h"

namespace {
struct Change {
  const char* object;  // its key in the save document
  void (*make)(DataObjects&);
  bool (*holds)(DataObjects&);
};
const Change Changes[] = {
    {"progress", [](DataObjects& p) { p.progressData.AddData(TaskConditionType::TotalKill, 41); },
     [](DataObjects& p) { return p.progressData.GetData(TaskConditionType::TotalKill) == 41; }},
    {"task", [](DataObjects& p) { p.taskData.UpdateDailyTaskProgress(TaskConditionType::StageTrapKill, 7); },
     [](DataObjects& p) {
       return p.taskData.dailyTaskStatus.Get(TaskConditionType::StageTrapKill).CurrentProgress == 7;
     }},
    {"actData", [](DataObjects& p) { p.activityData.AddGiftCount("endless", 3, 2); },
     [](DataObjects& p) { return p.activityData.GetGiftCount("endless", 3) == 2; }},
    {"base", [](DataObjects& p) { p.baseData.SetShortcutReward(true); },
     [](DataObjects& p) { return p.baseData.IsGetShortcutReward; }},
    {"bag", [](DataObjects& p) { p.bagData.EquipItem(p.bagData.CreateEquipByItemId(21200220, ItemSource::Draw)); },
     [](DataObjects& p) {
       return p.bagData.GetCurrentWeaponData() && p.bagData.GetCurrentWeaponData()->refItemId == 21200220;
     }},
    {"stage", [](DataObjects& p) { p.stageData.StageWin(1, 1, StageType::Normal); },
     [](DataObjects& p) { return p.stageData.IsFinishGuideStage(); }},
    {"res", [](DataObjects& p) { p.resData.AddRes(ResType::Screw, 123); },
     [](DataObjects& p) { return p.resData.resGetDict.Get(ResType::Screw) >= 123; }},
    {"skin", [](DataObjects& p) { p.skinData.UnlockSkin(1300001, true); },
     [](DataObjects& p) { return p.skinData.IsUnlock(1300001) && p.skinData.HasAnyNewSkin(); }},
    {"talent", [](DataObjects& p) { p.talentData.BuyTalent(113); },
     [](DataObjects& p) { return p.talentData.IsTalentBought(113); }},
    {"unlock", [](DataObjects& p) { p.unlockData.SetFeatureOld("equipSystem"); },
     [](DataObjects& p) {
       return p.unlockData.IsUseUnlock("equipSystem") && !p.unlockData.IsNewFeature("equipSystem");
     }},
    {"gacha", [](DataObjects& p) { p.gachaData.DrawOnce(p.gachaData.GetEnableDrawPool().at(0)); },
     [](DataObjects& p) { return p.gachaData.TotalDrawCount == 1; }},
    {"towerUpgrade", [](DataObjects& p) { p.towerData.UpgradeAttrLevel(AttributeType::atk); },
     [](DataObjects& p) { return p.towerData.GetAttrLevel(AttributeType::atk) == 2; }},
    {"battlePass", [](DataObjects& p) { p.battlePassData.UnlockPassVip1(); },
     [](DataObjects& p) { return p.battlePassData.GetCurrenBattlePassDetailData()->isUnlockVip1; }},
    {"purchase", [](DataObjects&) { PurchaseData::HandleReissueByProductId("s.remove_ads", 1, false, "trade-1"); },
     [](DataObjects& p) { return p.purchaseData.IsRemoveAds() && p.purchaseData.DeliveredTrades.Contains("trade-1"); }},
    {"rewardVideo", [](DataObjects& p) { p.rewardVideoData.UseRewardVideo("draw_wish"); },
     [](DataObjects& p) { return p.rewardVideoData.totalUseCount.Get("draw_wish") == 1; }},
    {"guide",
     [](DataObjects& p) {
       p.tutorialData.finishedConditionGuides.push_back("Chest");
       p.tutorialData.SaveData();
     },
     [](DataObjects& p) { return p.tutorialData.finishedConditionGuides == std::vector<std::string>{"Chest"}; }},
    {"energy", [](DataObjects& p) { p.energyData.CostEnergy(5); },
     [](DataObjects& p) { return p.energyData.lastLogoutTime > 0; }},
    {"monthly", [](DataObjects& p) { p.monthlyCardData.ActivateOrExtendCard(101); },
     [](DataObjects& p) { return p.monthlyCardData.IsCardActive(101); }},
    {"vipFeature", [](DataObjects& p) { p.playerFeatureData.AddFeature("hatch_speed", "102"); },
     [](DataObjects& p) { return p.playerFeatureData.HasFeature("hatch_speed"); }},
    {"openingGift", [](DataObjects& p) { p.openingGiftData.OnPurchaseSuccess(1); },
     [](DataObjects& p) { return p.openingGiftData.IsPackagePurchased(1); }},
    {"leaderboard", [](DataObjects& p) { p.leaderboardData.MigrateSeasonData("endless", 4); },
     [](DataObjects& p) { return p.leaderboardData.GetHistoricalSeasonData("endless", 4) != nullptr; }},
    {"battle", [](DataObjects& p) { p.unfinishedBattleData.Set(BattleSnapshot{.Equipment = {21200220}}); },
     [](DataObjects& p) {
       return p.unfinishedBattleData.Battle && p.unfinishedBattleData.Battle->Equipment.size() == 1;
     }},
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
