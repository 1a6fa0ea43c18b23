// The lessons of the real tables, and the players who might meet them.
#include "game/config/GlobalConfig.h"
#include "game/config/ResType.h"
#include "game/config/TaskConditionType.h"
#include "game/save/GameSaveStore.h"
#include "tests/game/player/ShopFixture.h"

namespace {
struct TutorialTest : ShopFixture {
  static void Lose(int refItemId) {
    BagData& bag = Bag();
    for (const EquipData* item : bag.GetAllEquipList(SortType::Rank))
      if (item->refItemId == refItemId) return void(bag.DeleteEquipById(item->itemId));
    for (const PetData* egg : bag.GetAllEggList(SortType::Rank))
      if (egg->refItemId == refItemId) return void(bag.DeletePetById(egg->itemId));
  }
  static void Wear(int refItemId) { Bag().EquipItem(Bag().CreateEquipByItemId(refItemId, ItemSource::Default)); }
  static void WearOwn(EquipType type) { Bag().EquipItem(Bag().GetAllEquipList(type, SortType::Rank).front()->itemId); }
};

// A lesson that the player cannot finish or already knows must not start: it would trap them in a window.
TEST_F(TutorialTest, ALessonStartsOnlyIfItIsPossibleAndNew) {
  struct Case {
    const char *lesson, *player;
    void (*prepare)();
    bool isTaught;
  };
  const Case cases[] = {
      {"enterGame", "new", [] {}, true},
      {"enterGame", "has won", [] { Stages().StageWin(1, 1, StageType::Normal); }, false},
      {"equipNecklace", "new", [] {}, true},
      {"equipNecklace", "wears it", [] { WearOwn(EquipType::Necklace); }, false},
      {"equipNecklace", "wears a better one", [] { Wear(22200450); }, false},
      {"equipNecklace", "has salvaged it", [] { Lose(22100110); }, false},
      {"gacha", "new", [] {}, true},
      {"gacha", "has wished", [] { Gacha().DrawOnce("pool_gacha_start"); }, false},
      {"gacha", "has used the free wish", [] { Gacha().GetGachaPoolTypeData("start").UseFreeDraw(); }, false},
      {"talent", "new", [] {}, true},
      {"talent", "has no notes", [] { Wallet().ClearRes(ResType::Gene); }, false},
      {"talent", "has hummed", [] { Talents().BuyTalent(113); }, false},
      {"pet", "new", [] {}, true},
      {"pet", "has no hourglass", [] { Wallet().ClearRes(ResType::Hourglass); }, false},
      {"pet", "has salvaged the egg", [] { Lose(24100120); }, false},
      {"pet", "is hatching",
       [] { Bag().GetNestData(1)->StartHatchingEgg(Bag().GetAllEggList(SortType::Rank)[0]->itemId); }, false},
      {"equipRing", "new", [] {}, true},
      {"equipRing", "wears it", [] { WearOwn(EquipType::Ring); }, true},
      {"equipRing", "wears one that costs more than the player has", [] { Wear(23200450); }, false},
      {"equipRing", "has re-rolled something", [] { Progress().AddData(TaskConditionType::ReformEquip, 1); }, false},
      {"equipRing", "has no screws", [] { Wallet().ClearRes(ResType::Screw); }, false},
      {"equipRing", "has salvaged it", [] { Lose(23100110); }, false},
  };
  std::set<std::string> seen;
  for (const Case& c : cases) {
    SCOPED_TRACE(std::string(c.lesson) + ", " + c.player);
    GameData::Release();
    GameSaveStore::Clear();
    std::string after = Tables::TbGameTutorial.Get(c.lesson).StartStageCondition;
    if (!after.empty()) {
      StageInfo stage = ReadStage(after);
      Stages().SetStageState(stage.ChapterNo, stage.StageNo, stage.StageType, StageState::Finished, true);
    }
    Tutorial().TestFinishAll();
    std::erase(Tutorial().finishTutorialList, c.lesson);
    c.prepare();
    Tutorial().StartTutorialCheck();
    EXPECT_EQ(Tutorial().IsMainTutorialRunning(c.lesson), c.isTaught);
    EXPECT_TRUE(GameSaveStore::IsAllowSave);
    seen.insert(c.lesson);
  }
  for (const Config::GameTutorial& lesson : Tables::TbGameTutorial.DataList())
    if (lesson.GuideType == GuideType::Main) EXPECT_TRUE(seen.contains(lesson.BigStep)) << lesson.BigStep;
}

TEST_F(TutorialTest, ALessonOutlastsAPhoneCallButNotAPlayerWhoHasLeftIt) {
  Stages().SetStageState(1, 1, StageType::Normal, StageState::Finished, true);
  Tutorial().TestFinishAll();
  std::erase(Tutorial().finishTutorialList, "equipNecklace");
  Tutorial().StartTutorialCheck();
  EXPECT_TRUE(Tutorial().FinishSmallStep("equipNecklace", "openEquipUI"));
  RunFrames(60);
  FrameLoop::Run(600);
  RunFrames(60);
  EXPECT_TRUE(Tutorial().IsRunningTutorial("equipNecklace", "changeToNecklace"));
  EXPECT_FALSE(GameSaveStore::IsAllowSave);
  RunFrames(240);
  EXPECT_TRUE(GameSaveStore::IsAllowSave);
}
}  // namespace
