#include "base/Format.h"
#include "framework/Localization.h"
#include "tests/game/battle/BattleFixture.h"

namespace {
struct OverlaysTest : BattleFixture {
  OverlaysTest() {
    content.Write("EmojiBar.tree", "- EmojiBar\n  EntityEmoji view=view\n  - view\n");
    content.Write("ReviveBar.tree",
                  "- ReviveBar\n  EntityReviveBar view=view reviveText=view\n  - view\n    WorldText\n");
    content.Write("StageTrapTimeBar.tree",
                  "- StageTrapTimeBar\n  EntityStageTrapTimeBar view=view fillImage=view timeCountText=view\n"
                  "  - view\n    WorldBar\n    WorldText\n");
    Content::Open(content.path);
  }
  static bool IsSeen(const ActorOverlay& overlay) { return overlay.view->IsActive(); }
  EntityHpBar& BarOf(std::string_view name) {
    EntityTargetable& actor = Show(name);
    RunFrames(2);
    return *actor.hpBar;
  }
};
}  // namespace

TEST_F(OverlaysTest, AnEnemysHealthIsSeenForTwoSecondsAndADamagedTowersUntilItIsWhole) {
  EntityHpBar &enemy = BarOf("Enemy"), &tower = BarOf("Tower");
  EXPECT_FALSE(IsSeen(enemy) || IsSeen(tower));
  enemy.UpdateHp(0.1f);
  tower.UpdateHp(0.5f);
  RunSeconds(0.5);
  EXPECT_GT(enemy.fillImage->trail, 0.2f);
  RunSeconds(1.4);
  EXPECT_TRUE(IsSeen(enemy) && IsSeen(tower));
  EXPECT_EQ(enemy.fillImage->trail, 0.1f);
  RunSeconds(0.2);
  EXPECT_FALSE(IsSeen(enemy));
  EXPECT_TRUE(IsSeen(tower));
  tower.UpdateHp(1);
  RunSeconds(2.1);
  EXPECT_FALSE(IsSeen(tower));
}

TEST_F(OverlaysTest, AHealthBarStaysVisibleWhileTheHeroAimsAtItsActor) {
  EntityHpBar& enemy = BarOf("Enemy");
  enemy.UpdateHp(0.5f);
  RunSeconds(1);
  enemy.LockByPlayer();
  RunSeconds(5);
  EXPECT_TRUE(IsSeen(enemy));
  enemy.UnlockByPlayer();
  RunSeconds(0.9);  // of the second that was left: the countdown stood still
  EXPECT_TRUE(IsSeen(enemy));
  RunSeconds(0.2);
  EXPECT_FALSE(IsSeen(enemy));
}

TEST_F(OverlaysTest, TheReviveCountdownRoundsUpAndNeverGoesBelowZero) {
  EntityTargetable& hero = Show("Hero");
  Ref<EntityReviveBar> bar;
  EntityReviveBar::CreateReviveBar(hero, 3, [&](EntityReviveBar& b) { bar = &b; });
  RunFrames(1);
  bar->Show(2.4f);
  EXPECT_EQ(bar->reviveText->text, FormatText(Localization::GetString("RiviveBar:Countdown"), 3));
  RunSeconds(6);
  EXPECT_EQ(bar->reviveText->text, FormatText(Localization::GetString("RiviveBar:Countdown"), 0));
  bar->Hide();
  EXPECT_FALSE(IsSeen(*bar));
  EntityModule::HideEntity(hero);
  bar->Show(1);
  EXPECT_FALSE(IsSeen(*bar));
}

TEST_F(OverlaysTest, AnEmojiHidesItselfAndNeverAppearsForAHiddenActor) {
  EntityTargetable& hero = Show("Hero");
  Ref<EntityEmoji> emoji;
  const auto keep = [&](EntityEmoji& e) { emoji = &e, e.Show(0.5f); };
  EntityEmoji::CreateEmoji(hero, 3, "EmojiBar", keep);
  RunSeconds(0.4);
  ASSERT_TRUE(emoji && IsSeen(*emoji));
  RunSeconds(0.2);
  EXPECT_FALSE(emoji);
  EntityEmoji::CreateEmoji(hero, 3, "EmojiBar", keep);
  EntityModule::HideEntity(hero);
  RunFrames(2);
  EXPECT_FALSE(emoji);
  EXPECT_TRUE(World::FindAll<EntityEmoji>().empty());
}

TEST_F(OverlaysTest, ATrapShowsItsRechargeDuringWaves) {
  static StageTrapCharge charge;
  const auto given = StageTrapChargeOf.Get();
  StageTrapChargeOf.Set([](EntityTargetable&) { return charge; });
  charge = {7.5f, 10, true};
  Ref<EntityStageTrapTimeBar> bar;
  EntityStageTrapTimeBar::CreateTimeBar(Show("Tower"), 3, [&](EntityStageTrapTimeBar& b) { bar = &b; });
  RunFrames(2);
  EXPECT_FALSE(IsSeen(*bar));
  charge.isBusy = false;
  RunFrames(1);
  EXPECT_TRUE(IsSeen(*bar));
  EXPECT_EQ(bar->timeCountText->text, "8");
  charge.left = 5;
  RunSeconds(0.9);
  EXPECT_EQ(bar->fillImage->fill, 0.5f);
  EXPECT_EQ(bar->timeCountText->text, "8");  // the number changes once a second
  RunSeconds(0.2);
  EXPECT_EQ(bar->timeCountText->text, "5");
  battle.BattleStatusType = BattleStatusType::Prepare;
  RunFrames(1);
  EXPECT_FALSE(IsSeen(*bar));
  StageTrapChargeOf.Set(given);
}
