#include "engine/Content.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Colliders.h"
#include "engine/visual/Figures.h"
#include "engine/visual/Ground.h"
#include "engine/visual/Model.h"
#include "engine/visual/VirtualCamera.h"
#include "framework/Windows.h"
#include "game/battle/entity/ActorMovement.h"
#include "game/battle/entity/AddAffixInfo.h"
#include "game/battle/stage/BattleRunData.h"
#include "game/battle/weapons/BattleEntityWeaponBase.h"
#include "game/common/GameEvents.h"
#include "game/common/HubHero.h"
#include "game/common/ShowGuide.h"
#include "game/config/Growth.h"
#include "game/hub/InMainMapPlayer.h"
#include "game/hub/MainMapBattlePoint.h"
#include "game/hub/MainMapControl.h"
#include "game/hub/MainMapEndlessPoint.h"
#include "game/hub/MainMapGate.h"
#include "game/hub/MainMapPlayer.h"
#include "game/player/GameTutorialData.h"
#include "tests/Folders.h"
#include "tests/game/player/ShopFixture.h"
#include "ui/Pointer.h"

using enum StageType;

namespace {
// The real island with the real tables, and a player who may have won some stages before.
struct HubTest : ShopFixture {
  Pooled<IMainMapControl> control;

  HubTest() {
    Content::Open(ContentFolder);
    StartUp();
    Tutorial().TestFinishAll();
  }
  ~HubTest() override {
    if (control) Leave();
  }

  static StageData& Stages() { return Profile().stageData; }
  // Wins all three stages; the island has shown it.
  static void Finish(int chapter, int stars) {
    for (int stage : {1, 2, 3}) {
      Stages().SetStageState(chapter, stage, Normal, StageState::Finished, false);
      auto& tasks = Stages().GetStageStatus({chapter, stage, Normal})->StageTask;
      for (int i = 0; i < stars; i++) tasks[i].isFinished = true;
    }
    Stages().CurrentStageInfo = {chapter, 3, Normal};
    Stages().SetStageState(chapter + 1, 1, Normal, StageState::Unlocking, false);
    Profile().unlockData.CheckUnlockByStage();
    Profile().unlockData.CheckUnlockByStageStar();
  }
  void Arrive(const char* scene) {
    ASSERT_TRUE(Content::LoadScene(scene));
    IMainMapControl::Instance = (control = CreateMainMapControl()).get();
    control->OnEnter(Procedures);
    RunFrames(2);
    ASSERT_TRUE(Hub().mainMapPlayer);
  }
  void Leave() {
    control->OnLeave(false);
    control = nullptr;
    Windows::CloseAll();
    World::DestroyScene();
    RunFrames();
  }
  // Until the island has shown everything. Closes the windows about new features.
  void ArriveAndWait(const char* scene = "MainMap") {
    Arrive(scene);
    for (int i = 0; i < 3000 && Hub().IsPlayAni; i++) {
      Windows::Close("UIFunctionInfo");
      RunFrames();
    }
    ASSERT_FALSE(Hub().IsPlayAni);
  }

  // Comes to 1-1 and to the gate beside it before the island answers.
  void WaitAtStageAndGate() {
    Arrive("MainMap");
    Put(Point(1, 1).GetNode().WorldPosition() + Vec3{.4f, 0, .9f});
    for (int i = 0; i < 60 * 12; i++) {
      Windows::Close("UIFunctionInfo");
      RunFrames();
    }
  }

  static MainMapControl& Hub() { return *MainMapControl::Instance; }
  static InMainMapPlayer& Hero() { return *Hub().mainMapPlayer; }
  static Vec3 HeroAt() { return Hero().GetNode().WorldPosition(); }
  static MainMapBattlePoint& Point(int chapter, int level) {
    for (auto* point : World::FindAll<MainMapBattlePoint>())
      if (point->chapter == chapter && point->level == level) return *point;
    throw std::runtime_error("no such point");
  }
  template <class T>
  static T& OfChapter(int chapter) {
    for (auto* found : World::FindAll<T>())
      if (found->chapter == chapter) return *found;
    throw std::runtime_error("the chapter has none");
  }
  static void Put(Vec3 at) {
    Hero().SetPosition(at);
    RunFrames(3);
  }
  // By the stick; the finger is lifted at the end.
  static void Walk(Vec3 towards, float seconds) {
    Vec3 way = (towards - HeroAt()).OnGround().Normalized() * 100;
    Pointer::Down(0, {600, 600});
    Pointer::Move(0, {600 + way.x, 600 - way.z});
    RunFrames(static_cast<int>(seconds * 60));
    Pointer::Up(0, {600, 600});
  }
  static bool IsOpen(const char* name) { return Windows::Find(*WindowClass::Find(name)); }
  static std::string_view StateOf(const Component& c) { return c.GetNode().Get<Animator>()->State(); }
  static bool IsOnLand(Vec3 at) {
    return std::ranges::any_of(World::FindAll<Island>(), [&](Island* island) { return island->FromOutline(at) < 0; });
  }
};
}  // namespace

TEST_F(HubTest, TheHeroArrivesBesideTheLastStage) {
  struct {
    const char* scene;
    StageInfo stage;
    std::string point;                                   // the nearest one to the hero
  } cases[] = {{"MainMapFirst", {1, 0, Normal}, "1-1"},  // the guide stage
               {"MainMap", {3, 2, Hard}, "3-2"},
               {"MainMap", {98, 1, Tower}, "Tower"},
               {"MainMapFirst", {1, 1, Endless}, "1-1"}};  // no such place there
  for (auto& c : cases) {
    Stages().CurrentStageInfo = c.stage;
    Arrive(c.scene);
    std::string nearest;
    float distance = 1000;
    auto look = [&](const Node* born, std::string name) {
      float d = Distance(born->WorldPosition().OnGround(), HeroAt().OnGround());
      if (d < distance) distance = d, nearest = std::move(name);
    };
    for (auto* p : World::FindAll<MainMapBattlePoint>())
      look(p->GetBornPoint(), std::to_string(p->chapter) + "-" + std::to_string(p->level));
    for (auto* p : World::FindAll<MainMapEndlessPoint>()) look(p->GetBornPoint(), std::string(EnumName(p->stageType)));
    EXPECT_EQ(nearest, c.point);
    EXPECT_LT(distance, 0.1f);
    Leave();
  }
  EXPECT_FALSE(MainMapControl::Instance);
}

// Leaving a stage closes the window, also that of the next one if he stood on both.
TEST_F(HubTest, TheHeroStandsOnOneStageAtATime) {
  constexpr float Hero = 0.4f;  // his radius
  Arrive("MainMap");
  const std::vector<MainMapBattlePoint*> stages = World::FindAll<MainMapBattlePoint>();
  const auto reach = [](MainMapBattlePoint* stage) {
    return stage->GetNode().GetInChildren<SphereCollider>()->radius * stage->GetNode().WorldScale().x + Hero;
  };
  for (auto* a : stages)
    for (auto* b : stages)
      if (a != b) {
        const Vec3 way = a->GetNode().WorldPosition() - b->GetNode().WorldPosition();
        EXPECT_GT(way.OnGround().Length(), reach(a) + reach(b)) << a->GetNode().Path() << " " << b->GetNode().Path();
      }
}

TEST_F(HubTest, ShowsWhatABattleHasChangedThenTheMainScreenThenNewFeatures) {
  Stages().StageWin(1, 1, Normal);
  std::erase(Tutorial().finishTutorialList, "equipNecklace");
  Arrive("MainMapFirst");
  EXPECT_TRUE(Hub().IsPlayAni);
  Put(Point(1, 1).GetNode().WorldPosition());  // too early: the point ignores the hero
  EXPECT_FALSE(IsOpen("UILevelChoose"));
  RunFrames(60 * 4);
  EXPECT_EQ(Stages().GetStageState(1, 1, Normal), StageState::Finished);
  EXPECT_EQ(Stages().GetStageState(1, 2, Normal), StageState::Unlocked);
  EXPECT_TRUE(IsOpen("UIMainBase"));
  EXPECT_TRUE(IsOpen("UIFunctionInfo"));
  EXPECT_TRUE(Hub().IsPlayAni);
  Windows::Close("UIFunctionInfo");  // not by its button, which would mark it as read
  RunFrames(60);
  EXPECT_FALSE(Hub().IsPlayAni);
  EXPECT_FALSE(IsOpen("UIFunctionInfo"));
  EXPECT_TRUE(IsGuideShown());  // a lesson goes first
  FrameLoop::Run(5);            // the window was minimised
  RunFrames(2);
  EXPECT_FALSE(IsOpen("UILevelChoose"));
  Windows::Close("UIGuideWindow");
  RunFrames(30);
  EXPECT_TRUE(IsOpen("UILevelChoose"));  // the hero still stands there
}

// But not while a gate waits.
TEST_F(HubTest, ShowsThePlaceOfANewMode) {
  const auto shownLast = [&] {
    ArriveAndWait();
    const Node* place = World::Find("ConnectionCamera")->Get<VirtualCamera>()->follow.Get();
    const std::string path = place ? place->Path() : "";
    Leave();
    return path;
  };
  for (auto [chapter, place] : {std::pair{4, "sleepwalk/point"}, {5, "stairs/point"}}) {
    Stages().SetStageState(chapter, 2, Normal, StageState::Unlocked, false);
    Stages().StageWin(chapter, 2, Normal);
    EXPECT_EQ(shownLast(), place);
  }
  Profile().unlockData = {};
  Finish(5, 0);
  EXPECT_EQ(shownLast(), "attic/gate");
}

namespace {
Task<> Fail() {
  co_await NextFrame();
  throw std::runtime_error("a row is missing");
}
Task<> ShowSomething(bool* hasGoneOn) {
  HubAnimation playing;
  co_await HubAnimation::Finish(Fail());
  *hasGoneOn = true;
}
}  // namespace

TEST_F(HubTest, AFailedAnimationDoesNotBlockTheIsland) {
  ArriveAndWait("MainMapFirst");
  bool hasGoneOn = false;
  ShowSomething(&hasGoneOn);
  EXPECT_TRUE(Hub().IsPlayAni);
  RunFrames(3);
  EXPECT_TRUE(hasGoneOn);
  EXPECT_FALSE(Hub().IsPlayAni);
}

TEST_F(HubTest, AnOpenStageIsEnteredByWalkingOntoIt) {
  ArriveAndWait("MainMapFirst");
  Vec3 open = Point(1, 1).GetNode().WorldPosition(), closed = Point(1, 2).GetNode().WorldPosition(), from = HeroAt();
  Walk(open, 1);
  RunFrames(3);
  EXPECT_TRUE(IsOpen("UILevelChoose"));
  Stages().ChangeStageType(Middle);  // where it is closed
  EXPECT_FALSE(IsOpen("UILevelChoose"));
  Stages().ChangeStageType(Normal);
  RunFrames(3);
  EXPECT_TRUE(IsOpen("UILevelChoose"));
  Walk(from, 1);
  RunFrames(3);
  EXPECT_FALSE(IsOpen("UILevelChoose"));
  Put(closed);
  EXPECT_FALSE(IsOpen("UILevelChoose"));
}

TEST_F(HubTest, TheHeroStopsWhenAWindowOpens) {
  ArriveAndWait("MainMapFirst");
  const Vec3 way = (Point(1, 1).GetNode().WorldPosition() - HeroAt()).OnGround().Normalized() * 100;
  Pointer::Down(0, {600, 600});
  Pointer::Move(0, {600 + way.x, 600 - way.z});
  RunFrames(2);
  Windows::Show("UISettingPanel");
  RunFrames(60);
  EXPECT_FALSE(IsOpen("UILevelChoose"));
  EXPECT_TRUE(IsOpen("UISettingPanel"));
  Pointer::Up(0, {600, 600});
}

TEST_F(HubTest, APointShowsTheStageInTheSelectedDifficulty) {
  Finish(1, 2);
  Stages().SetStageState(1, 1, Middle, StageState::Unlocked, false);
  ArriveAndWait();
  auto looks = [&](int level) {
    auto& p = Point(1, level);
    std::string text;
    for (auto [node, name] : {std::pair{&p.unlockGo, "open "},
                              {&p.lockedGo, "closed "},
                              {&p.finishedGo, "won "},
                              {&p.stageName, "name "},
                              {&p.star1OnGo, "*"},
                              {&p.star2OnGo, "*"},
                              {&p.star3OnGo, "*"}})
      if ((*node)->IsActive()) text += name;
    return text;
  };
  EXPECT_EQ(looks(1), "closed won name **");
  EXPECT_TRUE(Point(1, 1).flagNormalGo->IsActive());
  auto* sea = World::FindAll<Sea>().front();
  EXPECT_EQ(sea->color, "sea");
  Stages().ChangeStageType(Middle);
  EXPECT_EQ(looks(1), "open name ");
  EXPECT_TRUE(Point(1, 1).unlockFlagMiddleGo->IsActive());
  EXPECT_EQ(looks(2), "closed ");
  EXPECT_EQ(sea->color, "seaMiddle");
  Stages().ChangeStageType(Expert);  // has neither flags nor water of its own
  EXPECT_TRUE(Point(1, 1).unlockFlagMiddleGo->IsActive());
  EXPECT_EQ(sea->color, "seaMiddle");
}

TEST_F(HubTest, AGateAsksForStars) {
  Finish(1, 1);
  ArriveAndWait();
  auto& gate = OfChapter<MainMapGate>(1);
  EXPECT_EQ(Stages().GetChapterStatus(1), ChapterStatus::ShowEnd);
  EXPECT_EQ(StateOf(gate), "ShowIdle");
  int asked = 0;
  auto listener = OnChapterLockByStar.Add([&] { asked++; });
  Vec3 before = gate.trigger->GetNode().WorldPosition(), away = Point(1, 3).GetBornPoint()->WorldPosition();
  Put(before);
  EXPECT_EQ(asked, 1);
  EXPECT_EQ(gate.gateBubbleGo->Get<Animator>()->State(), "Show");
  Put(away);
  EXPECT_EQ(gate.gateBubbleGo->Get<Animator>()->State(), "Hide");
  EXPECT_EQ(Stages().GetChapterStatus(1), ChapterStatus::ShowEnd);
}

TEST_F(HubTest, TheLastGateAsksForNoStars) {
  for (StageInfo stage{7, 1, Normal}; StageRow(stage); stage.StageNo++)
    Stages().SetStageState(7, stage.StageNo, Normal, StageState::Finished, false);
  Stages().CurrentStageInfo = {7, 3, Normal};
  ArriveAndWait();
  int asked = 0;
  auto listener = OnChapterLockByStar.Add([&] { asked++; });
  Put(OfChapter<MainMapGate>(7).trigger->GetNode().WorldPosition());
  EXPECT_EQ(OfChapter<MainMapGate>(7).GetNode().Get<Animator>()->State(), "Locktouch");
  EXPECT_EQ(asked, 0);
}

TEST_F(HubTest, AGateOpensTheWayToTheNextChapter) {
  Finish(1, 3);
  Stages().ChangeStageType(Hard);
  ArriveAndWait();
  auto& gate = OfChapter<MainMapGate>(1);
  auto& road = OfChapter<MainMapConnection>(1);
  EXPECT_EQ(Stages().GetChapterStatus(1), ChapterStatus::ReadyUnlockIdle);
  EXPECT_EQ(StateOf(road), "Hide");
  Vec3 before = gate.trigger->GetNode().WorldPosition(), beyond = Point(2, 1).GetNode().WorldPosition();
  Put(before);
  EXPECT_TRUE(Hub().IsPlayAni);
  RunFrames(60 * 6);
  EXPECT_FALSE(Hub().IsPlayAni);
  EXPECT_TRUE(IsOpen("UIMainBase"));
  EXPECT_EQ(Stages().CurStageType, Normal);
  EXPECT_EQ(Stages().GetChapterStatus(1), ChapterStatus::Unlocked);
  EXPECT_EQ(StateOf(road), "Over");
  EXPECT_EQ(Stages().GetStageState(2, 1, Normal), StageState::Unlocked);
  Walk(road.GetNode().WorldPosition(), 1);
  Walk(road.GetNode().ToWorld({0, 0, 3}), 1);
  Walk(beyond, 3);
  RunFrames(3);
  EXPECT_TRUE(IsOpen("UILevelChoose"));
}

TEST_F(HubTest, AGateOpensForAHeroWhoWaitsAtTheStageBesideIt) {
  Finish(1, 3);
  WaitAtStageAndGate();
  EXPECT_EQ(Stages().GetChapterStatus(1), ChapterStatus::Unlocked);
  EXPECT_TRUE(IsOpen("UILevelChoose"));
}

TEST_F(HubTest, AStageWaitsForTheLessonOfTheGateBesideIt) {
  Finish(1, 1);  // too few stars for the gate, and a chest to collect
  WaitAtStageAndGate();
  EXPECT_TRUE(IsGuideShown());
  EXPECT_TRUE(Tutorial().CanShowChestGuide());
}

TEST_F(HubTest, AGateOpensTheNextChapterAlsoWhenAStageWasAddedBeforeIt) {
  Finish(1, 3);
  Stages().SetStageState(1, 0, Bonus, StageState::Unlocked, false);
  Stages().SetStageState(1, 3, Normal, StageState::Unlocked, false);  // as if it were new
  Stages().LastFinishNormalStageInfo.StageNo = 2;
  ArriveAndWait();
  EXPECT_EQ(Stages().GetStageState(2, 1, Normal), StageState::Unlocking);
  Put(OfChapter<MainMapGate>(1).trigger->GetNode().WorldPosition());
  RunFrames(60 * 6);
  EXPECT_EQ(Stages().GetStageState(2, 1, Normal), StageState::Unlocked);
}

// The hero can walk while the island shows a won chapter, also to where its gate is about to rise.
TEST_F(HubTest, ARisingGateDoesNotShutTheHeroInBehindIt) {
  for (int chapter : {1, 2, 3})  // later there is a boat
    for (float beside : {-1.5f, -0.7f, 0.f, 0.7f, 1.5f}) {
      Profile().stageData = {};
      Finish(chapter, 0);
      Arrive("MainMap");
      const auto& gate = OfChapter<MainMapGate>(chapter);
      const Vec3 ahead = gate.GetNode().Forward(), along{ahead.z, 0, -ahead.x};
      const Vec3 at = gate.GetNode().WorldPosition() + along * beside;
      Put(at + ahead);
      Walk(at - ahead * 9, 1.5f);
      EXPECT_EQ(StateOf(gate), "ShowIdle");
      EXPECT_GT(Dot(HeroAt() - at, ahead), 0.5f) << "chapter " << chapter << ", " << beside << " m beside its middle";
      Leave();
    }
}

// In 16 directions from the stages of each chapter: the hero stays on land and does not get stuck.
TEST_F(HubTest, WithoutABoatTheHeroStaysOnLand) {
  ArriveAndWait();
  for (int chapter = 1; chapter <= 7; chapter++)
    for (int i = 0; i < 16; i++) {
      Vec3 from = Point(chapter, 1 + i % 3).GetBornPoint()->WorldPosition();
      Vec3 way = Quat::AngleAxis(static_cast<float>(i) * 22.5f, {0, 1, 0}) * Vec3{0, 0, 1};
      Put(from);
      Walk(from + way, 2.5f);
      EXPECT_TRUE(IsOnLand(HeroAt())) << "chapter " << chapter << " towards " << i;
      EXPECT_GT(HeroAt().y, -0.05f);
      Vec3 edge = HeroAt();
      Walk(from, 0.5f);
      EXPECT_GT(Distance(HeroAt(), edge), 0.5f) << "chapter " << chapter << " towards " << i;
    }
}

TEST_F(HubTest, WithABoatTheHeroCanGoToSeaAndLandAgain) {
  Unlocks().Open("mapBoatSystem");
  ArriveAndWait();
  auto& movement = *Hero().GetNode().Get<CharacterControllerMovement>();
  Vec3 home = World::Find("home")->WorldPosition();
  Put(home + Vec3{0, 0, -3});
  Walk(HeroAt() + Vec3{0, 0, -1}, 1.5f);
  EXPECT_FALSE(IsOnLand(HeroAt()));
  EXPECT_TRUE(movement.IsMounted);
  EXPECT_TRUE(Hero().boatGo->IsActiveInTree());
  for (float x : {-5.f, 0.f, 5.f}) {
    Put(home + Vec3{x, -0.1f, -9});
    EXPECT_TRUE(movement.IsMounted);
    Walk(home, 2);
    EXPECT_TRUE(IsOnLand(HeroAt()));
    EXPECT_FALSE(movement.IsMounted);
    EXPECT_FALSE(Hero().boatGo->IsActive());
  }
  // The hero cannot reach the end of the sea.
  for (const auto& [from, way] : {std::pair<Vec3, Vec3>{{-18, -0.1f, 20}, {-1, 0, 0}},
                                  {{24, -0.1f, 20}, {1, 0, 0}},
                                  {{5, -0.1f, -14}, {0, 0, -1}},
                                  {{5, -0.1f, 67}, {0, 0, 1}}}) {
    Put(from);
    Walk(from + way, 5);
    EXPECT_TRUE(movement.IsMounted) << way.x << " " << way.z;
    EXPECT_LT(Distance(HeroAt(), from), 8) << way.x << " " << way.z;
  }
}

namespace {
// Records the affixes that the hero has from talents and from equipment.
struct AffixList : ISkillController {
  static inline std::vector<std::string> sources, ofEquipment;
  void AddAffixOnly(Pooled<AddAffixInfo> affix) override {
    if (affix->affixFrom == AffixFrom::Talent) sources.push_back(affix->affixFromStr);
    if (affix->affixFrom == AffixFrom::Weapon) ofEquipment.push_back(affix->affixName);
  }
  void RemoveAffixOnly(Pooled<AddAffixInfo> affix) override {
    std::erase(sources, affix->affixFromStr);
    auto held = std::ranges::find(ofEquipment, affix->affixName);
    if (affix->affixFrom == AffixFrom::Weapon && held != ofEquipment.end()) ofEquipment.erase(held);
  }
  // While it lives, each hero gets an AffixList.
  struct Given {
    Given() {
      sources.clear(), ofEquipment.clear();
      CreateSkillController.Set(
          [](EntityAffixHolderInfo&) -> Pooled<ISkillController> { return RecyclePool::Take<AffixList>(); });
    }
    ~Given() { CreateSkillController.Set(before); }
    decltype(CreateSkillController.Get()) before = CreateSkillController.Get();
  };
  void AddSkill(int) override {}
  void RemoveSkill(int) override {}
  void AddGlobalSkill(int) override {}
  void RemoveGlobalSkill(int) override {}
  void AddRelic(int) override {}
  void RemoveRelic(int) override {}
  std::vector<Skill*> GetAutoSkills() override { return {}; }
  bool HasBannedAffix() override { return false; }
  void Clear() override {}
};
}  // namespace

TEST_F(HubTest, TheHeroHasEachTalentOnceAfterSeveralRefreshes) {
  AffixList::Given given;
  const Config::TalentBaseInfo *attribute = nullptr, *other = nullptr;
  for (const auto& talent : Tables::TbTalentBaseInfo.DataList())
    (talent.TalentType == TalentType::Attribute ? attribute : other) = &talent;
  Profile().talentData.boughtTalentList = {attribute->Id, other->Id};
  ArriveAndWait("MainMapFirst");
  const std::vector<std::string> one{std::to_string(attribute->Id) + *attribute->AffixResName};
  EXPECT_EQ(AffixList::sources, one);
  OnTalentRefresh.Send();
  OnTalentRefresh.Send();
  RunFrames(3);
  EXPECT_EQ(AffixList::sources, one);
  Profile().talentData.boughtTalentList.clear();
  OnTalentRefresh.Send();
  RunFrames(3);
  EXPECT_EQ(AffixList::sources, std::vector<std::string>());
}

TEST_F(HubTest, ARerolledAffixReplacesTheOldOneOnTheHero) {
  AffixList::Given given;
  BagData& bag = Profile().bagData;
  ArriveAndWait("MainMapFirst");
  const int ring = bag.CreateEquipByItemId(23100110, ItemSource::Default);
  auto& affixes = bag.GetBaseEquipData(ring)->randomAffixes;
  const auto& all = Tables::TbAffixBaseInfo.DataList();
  auto has = [](const std::string& name) { return std::ranges::count(AffixList::ofEquipment, name); };
  const std::string before = all[0].AffixResName, after = all[1].AffixResName;
  for (const std::string& name : {before, after}) {
    affixes = {{.name = name}};
    bag.EquipItem(ring);
    RunFrames(30);
    EXPECT_EQ(has(before), name == before);
    EXPECT_EQ(has(after), name == after);
  }
}

TEST_F(HubTest, LeavingTheIslandClearsItsContracts) {
  ArriveAndWait("MainMapFirst");
  EXPECT_TRUE(IContractController::Current);
  BattleRunData::Instance().choosedContractCardList.push_back(1);
  Leave();
  EXPECT_FALSE(IContractController::Current);
  EXPECT_TRUE(BattleRunData::Instance().choosedContractCardList.empty());
}

TEST_F(HubTest, OnlyTheLastEquippedWeaponIsShown) {
  BagData& bag = Profile().bagData;
  ArriveAndWait("MainMapFirst");
  std::vector<int> weapons;
  for (int item : {21200110, 21300110, 21500110}) weapons.push_back(bag.CreateEquipByItemId(item, ItemSource::Default));
  MainMapPlayer* figure = nullptr;
  GameEntities().ShowEntity<MainMapPlayer>("MainMapPlayer", "Default",
                                           [&](EntityLogic& shown) { figure = static_cast<MainMapPlayer*>(&shown); });
  RunFrames(2);
  ASSERT_TRUE(figure);
  auto wears = [] {
    std::vector<int> worn;
    for (const auto& equipment : Hero().AttachedEquip)
      if (equipment) worn.push_back(equipment->equipId);
    return worn;
  };
  // Each list is tapped through within one frame; the last of it stays, once.
  for (const std::vector<int>& taps : {std::vector{0, 1, 2}, {2}, {0, 2}, {1, 0, 1}}) {
    for (int tap : taps) bag.EquipItem(weapons[tap]);
    RunFrames(30);
    EXPECT_EQ(wears(), std::vector<int>{weapons[taps.back()]}) << testing::PrintToString(taps);
    ASSERT_TRUE(Hero().AttachedWeapon);
    EXPECT_EQ(Hero().AttachedWeapon->equipId, weapons[taps.back()]);
    ASSERT_EQ(figure->ChildEntities().size(), 1u);
    EXPECT_EQ(static_cast<BattleEntityWeaponBase*>(figure->ChildEntities()[0])->equipId, weapons[taps.back()]);
  }
  EXPECT_EQ(HubHero.Get(), &Hero());
}

TEST_F(HubTest, TheHeroWearsTheChosenSkin) {
  ArriveAndWait("MainMapFirst");
  const auto* model = Hero().modelTrans->Get<Model>();
  auto* animator = Hero().modelTrans->Get<Animator>();
  EXPECT_EQ(model->figure, "Slimer_1300000");
  Profile().skinData.UnlockSkin(1300003, false);
  Profile().skinData.SaveSkin(ItemType::Skin, 1300003);
  OnSkinChange.Send();
  EXPECT_EQ(model->figure, "Slimer_1300003");
  EXPECT_TRUE(Figures::Find(model->figure));
  animator->Play("Walk");
  OnSkinChange.Send();  // another title: the walk goes on
  EXPECT_EQ(animator->State(), "Walk");
}

// The hero slides along lamps, rails and the ends of the wall without getting stuck or falling into the sea.
TEST_F(HubTest, TheShoreLeadsAlongToTheBridge) {
  Stages().StageWin(1, 1, Normal);
  ArriveAndWait("MainMapFirst");
  for (float north : {5.2f, 4.6f, 3.9f})
    for (Vec3 way : {Vec3{-1, 0, -1}, Vec3{-1, 0, -0.5f}}) {
      Put({10.6f, 0, north});
      Walk(HeroAt() + way, 3);
      EXPECT_LT(HeroAt().x, 5) << north << " " << way.z;  // at home
    }
  for (Vec3 end : {Vec3{5.2f, 0, 0.8f}, Vec3{9.5f, 0, 2.1f}})
    for (int degrees = 0; degrees < 360; degrees += 15) {
      Put(end);
      const float angle = static_cast<float>(degrees) * DegreesToRadians;
      Walk(HeroAt() + Vec3{std::cos(angle), 0, std::sin(angle)}, 1);
      EXPECT_GT(HeroAt().y, -0.05f) << degrees;
    }
}

// Nothing blocks the way along the paths to the bridges, and the hero does not get stuck at the shore.
TEST_F(HubTest, PathsLeadOntoTheBridges) {
  ArriveAndWait();
  for (auto [path, bridge] :
       {std::pair{"home/east", "bridge1"}, {"home/west1", "bridge2"}, {"home/west2", "bridge3"}}) {
    Put(World::Find(path)->WorldPosition().OnGround());
    const Vec3 middle = World::Find(bridge)->WorldPosition();
    Walk(middle, Distance(HeroAt(), middle) / 4);
    EXPECT_LT(Distance(HeroAt(), middle), 1) << bridge;
  }
}
