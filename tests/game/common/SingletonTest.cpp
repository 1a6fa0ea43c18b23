#include <gtest/gtest.h>

#include "base/Task.h"
#include "engine/World.h"
#include "framework/FrameLoop.h"
#include "game/common/LogicSystem.h"

namespace {
std::string calls;

struct Service : Singleton<Service> {
  void Init() override {
    calls += "init ";
    Wait();
  }
  ~Service() override { calls += "~service "; }
  Task<> Wait() {
    co_await NextFrame(2);
    calls += "waited ";
  }
};
struct Later : Singleton<Later> {
  void Init() override { Service::Instance(); }
  ~Later() override { calls += "~later "; }
};

struct Profile : SingletonBehaviour<Profile> {
  void OnLoad() override { calls += &Instance() == this ? "load " : "wrong "; }
  void Destroyed() override { calls += "gone "; }
};

struct Beat : BehaviourSingleton<Beat> {
  void Awake() override { calls += "awake "; }
  void Start() override { calls += "start "; }
  void Update() override { calls += "update "; }
  void OnPause() override { calls += "pause "; }
  void OnResume() override { calls += "resume "; }
};

struct SingletonTest : testing::Test {
  SingletonTest() { calls.clear(); }
  ~SingletonTest() override { FrameLoop::Reset(); }
};
}  // namespace

TEST_F(SingletonTest, LivesFromTheFirstAccessToItsReleaseAndBeginsAnew) {
  EXPECT_FALSE(Service::IsValid());
  Service* first = &Service::Instance();
  EXPECT_EQ(first, &Service::Instance());
  EXPECT_EQ(first, SingletonSystem::GetSingleton(ClassName(typeid(Service))));
  first->Release();
  first->Release();
  EXPECT_FALSE(Service::IsValid());
  EXPECT_EQ(nullptr, SingletonSystem::GetSingleton(ClassName(typeid(Service))));
  EXPECT_EQ(calls, "init ");  // still in memory: the call may come from itself
  Service::Instance();
  FrameLoop::Run(0.02);
  FrameLoop::End();
  EXPECT_EQ(calls, "init init ~service ");
  FrameLoop::Run(0.02);
  EXPECT_EQ(calls, "init init ~service waited ");  // the first one's task ended with it
}

TEST_F(SingletonTest, TheGameEndsServicesBeforeThoseTheyAskedFor) {
  Later::Instance();
  Profile::Instance();
  FrameLoop::Reset();
  EXPECT_EQ(calls, "init load gone ~later ~service ");
  EXPECT_FALSE(Later::IsValid() || Service::IsValid() || Profile::IsValid());
  Later::Instance();  // and once more in the same process
  FrameLoop::Reset();
  EXPECT_FALSE(Service::IsValid());
}

TEST_F(SingletonTest, ABehaviourSurvivesScenesAndStartsAgainAfterItsRelease) {
  Profile* first = &Profile::Instance();
  World::DestroyScene();
  EXPECT_EQ(first, &Profile::Instance());
  Profile::Release();
  EXPECT_FALSE(Profile::IsValid());
  EXPECT_NE(first, &Profile::Instance());  // although the old one is still in memory
  EXPECT_EQ(calls, "load gone load ");
}

TEST_F(SingletonTest, ContentMayBringTheNodeButNoSecondOne) {
  Node* brought = World::Create(ClassName(typeid(Profile)));
  EXPECT_EQ(&Profile::Instance().GetNode(), brought);
  Ref<Node> second = World::Create("copy");
  second->Add<Profile>();
  EXPECT_FALSE(second);
  EXPECT_EQ(&Profile::Instance().GetNode(), brought);
  EXPECT_EQ(calls, "load gone ");
}

TEST_F(SingletonTest, BehaviourSingletonsStartOnceAndHearOfPause) {
  Beat& beat = Beat::Instance();
  BehaviourSingleSystem& system = BehaviourSingleSystem::Instance();
  system.OnUpdate();
  system.OnUpdate();
  system.OnApplicationPause(true);
  system.OnApplicationPause(false);
  EXPECT_EQ(calls, "awake start update update pause resume ");
  system.UnRegSingleton(beat);
  system.OnUpdate();
  EXPECT_EQ(calls, "awake start update update pause resume ");
}
