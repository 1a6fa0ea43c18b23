#include "CanvasFixture.h"
#include "ui/Layouts.h"

namespace {
struct LayoutTest : CanvasFixture {};

struct Case {
  const char* tree;
  Rect expected;  // of the node "x" on the screen
};

TEST_F(LayoutTest, PlacesRectangles) {
  const Case cases[] = {
      {"- w\n"
       "  - x\n"
       "    RectTransform anchor=topLeft at=(112,32) size=(136,100)",
       {112, 32, 136, 100}},
      {"- w\n"
       "  - x\n"
       "    RectTransform anchor=bottomRight at=(-48,-24) size=(100,50)",
       {1772, 1006, 100, 50}},
      {"- w\n"
       "  - x\n"
       "    RectTransform anchor=fill margin=(10,20,30,40)",
       {10, 20, 1880, 1020}},
      {"- w\n"
       "  - x\n"
       "    RectTransform anchor=fillTop size=(-200,92)",
       {100, 0, 1720, 92}},
      // A node without a line of its own fills its parent.
      {"- w\n"
       "  RectTransform anchor=center size=(400,300)\n"
       "  - x",
       {760, 390, 400, 300}},
      // Scale and turn work around the pivot.
      {"- w\n"
       "  - x turn=(0,0,90) scale=2\n"
       "    RectTransform anchor=center size=(100,50)",
       {910, 440, 100, 200}},
      {"- w\n"
       "  RectTransform anchor=topLeft size=(300,300)\n"
       "  ColumnLayout padding=(10,20) spacing=5 stretch=true\n"
       "  - a\n"
       "    RectTransform size=(50,100)\n"
       "  - hidden active=false\n"
       "    RectTransform size=(50,100)\n"
       "  - x\n"
       "    RectTransform size=(50,40)",
       {10, 125, 280, 40}},
      {"- w\n"
       "  RectTransform anchor=topLeft size=(300,100)\n"
       "  RowLayout spacing=10 align=(0,0.5)\n"
       "  - a\n"
       "    RectTransform size=(50,40)\n"
       "  - x\n"
       "    RectTransform size=(50,40)\n"
       "    LayoutElement flexible=(1,0)\n"
       "  - b\n"
       "    RectTransform size=(30,40)",
       {60, 30, 200, 40}},
      {"- w\n"
       "  RectTransform anchor=topLeft size=(250,300)\n"
       "  GridLayout cell=(100,80) spacing=(10,20)\n"
       "  - a\n"
       "  - b\n"
       "  - x",
       {0, 100, 100, 80}},
      // Cells that grow until they fill the row.
      {"- w\n"
       "  RectTransform anchor=topLeft size=(250,300)\n"
       "  GridLayout cell=(100,80) spacing=(10,20) stretch=true\n"
       "  - a\n"
       "  - x",
       {130, 0, 120, 80}},
      // A picture covers its place and keeps its shape.
      {"- w\n"
       "  RectTransform anchor=topLeft size=(200,300)\n"
       "  - x\n"
       "    CoverPlace shape=2",
       {-200, 0, 600, 300}},
      // Content is shown as large as its place allows, in the middle of it.
      {"- w\n"
       "  RectTransform anchor=topLeft size=(200,300)\n"
       "  - x\n"
       "    ZoomToPlace content=(50,25)",
       {0, 100, 200, 100}},
      // A group without a size of its own is as large as its content, also inside another group.
      {"- w\n"
       "  RectTransform anchor=topLeft size=(500,0)\n"
       "  ColumnLayout spacing=10\n"
       "  FitContent\n"
       "  - inner\n"
       "    ColumnLayout padding=5\n"
       "    RectTransform\n"
       "    - a\n"
       "      RectTransform size=(60,70)\n"
       "  - x\n"
       "    RectTransform size=(20,30)",
       {0, 90, 20, 30}},
  };
  for (const Case& c : cases) {
    Node* w = Show(c.tree);
    Rect got = RectOf(w, "x").ScreenRect();
    EXPECT_NEAR(got.x, c.expected.x, 0.01f) << c.tree;
    EXPECT_NEAR(got.y, c.expected.y, 0.01f) << c.tree;
    EXPECT_NEAR(got.w, c.expected.w, 0.01f) << c.tree;
    EXPECT_NEAR(got.h, c.expected.h, 0.01f) << c.tree;
    w->Destroy();
  }
}

TEST_F(LayoutTest, FollowsEveryChange) {
  Node* w = Show(
      "- w\n"
      "  RectTransform anchor=topLeft size=(500,0)\n"
      "  ColumnLayout\n"
      "  FitContent\n"
      "  - a\n"
      "    RectTransform size=(50,10)\n"
      "  - b\n"
      "    RectTransform size=(50,20)\n"
      "  - c\n"
      "    RectTransform size=(50,40)");
  auto height = [&] { return RectTransform::Of(*w).Size().y; };
  EXPECT_EQ(height(), 70);
  w->Find("b")->SetActive(false);
  EXPECT_EQ(height(), 50);
  RectOf(w, "a").SetSize({50, 100});
  EXPECT_EQ(height(), 140);
  w->Find("c")->SetSiblingIndex(0);
  EXPECT_EQ(RectOf(w, "a").ScreenRect().y, 40);
  w->Find("a")->Copy(w);
  EXPECT_EQ(height(), 240);
  w->Find("c")->Destroy();
  EXPECT_EQ(height(), 200);
  World::Create("plain", w);  // has no size, and changes nothing
  EXPECT_EQ(height(), 200);
}

TEST_F(LayoutTest, MovesWithoutLayoutAndByName) {
  Node* w = Show(
      "- w\n"
      "  RectTransform anchor=topLeft size=(500,500)\n"
      "  - x\n"
      "    RectTransform anchor=topLeft at=(10,10) size=(50,10)");
  RectTransform& x = RectOf(w, "x");
  EXPECT_EQ(x.ScreenRect().x, 10);
  x.SetAt({30, 10});
  EXPECT_EQ(x.ScreenRect().x, 30);
  x.PlaceAt({200, 100});
  EXPECT_EQ(x.At(), (Vec2{200, 100}));
  // Animations know fields only.
  const Type& type = TypeOf<RectTransform>();
  ReadText(TypeOf<Vec2>(), FindField(type, "at")->In(&x), "(70,10)");
  ReadText(TypeOf<Vec2>(), FindField(type, "size")->In(&x), "(80,10)");
  Frames(2);
  EXPECT_EQ(x.ScreenRect(), (Rect{70, 10, 80, 10}));
}

TEST_F(LayoutTest, FitsEveryScreen) {
  Node* w = Show(
      "- w\n"
      "  SafeArea\n"
      "  - x\n"
      "    RectTransform anchor=topLeft size=(10,10)");
  EXPECT_EQ(RectOf(w, "x").ScreenRect().x, 48);
  Canvas::SetScreen({2400, 1080}, {88, 0, 0, 0});
  EXPECT_EQ(RectOf(w, "x").ScreenRect().x, 112);
  EXPECT_EQ(Canvas::Size(), (Vec2{2400, 1080}));
  Canvas::SetScreen({1024, 768});  // a tablet is higher
  EXPECT_NEAR(Canvas::Size().y, 1440, 0.01f);
  EXPECT_NEAR(RectTransform::Of(*w).Size().x, 1920 - 96, 0.01f);
  EXPECT_NEAR(RectTransform::Of(*w).Size().y, 1440, 0.01f);
}
}  // namespace
