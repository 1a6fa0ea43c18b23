#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "base/Log.h"
#include "base/Time.h"
#include "engine/Content.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"

namespace {
// Stands for a collider or a control: a switch and a few fields.
struct Blade : Component {
  float sharpness = 1;
  Color color;
  int changes = 0;
  RECORD(Blade, sharpness, color)
  void FieldChanged() override { changes++; }
};
REGISTER(Component, Blade);

struct Listener : Component {
  std::string heard;
  std::string playsOn;  // at this event it plays Idle
  void AnimationEvent(std::string_view name, std::string_view text) override {
    heard += std::string(name) + ":" + std::string(text) + " ";
    if (text == playsOn) GetNode().Get<Animator>()->Play("Idle");
  }
};

struct AnimatorTest : testing::Test {
  std::string folder = testing::TempDir() + "animations";
  Node* node = nullptr;
  Animator* animator = nullptr;
  Listener* listener = nullptr;

  void Make(const char* set) {
    std::filesystem::create_directories(folder);
    std::ofstream(folder + "/TestSet.tree") << set;
    Content::Open(folder);
    node = World::Create("guard");
    node->SetActive(false);
    World::Create("blade", node)->Add<Blade>();
    World::Create("front", node)->SetActive(false);
    listener = node->Add<Listener>();
    animator = node->Add<Animator>();
    animator->clips = "TestSet";
    node->SetActive(true);
    World::Start();
  }
  // Steps of 0.02 s, as the frame loop makes them.
  static void Run(int steps) {
    for (int i = 0; i < steps; i++) World::FixedUpdate();
  }
  Node* BladeNode() { return node->Find("blade"); }
  Blade* GetBlade() { return BladeNode()->Get<Blade>(); }
  ~AnimatorTest() override {
    Animator::hasRenderer = false;
    World::Reset();
  }
};

const char* const Guard =
    "- Set\n"
    "  Transition to=Hit when=Hurt\n"
    "  - Idle\n"
    "    Transition to=Walk when=MoveSpeed>0.5\n"
    "  - Walk\n"
    "    Clip length=0.5 loop=true\n"
    "    Transition to=Idle when=MoveSpeed<0.5\n"
    "    ClipEvent at=0.1 name=Step text=left\n"
    "    ClipEvent at=0.35 name=Step text=right\n"
    "  - Hit\n"
    "    Clip length=0.1 next=Idle\n"
    "  - Attack\n"
    "    Clip next=Idle\n"
    "    Track node=blade component=Blade field=enabled to=[0 false, .1 true, .13 false, .3 false]\n"
    "    Track node=blade field=turn by=[0 0, .1 (0,90,0) Linear, .3 0]\n"
    "    ClipEvent at=0.1 name=FireEvent text=Swing\n";
}  // namespace

TEST_F(AnimatorTest, EventsComeOncePerRoundHoweverLongTheStep) {
  for (float speed : {1.f, 7.3f, 60.f}) {
    Make(Guard);
    animator->speed = speed;
    animator->Play("Walk");
    animator->SetFloat("MoveSpeed", 1);
    int steps = static_cast<int>(std::ceil(10.2f / 0.02f / speed));  // twenty rounds, and the left foot of the next
    Run(steps);
    std::string wanted;
    for (int i = 0; i < 20; i++) wanted += "Step:left Step:right ";
    EXPECT_TRUE(listener->heard.starts_with(wanted + "Step:left ")) << speed << ": " << listener->heard;
    EXPECT_LE(listener->heard.size(), wanted.size() + 40);
    World::Reset();
  }
}

TEST_F(AnimatorTest, ASwingSwitchesTheBladeOnForItsMomentOnly) {
  Make(Guard);
  GetBlade()->SetEnabled(false);
  animator->Rebind();
  for (float speed : {1.f, 10.f}) {  // so fast that the blade is on for less than a step
    animator->speed = speed;
    animator->Play("Attack");
    int stepsOn = 0;
    for (int i = 0; i < 20; i++) {
      Run(1);
      stepsOn += GetBlade()->IsEnabled();
    }
    EXPECT_GE(stepsOn, 1) << speed;
    EXPECT_LE(stepsOn, 2) << speed;
    EXPECT_EQ(animator->State(), "Idle");
  }
  EXPECT_EQ(listener->heard, "FireEvent:Swing FireEvent:Swing ");
  EXPECT_EQ(BladeNode()->Rotation(), Quat());  // at rest again in a state that does not move it
}

TEST_F(AnimatorTest, AnInterruptedSwingLeavesNoBladeSwitchedOn) {
  Make(Guard);
  GetBlade()->SetEnabled(false);
  animator->Rebind();
  animator->Play("Attack");
  Run(6);
  ASSERT_TRUE(GetBlade()->IsEnabled());
  EXPECT_GT(AngleBetween(BladeNode()->Rotation(), Quat()), 60);
  node->SetActive(false);  // into the pool and out again
  node->SetActive(true);
  EXPECT_EQ(animator->State(), "Idle");
  EXPECT_FALSE(GetBlade()->IsEnabled());
  EXPECT_EQ(BladeNode()->Rotation(), Quat());
}

TEST_F(AnimatorTest, ParametersLeadFromStateToState) {
  Make(Guard);
  animator->SetFloat("MoveSpeed", 2);
  Run(1);
  EXPECT_EQ(animator->State(), "Walk");
  animator->SetTrigger("Hurt");
  Run(1);
  EXPECT_EQ(animator->State(), "Hit");
  Run(6);  // the trigger is used up; Hit ends in Idle, and the speed leads on at once
  EXPECT_EQ(animator->State(), "Walk");
  animator->SetFloat("MoveSpeed", 0);
  Run(1);
  EXPECT_EQ(animator->State(), "Idle");
}

TEST_F(AnimatorTest, PlayRestartsTheCurrentStateAndEnsurePlayingDoesNot) {
  Make(Guard);
  animator->Play("Attack");
  Run(3);
  animator->EnsurePlaying("Attack");
  Run(3);
  EXPECT_EQ(listener->heard, "FireEvent:Swing ");
  animator->Play("Attack");
  Run(6);
  EXPECT_EQ(listener->heard, "FireEvent:Swing FireEvent:Swing ");
}

TEST_F(AnimatorTest, ADisabledAnimatorResumesWhereItStopped) {
  Make(Guard);
  animator->Play("Attack");
  Run(4);
  animator->SetEnabled(false);
  Run(50);
  EXPECT_EQ(listener->heard, "");
  animator->SetEnabled(true);
  EXPECT_EQ(animator->State(), "Attack");
  Run(2);
  EXPECT_EQ(listener->heard, "FireEvent:Swing ");
}

TEST_F(AnimatorTest, AListenerMayPlayAnotherState) {
  Make(Guard);
  listener->playsOn = "Swing";
  animator->Play("Attack");
  Run(6);
  EXPECT_EQ(animator->State(), "Idle");
  EXPECT_EQ(BladeNode()->Rotation(), Quat());
}

TEST_F(AnimatorTest, AWindowMovesWhileTheGameIsPaused) {
  Make(
      "- Set\n"
      "  - Show\n"
      "    Clip next=Over\n"
      "    Track node=front field=active to=[0 false, .2 true, .5 true]\n"
      "    Track node=blade component=Blade field=sharpness to=[0 0, .4 2 Linear]\n"
      "    Track node=blade component=Blade field=color to=[0 #000000, .4 #FFFFFF00 Linear]\n"
      "  - Over\n"
      "    Track node=front field=active to=true\n");
  animator->unscaled = true;
  Time.paused = true;
  Time.Advance(0.1);
  World::Update();
  World::Update();
  EXPECT_NEAR(GetBlade()->sharpness, 1, 1e-5);
  EXPECT_NEAR(GetBlade()->color.g, 0.5f, 1e-5);
  World::Update();
  EXPECT_TRUE(node->Find("front")->IsActive());
  Time.Advance(5);
  World::Update();
  EXPECT_EQ(animator->State(), "Over");
  EXPECT_TRUE(node->Find("front")->IsActive());
  EXPECT_EQ(GetBlade()->sharpness, 1);
  int changes = GetBlade()->changes;
  World::Update();
  EXPECT_EQ(GetBlade()->changes, changes);  // a constant value triggers no new layout
}

TEST_F(AnimatorTest, AHeldStateLastsUntilAParameterChanges) {
  Make(Guard);
  animator->Hold("Walk");
  Run(60);
  EXPECT_EQ(animator->State(), "Walk");
  animator->SetFloat("MoveSpeed", 0.2f);
  Run(1);
  EXPECT_EQ(animator->State(), "Idle");
}

TEST_F(AnimatorTest, MissingStatesAreReportedOnceAndChangeNothing) {
  Make(Guard);
  int told = 0;
  Log::Listener log([&](LogLevel, std::string_view) { told++; });
  animator->Play("Dance");
  animator->Play("Dance");
  EXPECT_EQ(told, 1);
  EXPECT_EQ(animator->State(), "Idle");
  Animator::PlayOn(BladeNode(), "Show");
  Animator::PlayOn(nullptr, "Show");
  EXPECT_EQ(told, 1);
}

TEST_F(AnimatorTest, FiguresArePosedOnlyWithARenderer) {
  Make(
      "- Set\n"
      "  - Walk\n"
      "    Clip length=1 loop=true\n"
      "    PoseTrack move=[0 0, .5 (0,1,0) Linear, 1 0]\n"
      "    PoseTrack groups=[none, leg] turn=[0 (10,0,0)]\n"
      "  - Grow\n"
      "    PoseTrack scale=[0 0, 1 1]\n");
  auto* model = node->Add<Model>();
  Run(5);
  World::Update();
  EXPECT_EQ(model->Group("")->move.y, 0);
  Animator::hasRenderer = true;
  Run(5);
  Time.sinceStep = 0.01f;
  World::Update();
  EXPECT_NEAR(model->Group("")->move.y, 0.22f, 1e-4);  // between two fixed steps
  model->figure = "another";                           // a new skin in the middle of a hop
  World::Update();
  EXPECT_NEAR(model->Group("")->move.y, 0.22f, 1e-4);
  Time.sinceStep = 0;
  node->SetActive(false);
  node->SetActive(true);
  EXPECT_EQ(model->Group("")->move.y, 0);
  animator->Play("Grow");  // after this frame's update
  EXPECT_EQ(model->Group("")->scale.x, 0);
}
