// The stars of a stage ask for what their words say. Each goal is kept in one battle and missed by a little in another.
#include "game/config/Stage.h"
#include "game/config/Task.h"
#include "game/player/BagData.h"
#include "game/player/StageData.h"
#include "tests/game/battle/Promises.h"

using namespace InWords;

namespace {
void Wear(int item) { Bag().EquipItem(Bag().CreateEquipByItemId(item, ItemSource::Default)); }
void Sword(Stand&) { Wear(21100110); }
void Bow(Stand&) { Wear(21400110); }
EntityTargetable& Digger(Stand& s) { return s.Build(PlaceHolderType::MineSite, "MineSite_1"); }
void Grow(Stand& s, EntityTargetable& building, const std::string& into) {
  building.entityPlaceHolder->ChangeBuildingByName(into, 0);
  s.Play(0.5);
}
// By one level each time.
void Diggers(Stand& s, std::initializer_list<int> levels) {
  for (const int level : levels) {
    BattleEntityPlaceHolder& slot = *Digger(s).entityPlaceHolder;
    for (int next = 2; next <= level; next++) Grow(s, *slot.buildingBase, fmt::format("MineSite_{}", next));
  }
}
void Promoted(Stand& s, int times) {
  BattleEntityPlaceHolder& slot = *s.Tower().entityPlaceHolder;
  for (int next = 2; next <= 1 + times; next++) Grow(s, *slot.buildingBase, fmt::format("Tower_Bow_{}", next));
}
EntityTargetable& Pins(Stand& s) { return s.Build(PlaceHolderType::Tower, "Tower_Bolt_1"); }
EntityTargetable& Stories(Stand& s) { return s.Build(PlaceHolderType::Tower, "Tower_Magic_1"); }
EntityTargetable& Pepper(Stand& s) { return s.Build(PlaceHolderType::Tower, "Tower_Machinegun_1"); }

struct Goal {
  std::string words;
  void (*keep)(Stand&);
  void (*miss)(Stand&);  // null: it cannot be missed
};
const Goal Goals[] = {
    {"Win", [](Stand&) {}, nullptr},
    {"You never fall", [](Stand& s) { s.Hero().hp = 1; },
     [](Stand& s) {
       s.Hero().DirectDead();
       s.Fight(30);  // revived by then
     }},
    {"Lose no tower", [](Stand& s) { s.Tower(), Digger(s).DirectDead(); }, [](Stand& s) { s.Tower().DirectDead(); }},
    {"Lose no building", [](Stand& s) { Diggers(s, {2}); }, [](Stand& s) { Digger(s).DirectDead(); }},
    {"Use a bow or crossbow", Bow, Sword},
    {"Use a melee weapon", Sword, Bow},
    {"Let a tower grow twice", [](Stand& s) { Promoted(s, 2), s.Tower().DirectDead(); },
     [](Stand& s) { Promoted(s, 1); }},
    {"One contract ready", [](Stand& s) { s.Sign(7003); },
     [](Stand&) { ContractController::Instance->AddContract(7003); }},
    {"Two contracts ready", [](Stand& s) { s.Sign(7003), s.Sign(7005); }, [](Stand& s) { s.Sign(7003); }},
    {"Both diggers at level 3", [](Stand& s) { Diggers(s, {3, 3}); }, [](Stand& s) { Diggers(s, {3, 2}); }},
    {"Keep diggers at level 1", [](Stand& s) { Diggers(s, {1, 1}); }, [](Stand& s) { Diggers(s, {1, 2}); }},
    {"Build only twig bows", [](Stand& s) { Promoted(s, 1); },
     [](Stand& s) { s.Tower(), s.Build(PlaceHolderType::Tower, "Tower_Cannon_1").DirectDead(); }},
    {"Build only pin throwers", [](Stand& s) { Pins(s), Pins(s); }, [](Stand& s) { Pins(s), s.Tower(); }},
    {"Build only story lamps", [](Stand& s) { Stories(s), Stories(s); }, [](Stand& s) { Stories(s), Pepper(s); }},
    {"Build only pepper mills", [](Stand& s) { Pepper(s), Pepper(s); }, [](Stand& s) { Pepper(s), Pins(s); }},
};

// After a win in that stage.
bool HasStar(const Config::StageData& stage, int goal, void (*play)(Stand&)) {
  Stand s;
  play(s);
  s.control->BattleWin();
  Stages().StageWin(stage.Chapter, stage.Id, stage.StageType);
  EXPECT_EQ(s.errors, "");
  return Stages().GetStageStatus({stage.Chapter, stage.Id, stage.StageType})->StageTask.at(goal).isFinished;
}
}  // namespace

TEST_F(PromisesTest, GoalsOfStages) {
  std::set<std::string> seen;
  for (const Config::StageData& stage : Tables::TbStageData.DataList())
    for (size_t i = 0; i < stage.StageTask_Ref.size(); i++) {
      const std::string words = Localization::GetString(stage.StageTask_Ref[i]->TaskName);
      if (!seen.insert(words).second) continue;
      SCOPED_TRACE(words);
      const Goal* goal = std::ranges::find(Goals, words, &Goal::words);
      ASSERT_NE(goal, std::end(Goals)) << "add to Goals how it is kept and missed";
      EXPECT_TRUE(HasStar(stage, static_cast<int>(i), goal->keep));
      if (goal->miss) EXPECT_FALSE(HasStar(stage, static_cast<int>(i), goal->miss));
    }
}
