#include <gtest/gtest.h>

#include "base/Task.h"
#include "framework/Event.h"
#include "framework/FrameLoop.h"
#include "framework/Procedure.h"

namespace {
Event<int> GotoBattle{"GotoBattle"};
std::string procedureCalls;

struct Battle : Procedure {
  void OnEnter(ProcedureMachine& machine) override {
    procedureCalls += "battle" + std::to_string(*machine.GetData<int>("floor")) + " ";
  }
  void OnLeave(ProcedureMachine&, bool isShutdown) override { procedureCalls += isShutdown ? "shutdown " : "leave "; }
  void OnDestroy(ProcedureMachine&) override { procedureCalls += "destroy "; }
};

struct Hub : Procedure {
  void OnEnter(ProcedureMachine&) override {
    procedureCalls += "hub ";
    GotoBattle.Add<&Hub::Goto>(this);
    Wait();
  }
  void OnLeave(ProcedureMachine& machine, bool) override { machine.Change<Hub>(); }  // refused
  void Goto(int floor) {
    Procedures.SetData("floor", floor);
    Procedures.Change<Battle>();
    procedureCalls += "sent ";
  }
  Task<> Wait() {
    co_await NextFrame();
    procedureCalls += "waited ";
  }
};

// Replaces all procedures from its own update, as the start-up does.
struct Start : Procedure {
  bool isTouchable = true;
  ~Start() override { procedureCalls += "freed "; }
  void OnUpdate(ProcedureMachine& machine, float, float) override {
    machine.Restart<Hub, Battle>();
    isTouchable = false;
  }
};

struct ProcedureTest : testing::Test {
  ProcedureTest() { procedureCalls.clear(); }
  ~ProcedureTest() override { FrameLoop::Reset(); }
};
}  // namespace

TEST_F(ProcedureTest, ARequestSwitchesInsideItsEventAndEndsTheOldProceduresTasks) {
  Procedures.Restart<Hub, Battle>();
  GotoBattle.Send(7);
  EXPECT_EQ(procedureCalls, "hub battle7 sent ");
  GotoBattle.Send(8);  // the hub listens no more
  FrameLoop::Run(0.02);
  EXPECT_EQ(procedureCalls, "hub battle7 sent ");
  Procedures.Change<Hub>();
  FrameLoop::Run(0.02);
  EXPECT_EQ(procedureCalls, "hub battle7 sent leave hub waited ");
}

TEST_F(ProcedureTest, AProcedureMayReplaceAllFromItsUpdate) {
  Procedures.Restart<Start>();
  FrameLoop::Run(0.02);
  EXPECT_EQ(procedureCalls, "hub waited ");
  FrameLoop::End();
  EXPECT_EQ(procedureCalls, "hub waited freed ");
}

TEST_F(ProcedureTest, DataKeepsItsTypeUntilItIsReplaced) {
  Procedures.SetData("scene", "Stage1");
  Procedures.SetData("next", std::type_index(typeid(Battle)));
  EXPECT_EQ(*Procedures.GetData<std::string>("scene"), "Stage1");
  EXPECT_EQ(Procedures.GetData<int>("scene"), nullptr);
  EXPECT_EQ(*Procedures.GetData<std::type_index>("next"), typeid(Battle));
  Procedures.RemoveData("scene");
  EXPECT_EQ(Procedures.GetData<std::string>("scene"), nullptr);
}

TEST_F(ProcedureTest, ResetEndsTheGameAndAnotherCanStart) {
  for (int run = 0; run < 2; run++) {
    procedureCalls.clear();
    Procedures.SetData("floor", run);
    Procedures.Restart<Hub, Battle>();
    GotoBattle.Send(run);
    FrameLoop::Reset();
    EXPECT_EQ(procedureCalls, "hub battle" + std::to_string(run) + " sent shutdown destroy ");
    EXPECT_EQ(Procedures.Current(), nullptr);
  }
}
