#include <gtest/gtest.h>

#include <fstream>

#include "engine/Content.h"
#include "engine/Node.h"
#include "engine/TreeReader.h"
#include "engine/World.h"

namespace {
std::string calls;

struct Recorder : Component {
  std::string text;
  float size = 1;
  Ref<Node> target;
  std::vector<Ref<Recorder>> friends;
  RECORD(Recorder, text, size, target, friends)
  void Created() override { calls += "C" + text + " "; }
  void Enabled() override { calls += "E" + text + " "; }
  void Started() override { calls += "S" + text + " "; }
  void Update() override { calls += "U" + text + " "; }
  void Disabled() override { calls += "D" + text + " "; }
  void Destroyed() override { calls += "X" + text + " "; }
};
REGISTER(Component, Recorder);

struct Suicide : Component {
  bool isTouchable = true;
  void Update() override {
    GetNode().Destroy();
    isTouchable = false;  // the memory is still valid
  }
};
REGISTER(Component, Suicide);

std::unique_ptr<Node> Tree(const char* text, std::vector<std::string>* mistakes = nullptr) {
  TreeReader reader("test.tree", [](std::string_view) { return nullptr; });
  auto top = reader.Read(text);
  if (mistakes)
    *mistakes = reader.Mistakes();
  else
    EXPECT_EQ(reader.Mistakes(), std::vector<std::string>{});
  return top;
}

struct NodeTest : testing::Test {
  NodeTest() { calls.clear(); }
  ~NodeTest() override { World::Reset(); }
  static void Frame() {
    World::Start();
    World::Update();
    World::FreeDestroyed();
  }
};
}  // namespace

TEST_F(NodeTest, TemplatesComeToLifeInOrder) {
  auto top = Tree("- a\n  Recorder text=1\n  - b active=false\n    Recorder text=2\n");
  EXPECT_EQ(calls, "");  // no callbacks before Spawn
  Node* a = World::Spawn(*top->Children()[0]);
  EXPECT_EQ(calls, "C1 C2 E1 ");
  Frame();
  a->Find("b")->SetActive(true);
  Frame();
  a->Destroy();
  EXPECT_EQ(calls, "C1 C2 E1 S1 U1 E2 S2 U1 U2 D1 D2 X1 X2 ");
}

TEST_F(NodeTest, LinksOfACopyLeadIntoTheCopy) {
  auto top = Tree("- a\n  Recorder target=b/c friends=[b, .]\n  - b\n    Recorder\n    - c at=(1,2,3)\n");
  Node* copy = World::Spawn(*top->Children()[0]);
  auto* recorder = copy->Get<Recorder>();
  EXPECT_EQ(recorder->target.Get(), copy->Find("b/c"));
  EXPECT_EQ(recorder->friends[0].Get(), copy->Find("b")->Get<Recorder>());
  EXPECT_EQ(recorder->friends[1].Get(), recorder);
}

TEST_F(NodeTest, ANodeMayDestroyItselfInsideItsOwnUpdate) {
  Node* node = World::Create("moth");
  Ref<Suicide> moth = node->Add<Suicide>();
  Frame();
  EXPECT_FALSE(moth);
  EXPECT_EQ(World::Find("moth"), nullptr);
  EXPECT_TRUE(World::Running<Suicide>().empty());
}

TEST_F(NodeTest, WorldPlaceSurvivesANewParent) {
  Node* parent = World::Create("parent");
  parent->SetPosition({5, 0, 0});
  parent->SetRotation(Quat::FromEuler({0, 90, 0}));
  parent->SetScale({2, 2, 2});
  Node* child = World::Create("child");
  child->SetWorldPosition({1, 2, 3});
  child->SetParent(parent);
  EXPECT_LT(Distance(child->WorldPosition(), {1, 2, 3}), 1e-5f);
  parent->SetPosition({6, 0, 0});
  EXPECT_LT(Distance(child->WorldPosition(), {2, 2, 3}), 1e-5f);
  EXPECT_NEAR(child->Scale().x, 0.5f, 1e-6f);
}

TEST_F(NodeTest, MistakesNameFileAndLineAndTheRestIsRead) {
  std::vector<std::string> mistakes;
  auto top = Tree(
      "- a\n"
      "  Recorder size=big text=\"x # y\"  # a comment\n"
      "      - too deep\n"
      "  Nonsense\n"
      "  - \"Scroll View\" at=[\n"
      "      1,2] color=#FFFFFF\n",
      &mistakes);
  ASSERT_EQ(mistakes.size(), 5u);
  const int lines[] = {2, 3, 4, 5, 5};
  for (size_t i = 0; i < 5; i++)
    EXPECT_TRUE(mistakes[i].starts_with("test.tree:" + std::to_string(lines[i]) + ": ")) << mistakes[i];
  EXPECT_EQ(top->Children()[0]->Get<Recorder>()->text, "x # y");
  EXPECT_NE(top->Children()[0]->Find("Scroll View"), nullptr);

  for (const char* line : {"  Recorder target=missing\n", "  Recorder text=\n", "  - b layer=\n"}) {
    mistakes.clear();
    Tree((std::string("- a\n") + line).c_str(), &mistakes);
    ASSERT_EQ(mistakes.size(), 1u) << line;
    EXPECT_TRUE(mistakes[0].starts_with("test.tree:2: ")) << mistakes[0];
  }
}

TEST_F(NodeTest, PartsNamedAgainOverrideThoseOfTheTemplate) {
  auto button = Tree("- Button\n  Recorder text=face size=2\n  - label\n    Recorder text=OK\n");
  TreeReader reader("test.tree", [&](std::string_view) { return button->Children()[0].get(); });
  auto top = reader.Read(
      "- buy : Button at=(1,0,0)\n  Recorder text=price\n  Recorder text=second\n  - label\n    Recorder text=Buy\n");
  Node* buy = top->Children()[0].get();
  EXPECT_EQ(buy->name, "buy");
  ASSERT_EQ(buy->Components().size(), 2u);
  EXPECT_EQ(buy->Get<Recorder>()->text, "price");
  EXPECT_EQ(buy->Get<Recorder>()->size, 2);
  ASSERT_EQ(buy->Children().size(), 1u);
  EXPECT_EQ(buy->Find("label")->Get<Recorder>()->text, "Buy");
}

TEST_F(NodeTest, RootsOfOneSceneKnowEachOther) {
  auto top = Tree("- camera\n  Recorder target=hero\n- hero\n");
  World::SpawnAll(*top);
  EXPECT_EQ(World::Find("camera")->Get<Recorder>()->target.Get(), World::Find("hero"));
}
