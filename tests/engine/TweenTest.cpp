#include <gtest/gtest.h>

#include "engine/World.h"
#include "engine/animation/Tween.h"

namespace {
struct Picture : Component {
  float fill = 0;
  Color color;
  RECORD(Picture, fill, color)
};
REGISTER(Component, Picture);

struct TweenTest : testing::Test {
  Node* node = World::Create("toy");
  int done = 0;
  std::function<void()> Counts() {
    return [this] { done++; };
  }
  static void Run(int steps, float seconds = 0.1f) {
    for (int i = 0; i < steps; i++) Tween::Step(Tween::Game, seconds);
  }
  ~TweenTest() override {
    Tween::Reset();
    World::Reset();
  }
};
}  // namespace

TEST_F(TweenTest, LoopsEndWhereTheirKindSays) {
  struct Case {
    Tween::Loop loop;
    float half, end;  // after 1.5 rounds and after 3
  } cases[] = {{Tween::Restart, 1, 2}, {Tween::BackAndForth, 1, 2}, {Tween::Incremental, 3, 6}};
  for (auto& c : cases) {
    node->SetPosition({});
    Tween::To({*node, "at"}, Vec3{2, 0, 0}, 1).SetEase(Ease::Linear).SetLoops(3, c.loop).OnDone(Counts());
    Run(6, 0.25f);
    EXPECT_NEAR(node->Position().x, c.half, 1e-5) << EnumName(c.loop);
    Run(1, 100);  // one long frame
    EXPECT_NEAR(node->Position().x, c.end, 1e-5) << EnumName(c.loop);
  }
  EXPECT_EQ(done, 3);
}

TEST_F(TweenTest, TurnsGoTheShorterWayOrAllOfIt) {
  node->SetRotation(Quat::FromEuler({0, 0, 350}));
  Tween::To({*node, "turn"}, Vec3{0, 0, 10}, 1).SetEase(Ease::Linear);
  Run(1, 0.5f);
  EXPECT_LT(AngleBetween(node->Rotation(), Quat()), 0.1f);
  Run(1, 1);
  node->SetRotation({});
  Tween::By({*node, "turn"}, Vec3{0, 0, 720 + 90}, 1).SetEase(Ease::Linear);
  Run(1, 0.4f);  // 324 degrees
  EXPECT_NEAR(AngleBetween(node->Rotation(), Quat()), 36, 0.1f);
}

TEST_F(TweenTest, AKilledTweenStopsOrCompletes) {
  auto* picture = node->Add<Picture>();
  Ref<Tween> first = &Tween::To({*picture, "fill"}, 1, 1).SetEase(Ease::Linear).OnDone(Counts());
  Tween::To({*node, "scale"}, 3, 1).OnDone(Counts());
  Run(5);
  first->Kill();
  EXPECT_FALSE(first);
  Tween::KillAllOf(*node, true);
  EXPECT_EQ(done, 1);
  Run(10);
  EXPECT_NEAR(picture->fill, 0.5f, 1e-5);
  EXPECT_EQ(node->Scale(), Vec3(3, 3, 3));
  EXPECT_EQ(done, 1);
}

TEST_F(TweenTest, ATweenEndsQuietlyWithItsTarget) {
  Tween::To({*node, "scale"}, 3, 1).OnDone(Counts());
  Tween::Count(*node, 0, 1, 1, [this](double) { done++; });
  Tween::Sequence(*node).Append(Tween::Count(*World::Create("other"), 0, 1, 1, [this](double) { done++; }));
  node->Destroy();
  World::FreeDestroyed();
  Run(20);
  EXPECT_EQ(done, 0);
}

TEST_F(TweenTest, ASequencePlaysInOrderAlsoAgainAndBackwards) {
  for (auto loop : {Tween::Restart, Tween::BackAndForth}) {
    node->SetPosition({});
    node->SetScale({1, 1, 1});
    Tween::Sequence(*node)
        .Append(Tween::To({*node, "at"}, Vec3{1, 0, 0}, 1).SetEase(Ease::Linear))
        .Join(Tween::To({*node, "scale"}, 2, 0.5f))
        .Append(Tween::To({*node, "at"}, Vec3{1, 4, 0}, 2).SetDelay(1).SetEase(Ease::Linear).OnDone(Counts()))
        .SetLoops(2, loop);
    Run(7, 0.5f);
    EXPECT_LT(Distance(node->Position(), {1, 3, 0}), 1e-4f);
    EXPECT_NEAR(node->Scale().x, 2, 1e-5);
    Run(2, 0.5f);  // half a second into the second round
    Vec3 wanted = loop == Tween::Restart ? Vec3{0.5f, 0, 0} : Vec3{1, 3, 0};
    EXPECT_LT(Distance(node->Position(), wanted), 1e-4f);
    Run(10, 0.5f);
    wanted = loop == Tween::Restart ? Vec3{1, 4, 0} : Vec3{};
    EXPECT_LT(Distance(node->Position(), wanted), 1e-4f);
  }
}

TEST_F(TweenTest, ShakesJumpsAndPathsArriveExactly) {
  Tween::Shake({*node, "at"}, Vec3{0.1f, 0, 0.1f}, 0.8f, 20);
  float widest = 0;
  for (int i = 0; i < 16; i++) {
    Run(1, 0.05f + 0.003f * static_cast<float>(i % 3));
    widest = std::max(widest, std::fabs(node->Position().x));
  }
  EXPECT_EQ(node->Position(), Vec3());
  EXPECT_GT(widest, 0.02f);
  EXPECT_LE(widest, 0.1f);

  Tween::Jump({*node, "at"}, Vec3{4, 0, 0}, Vec3{0, 5, 0}, 1).SetEase(Ease::Linear);
  Run(1, 0.5f);
  EXPECT_LT(Distance(node->Position(), {2, 5, 0}), 1e-4f);
  Run(1, 0.5f);
  EXPECT_LT(Distance(node->Position(), {4, 0, 0}), 1e-4f);

  Tween::Along({*node, "at"}, {{5, 1, 0}, {6, 0, 0}}, 1).SetEase(Ease::Linear);
  Run(1, 0.5f);
  EXPECT_LT(Distance(node->Position(), {5, 1, 0}), 1e-4f);
  Run(1, 0.5f);
  EXPECT_LT(Distance(node->Position(), {6, 0, 0}), 1e-4f);
}

namespace {
struct Dancer : Component {
  std::string steps;
  Task<> Dance() {
    co_await Tween::To({GetNode(), "scale"}, 2, 0.3f).Over();
    steps += "grown ";
    co_await Tween::To({GetNode(), "scale"}, 1, 0.3f).Over();
    steps += "small ";
  }
};
}  // namespace

TEST_F(TweenTest, ATaskWaitsForItsEndKilledOrNot) {
  auto* dancer = node->Add<Dancer>();
  dancer->Dance();
  for (int i = 0; i < 4; i++) Run(1), TaskLoop::Resume();
  EXPECT_EQ(dancer->steps, "grown ");
  Tween::KillAllOf(*node);
  TaskLoop::Resume();
  EXPECT_EQ(dancer->steps, "grown small ");
}

TEST_F(TweenTest, ListenersMayStartAndKillWhileTweensRun) {
  Tween& sequence = Tween::Sequence(*node);
  for (int i = 0; i < 3; i++)
    sequence.Append(Tween::By({*node, "at"}, Vec3{1, 0, 0}, 0.1f).OnDone([this] {
      done++;
      Tween::KillAllOf(*node);
      for (int k = 0; k < 20; k++) Tween::To({*node, "scale"}, 2, 0.1f);
    }));
  Run(10);
  EXPECT_EQ(done, 1);
  EXPECT_EQ(node->Scale(), Vec3(2, 2, 2));
}
