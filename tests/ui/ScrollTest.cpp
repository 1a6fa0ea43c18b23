#include "CanvasFixture.h"
#include "ui/Button.h"
#include "ui/Graphics.h"
#include "ui/PageScrollRect.h"
#include "ui/VirtualList.h"
#include "ui/Wheel.h"

namespace {
struct ScrollTest : CanvasFixture {
  Node* w = Show(
      "- w\n"
      "  RectTransform anchor=topLeft size=(400,500)\n"
      "  Mask\n"
      "  TouchArea\n"
      "  ScrollView content=content\n"
      "  VirtualList cell=content/cell cellSize=(100,100) columns=4\n"
      "  - content\n"
      "    RectTransform anchor=fillTop size=(0,2000)\n"
      "    - cell\n"
      "      Box\n"
      "      Button\n");
  ScrollView* view = w->Get<ScrollView>();
  VirtualList* list = w->Get<VirtualList>();
};

TEST_F(ScrollTest, FollowsTheFingerGlidesAndSpringsBack) {
  EXPECT_EQ(view->Room(), (Vec2{0, 1500}));
  EXPECT_EQ(view->NormalizedPosition().y, 1);
  Drag({200, 400}, {200, 300});
  EXPECT_NEAR(view->Offset().y, 90, 0.01f);  // the first step is too short for a drag
  Frames(60);
  EXPECT_GT(view->Offset().y, 150);
  view->SetNormalizedPosition({0, 0});
  EXPECT_EQ(view->Offset().y, 1500);
  Drag({200, 400}, {200, 200});
  EXPECT_GT(view->Offset().y, 1550);
  EXPECT_LT(view->Offset().y, 1700);  // less than the finger's way
  Frames(120);
  EXPECT_EQ(view->Offset().y, 1500);
  view->content->SetSize({0, 100});  // fits now
  Frames(120);
  EXPECT_EQ(view->Offset().y, 0);
}

TEST_F(ScrollTest, FadesAtTheEndsWhereTheContentGoesOn) {
  auto* text = Show(
                   "- text\n"
                   "  ScrollView content=view/content viewport=view\n"
                   "  - view\n"
                   "    RectTransform anchor=topLeft size=(400,500)\n"
                   "    Mask\n"
                   "    - content\n"
                   "      RectTransform anchor=fillTop size=(0,2000)\n"
                   "      Image solid=true\n")
                   ->Get<ScrollView>();
  const std::pair<float, Vec2> cases[] = {{0, {-64, 500}}, {32, {-32, 500}}, {750, {0, 500}}, {1500, {0, 564}}};
  for (const auto& [offset, fade] : cases) {
    text->SetOffset({0, offset});
    Frames();
    EXPECT_EQ(CanvasFixture::list.items.at(0).fade, fade) << offset;
  }
}

TEST_F(ScrollTest, TheBarMovesDownWithThePlace) {
  Node* pane = Show(
      "- pane\n"
      "  RectTransform anchor=topLeft size=(400,500)\n"
      "  ScrollView content=content bar=bar\n"
      "  - content\n"
      "    RectTransform anchor=fillTop size=(0,2000)\n"
      "  - bar\n"
      "    ScrollBar vertical=true handle=handle\n"
      "    - handle\n");
  auto handle = [&] { return RectTransform::Of(*pane->Find("bar/handle")).ScreenRect(); };
  pane->Get<ScrollView>()->SetOffset({0, 300});
  EXPECT_NEAR(handle().y, 75, 0.1f);
  pane->Get<ScrollView>()->SetOffset({0, 1500});
  EXPECT_NEAR(handle().Bottom(), 500, 0.1f);
}

TEST_F(ScrollTest, TheWheelMovesWhatLiesUnderIt) {
  Frames();
  TurnWheel({200, 200}, {0, -1});
  const float step = view->Offset().y;
  EXPECT_GT(step, 50);
  TurnWheel({900, 200}, {0, -1});  // beside it
  EXPECT_EQ(view->Offset().y, step);
  TurnWheel({200, 200}, {0, -100});
  EXPECT_EQ(view->Offset().y, 1500);
  TurnWheel({200, 200}, {0, 100});
  EXPECT_EQ(view->Offset().y, 0);
}

TEST_F(ScrollTest, ADragIsNoTap) {
  int taps = 0;
  list->Show(1000, [&](Node& cell, int) {
    if (cell.tag.empty()) cell.Get<Button>()->onClick.Add(w, [&] { taps++; });
    cell.tag = "bound";
  });
  Tap({50, 50});
  EXPECT_EQ(taps, 1);
  Drag({50, 450}, {50, 440});  // trembling
  EXPECT_EQ(taps, 2);
  Drag({50, 450}, {50, 400});
  Drag({50, 300}, {50, 350});
  EXPECT_EQ(taps, 2);
}

TEST_F(ScrollTest, OnlyVisibleCellsExist) {
  std::map<Node*, int> shown;
  auto fill = [&](Node& cell, int index) { shown[&cell] = index; };
  list->Show(1001, fill);
  EXPECT_EQ(view->content->Size().y, 251 * 100);
  for (float offset : {0.f, 50.f, 12345.f, 24600.f, 300.f}) {
    view->SetOffset({0, offset});
    Frames();
    for (int row = 0; row < 6; row++) {  // the first and the last are cut
      int index = (static_cast<int>(offset) / 100 + row) * 4 + 1;
      if (index >= 1001) continue;
      Node* cell = list->CellOf(index);
      ASSERT_TRUE(cell) << index;
      EXPECT_EQ(shown[cell], index);
      Rect at = RectTransform::Of(*cell).ScreenRect();
      EXPECT_NEAR(at.y, static_cast<float>(index / 4) * 100 - offset, 0.01f);
      EXPECT_EQ(at.x, 100);
    }
  }
  EXPECT_LE(shown.size(), 28u);
  list->ScrollTo(1000);
  EXPECT_TRUE(list->CellOf(1000));
  list->Show(2, fill);
  Frames(60);
  EXPECT_TRUE(list->CellOf(1));
  EXPECT_EQ(list->CellOf(2), nullptr);
  EXPECT_EQ(view->Offset().y, 0);
}

TEST_F(ScrollTest, PagesSnap) {
  Node* pages = Show(
      "- pages\n"
      "  RectTransform anchor=topLeft at=(1000,0) size=(200,100)\n"
      "  TouchArea\n"
      "  ScrollView content=content horizontal=true vertical=false\n"
      "  PageScrollRect\n"
      "  - content\n"
      "    RectTransform anchor=topLeft size=(700,100)\n");
  auto* scroll = pages->Get<PageScrollRect>();
  auto position = [&] { return pages->Get<ScrollView>()->NormalizedPosition().x; };
  int changes = 0;
  scroll->OnPageChanged.Add(pages, [&] { changes++; });
  scroll->SetToPage(1);  // not counted yet
  Frames(3);
  ASSERT_EQ(scroll->PageCount(), 4);
  scroll->SetToPage(4);
  EXPECT_EQ(changes, 0);
  scroll->SetToPage(3);
  EXPECT_EQ(position(), 1);
  scroll->ScrollToPreviousPage();
  scroll->ScrollToPreviousPage();  // ignored while the view scrolls
  Frames(30);
  EXPECT_NEAR(position(), 2 / 3.f, 1e-4f);
  EXPECT_EQ(changes, 2);
  Drag({1050, 50}, {1180, 50});
  Frames(30);
  EXPECT_EQ(scroll->CurrentPage, 1);
  EXPECT_NEAR(position(), 1 / 3.f, 1e-4f);

  Drag({1150, 50}, {1090, 50});  // less than half a page
  Frames(30);
  EXPECT_EQ(scroll->CurrentPage, 1);
  EXPECT_NEAR(position(), 1 / 3.f, 1e-4f);
}

TEST_F(ScrollTest, PagesFollowTheSizeOfTheirView) {
  Node* pages = Show(
      "- pages\n"
      "  RectTransform anchor=topLeft size=(200,100)\n"
      "  ScrollView content=content horizontal=true vertical=false\n"
      "  PageScrollRect\n"
      "  - content\n"
      "    RectTransform anchor=fill\n"
      "    - 1\n"
      "    - 2\n"
      "    - gone active=false\n"
      "    - 3\n");
  auto* scroll = pages->Get<PageScrollRect>();
  Frames(3);
  scroll->SetToPage(1);
  for (const float width : {200.f, 520.f, 130.f}) {
    pages->Get<RectTransform>()->SetSize({width, 100});
    Frames(2);
    EXPECT_EQ(scroll->PageCount(), 3);
    EXPECT_EQ(pages->Find("content/2")->Get<RectTransform>()->ScreenRect(), (Rect{0, 0, width, 100}));
  }
}

TEST_F(ScrollTest, AFingerAcrossThePagesMovesTheListAroundThem) {
  Node* list = Show(
      "- list\n"
      "  RectTransform anchor=topLeft at=(1000,0) size=(200,300)\n"
      "  TouchArea\n"
      "  ScrollView content=content\n"
      "  - content\n"
      "    RectTransform anchor=topLeft size=(200,900)\n"
      "    - pages\n"
      "      RectTransform anchor=topLeft size=(200,300)\n"
      "      TouchArea\n"
      "      ScrollView content=inner horizontal=true vertical=false\n"
      "      PageScrollRect\n"
      "      - inner\n"
      "        RectTransform anchor=topLeft size=(600,300)\n");
  Frames(3);
  auto* pages = list->Find("content/pages")->Get<PageScrollRect>();
  Drag({1100, 250}, {1100, 100});
  EXPECT_GT(list->Get<ScrollView>()->Offset().y, 100);
  Frames(120);
  EXPECT_EQ(pages->CurrentPage, 0);
  list->Get<ScrollView>()->SetNormalizedPosition({0, 1});
  Drag({1190, 50}, {1010, 50});
  Frames(60);
  EXPECT_EQ(pages->CurrentPage, 1);
  EXPECT_EQ(list->Get<ScrollView>()->Offset().y, 0);
}
}  // namespace
