// Attention marks: each is shown exactly while something waits behind it, also in windows that stay open.
#include <set>

#include "ScreenFixture.h"
#include "game/config/Growth.h"
#include "game/config/Item.h"
#include "game/config/ResType.h"
#include "game/config/StageType.h"
#include "game/player/StageData.h"
#include "ui/Graphics.h"

namespace {
using Marks = std::set<std::string>;

struct MarksTest : ScreenFixture {
  MarksTest() {
    StartUp();
    Tutorial().TestFinishAll();
    for (int chapter : {1, 2, 3, 4})
      for (int stage : {1, 2, 3})
        Stages().SetStageState(chapter, stage, StageType::Normal, StageState::Finished, false);
    Unlocks().CheckUnlockByStage();
    Unlocks().newFeatureList.clear();
    Bag().GetNestData(4)->StartHatchingEgg(Bag().CreateEquipByItemId(24100120, ItemSource::Default));
  }
  static Marks Shown() {
    Marks marks;
    for (const Box* box : World::FindAll<Box>())
      if (box->style.name == "attention") marks.insert(box->GetNode().Path());
    return marks;
  }
  static void OpenAnew(std::initializer_list<const char*> windows) {
    Windows::CloseAll();
    RunFrames();
    for (const char* window : windows) Windows::Show(window);
    Seconds(1);
  }
  static bool Holds(const Node& window, std::string_view end) {
    if (!window.IsActive()) return false;
    return window.Path().ends_with(end) ||
           std::ranges::any_of(window.Children(), [&](const auto& child) { return Holds(*child, end); });
  }
};

template <class Statuses>
void Finish(Statuses& tasks) {
  for (auto& [id, status] : tasks) status.isFinished = true;
}
void SetRes(ResType type, int count) {
  Resources().ClearRes(type);
  Resources().AddRes(type, count);
}
void SetInvitations(int count) {
  using enum ResType;
  for (ResType type :
       {ActivityTicket_InfiniteBullet, ActivityTicket_CastleDefense, ActivityTicket_NoEscape, ActivityTicket_JumpJoy})
    SetRes(type, count);
}
void TakeTasks() {
  TaskData& tasks = Tasks();
  tasks.CollectDailyTaskRewards(tasks.GetAllCanCollectDailyTaskList());
  tasks.CollectWeeklyTaskRewards(tasks.GetAllCanCollectWeeklyTaskList());
  tasks.CollectDailyProgressChests(tasks.GetCollectableDailyChestList());
  tasks.CollectWeeklyProgressChests(tasks.GetCollectableWeeklyChestList());
  for (int goal : tasks.GetDisplayAchievementList()) tasks.CollectAchievementTask(goal);
}

// What happens to the player, in order. Each event adds or removes marks.
const struct {
  const char* what;
  void (*happens)();
} Events[] = {
    {"nails are found", [] { SetRes(ResType::Hammer, 500); }},
    {"nails are spent", [] { SetRes(ResType::Hammer, 0); }},
    {"an egg hatches in a nest without its card", [] { Calendar::Skip({2 * TimeSpan::PerHour}); }},
    {"its pet is taken", [] { Bag().GetNestData(4)->StopHatchingEgg(); }},
    {"wishes are used up",
     [] {
       for (const char* type : {"start", "wish"}) {
         GachaPoolTypeData& draws = Gacha().GetGachaPoolTypeData(type);
         draws.useFreeCount = draws.useVideoCount = 2;
       }
       Gacha().SaveData();
     }},
    {"cocoa is drunk", [] { SetRes(ResType::Energy, 100); }},
    {"cocoa comes back", [] { SetRes(ResType::Energy, 160); }},
    {"no invitation is left", [] { SetInvitations(0); }},
    {"all tasks are taken", TakeTasks},
    {"tasks of the week are done",
     [] {
       Finish(Tasks().weeklyTaskStatus);
       Tasks().SaveData();
     }},
    {"and taken", TakeTasks},
    {"the pass rises", [] { Resources().AddRes(ResType::ExpBattlePass, 300); }},
    {"its rewards are taken", [] { BattlePass().CollectAllAvailableRewards(); }},
    {"the cards' gifts are taken",
     [] {
       for (const char* source : {"Vip", "Gift"})
         for (PlayerMonthlyCardInfo* card : MonthlyCards().GetClaimableCards(source))
           MonthlyCards().MarkCardAsClaimedToday(card);
     }},
    {"an opening gift is bought", [] { OpeningGifts().OnPurchaseSuccess(2); }},
    {"and unwrapped", [] { OpeningGifts().ClaimDayRewardAsync(2, 1); }},
    {"marbles and stamps are won",
     [] {
       for (ResType type : {ResType::EndlessGotchaCoin, ResType::EndlessExchangeCoin}) SetRes(type, 100);
     }},
    {"the season's gift is taken", [] { Activities().AddGiftCount("endless", 1, 5); }},
    {"marbles and stamps are spent",
     [] {
       for (ResType type : {ResType::EndlessGotchaCoin, ResType::EndlessExchangeCoin}) SetRes(type, 0);
     }},
    {"the season's tasks are done",
     [] {
       Finish(Activities().GetCurrentRuntimeInfo("endless")->Tasks(false));
       Activities().SaveData();
     }},
    {"a difficulty opens",
     [] {
       Unlocks().newFeatureList = {"stageMiddle"};
       Unlocks().SaveData();
     }},
    {"a new day begins",
     [] {
       Calendar::Skip({20 * TimeSpan::PerHour});
       ScreenFixture::Seconds(60);  // until the date is checked
     }},
};

TEST_F(MarksTest, MarksOfOpenWindowsFollowEveryEvent) {
  const auto windows = {"UIMainBase",          "UITipNoTickets",      "UIEndlessLevelChoosePanel",
                        "UIEndlessLuckyWheel", "UIActivityTaskPanel", "UIOpeningGiftPackPanel"};
  OpenAnew(windows);
  for (const auto& [what, happens] : Events) {
    const Marks before = Shown();
    happens();
    Seconds(6);
    const Marks after = Shown();
    EXPECT_NE(after, before) << what;
    OpenAnew(windows);
    EXPECT_EQ(after, Shown()) << what;
  }
}

// A marked button leads to something that waits, and nothing waits behind a bare one.
TEST_F(MarksTest, ButtonsOfTheIslandAgreeWithTheirWindows) {
  const struct {
    std::string button;
    const char* mark;
    const char* window;
    std::vector<const char*> inside;  // path endings of nodes that show something to do
  } ways[] = {
      {"Bottom/m_goBtnGroup/m_itemGachaSystem", "m_goNew", "UIGachaSystemPanel", {"SingleDrawFree", "SingleDrawVideo"}},
      {"Bottom/m_goBtnGroup/m_itemTalentSystem", "m_goNew", "UIUpgradeSystemPanel", {"m_goUnlock/m_goNew", "TowerTip"}},
      {"Bottom/m_goBtnGroup/m_itemPetSystem", "m_goNew", "UIEggPanel", {"m_goFinishHatching"}},
      {"topLeft/m_itemTask", "m_itemRedTask", "UITaskPanel", {"m_goTip"}},
      {"topRight/m_itemBattlePass", "m_itemRedTask", "UIBattlePassPanel", {"m_goReady"}},
      {"topRight/m_itemVip", "m_itemRedTask", "UIVipSystemPanel", {"m_btnGet"}},
      {"topRight/m_itemGift", "m_itemRedTask", "UIGiftSystemPanel", {"m_btnGet"}},
      {"topRight/m_itemOpeningGift", "m_itemRedTask", "UIOpeningGiftPackPanel", {"m_itemRedDot"}},
  };
  for (const auto& [what, happens] : Events) {
    happens();
    Seconds(6);
    for (const auto& way : ways) {
      OpenAnew({"UIMainBase"});
      const Node& button = At("UIMainBase/" + way.button);
      if (!button.IsActive()) continue;
      const bool isMarked = button.Find(way.mark)->IsActive();
      Tap(*button.Find("m_btnFeature"));
      Seconds(1);
      const Node& window = At(way.window);
      EXPECT_EQ(isMarked, std::ranges::any_of(way.inside, [&](const char* end) { return Holds(window, end); }))
          << way.window << " when " << what;
    }
  }
}
}  // namespace
