#include "CanvasFixture.h"
#include "game/config/ConfigSystem.h"
#include "tests/Folders.h"
#include "ui/Button.h"
#include "ui/Graphics.h"
#include "ui/Label.h"
#include "ui/Layouts.h"

namespace {
struct PaintTest : CanvasFixture {
  // The red part of each item's colour: tests number their boxes by it.
  static std::string Order() {
    std::string order;
    for (const DrawItem& item : list.items) order += std::to_string(ToInt(item.style.top.r * 10 + 0.5f));
    return order;
  }
};

TEST_F(PaintTest, LaterNodesAndHigherCanvasesLieAbove) {
  Show(
      "- w\n"
      "  Image solid=true color=(0.1,0,0)\n"
      "  - raised\n"
      "    Canvas order=5\n"
      "    Image solid=true color=(0.9,0,0)\n"
      "  - a\n"
      "    Image solid=true color=(0.2,0,0)\n"
      "    Image solid=true color=(0.3,0,0)\n"
      "    - inner\n"
      "      Image solid=true color=(0.4,0,0)\n"
      "  - hidden active=false\n"
      "    Image solid=true color=(0.8,0,0)\n"
      "  - b\n"
      "    Image solid=true color=(0.5,0,0)\n");
  Frames();
  EXPECT_EQ(Order(), "123459");
  Show("- next\n  Image solid=true color=(0.6,0,0)\n");  // lies above all of the window before it
  Frames();
  EXPECT_EQ(Order(), "1234596");
}

TEST_F(PaintTest, AClosingWindowKeepsItsPlaceWhileItFades) {
  Show("- lower\n  Image solid=true color=(0.1,0,0)\n");
  Node* closing = Show("- closing\n  Image solid=true color=(0.2,0,0)\n");
  Show("- upper\n  Image solid=true color=(0.3,0,0)\n");
  Frames();
  Canvas::FadeOut(RectTransform::Of(*closing));
  closing->Destroy();
  Show("- next\n  Image solid=true color=(0.4,0,0)\n");
  Frames();
  EXPECT_EQ(Order(), "1234");
  EXPECT_LT(list.items[1].alpha, 1);
  EXPECT_EQ(list.items[2].alpha, 1);
  Frames(9);
  EXPECT_EQ(Order(), "134");
}

TEST_F(PaintTest, APictureRepeatsAsFarAsItsRectangleGoes) {
  Show("- w\n  RectTransform anchor=topLeft size=(250,130)\n  Image solid=true places=(100,100)\n");
  Frames();
  ASSERT_EQ(list.items.size(), 6u);
  EXPECT_EQ(list.items.back().center, (Vec2{250, 150}));
}

TEST_F(PaintTest, OnlyASolidItemOverTheWholeScreenHidesTheRest) {
  DrawItem whole;
  whole.center = {960, 540}, whole.right = {960, 0}, whole.down = {0, 540}, whole.size = {1920, 1080};
  whole.clip = {0, 0, 1920, 1080};
  const std::pair<std::function<void(DrawItem&)>, bool> covers[] = {
      {[](DrawItem&) {}, true},
      {[](DrawItem& i) { i.kind = DrawItem::Texture, i.page = 0; }, true},  // the blurred world
      {[](DrawItem& i) { i.kind = DrawItem::Texture, i.page = 1; }, false},
      {[](DrawItem& i) { i.kind = DrawItem::Picture; }, false},
      {[](DrawItem& i) { i.alpha = .9f; }, false},
      {[](DrawItem& i) { i.style.bottom.a = .9f; }, false},
      {[](DrawItem& i) { i.style.radius = 20; }, false},
      {[](DrawItem& i) { i.fill = .5f; }, false},
      {[](DrawItem& i) { i.center.x++; }, false},
      {[](DrawItem& i) { i.clip.h--; }, false}};
  for (const auto& [change, hides] : covers) {
    DrawList drawn{.items = {whole, whole, whole}};
    drawn.items[0].alpha = drawn.items[2].alpha = .5f;
    change(drawn.items[1]);
    EXPECT_EQ(drawn.DropHidden(), hides);
    EXPECT_EQ(drawn.items.size(), hides ? 2u : 3u);
  }
}

TEST_F(PaintTest, MasksAndGroupsHoldForAllInside) {
  Show(
      "- w\n"
      "  RectTransform anchor=topLeft size=(100,100)\n"
      "  Mask\n"
      "  CanvasGroup alpha=0.5\n"
      "  - far\n"
      "    RectTransform anchor=topLeft at=(200,0) size=(50,50)\n"
      "    Image solid=true color=(0.1,0,0)\n"
      "  - card\n"
      "    RectTransform anchor=topLeft at=(50,50) size=(80,80)\n"
      "    Mask radius=10\n"
      "    - picture\n"
      "      CanvasGroup alpha=0.5\n"
      "      Image solid=true color=(0.2,0,0)\n");
  Frames();
  ASSERT_EQ(list.items.size(), 1u);
  const DrawItem& picture = list.items[0];
  EXPECT_EQ(picture.clip, (Rect{50, 50, 50, 50}));
  EXPECT_EQ(picture.round, (Rect{50, 50, 80, 80}));  // keeps its corners where the list cuts it
  EXPECT_EQ(picture.alpha, 0.25f);
}

TEST_F(PaintTest, ATurnedMaskTurnsWithItsNode) {
  Show(
      "- w\n"
      "  RectTransform anchor=topLeft size=(100,20)\n"
      "  - card turn=(0,0,90)\n"
      "    Mask\n"
      "    - picture\n"
      "      Image solid=true\n");
  Frames();
  ASSERT_EQ(list.items.size(), 1u);
  const DrawItem& picture = list.items[0];
  EXPECT_NEAR(picture.round.x, 0, 1e-4);
  EXPECT_NEAR(picture.round.w, 100, 1e-4);
  EXPECT_GT(picture.roundRadius, 0);
  EXPECT_NEAR(picture.roundTurn, Pi / 2, 1e-4);
}

TEST_F(PaintTest, APressedButtonSinksWithItsContent) {
  Node* w = Show(
      "- w\n"
      "  RectTransform anchor=topLeft size=(100,100)\n"
      "  - button\n"
      "    Box style={lip=12, drop=8}\n"
      "    Button\n"
      "    - icon\n"
      "      RectTransform size=(10,10)\n"
      "      Image solid=true\n"
      "  - sign\n"
      "    RectTransform size=(10,10)\n"
      "    SinkWithButton button=button\n"
      "    Image solid=true touch=false\n");
  Pointer::Down(0, {50, 50});
  Frames(10);
  const DrawItem &box = list.items[0], &icon = list.items[1], &sign = list.items[2];
  EXPECT_EQ(box.center.y - box.down.y, 10);
  EXPECT_EQ(box.center.y + box.down.y, 100);
  EXPECT_EQ(box.style.lip, 2);
  EXPECT_EQ(icon.center.y, 60);
  EXPECT_EQ(sign.center.y, 60);
  EXPECT_EQ(RectOf(w, "button/icon").ScreenRect().Center().y, 50);  // only the look moves
}

TEST_F(PaintTest, LabelsTakeTheRoomOfTheirTextAndTellLinks) {
  Content::Open(ContentFolder);
  Node* w = Show(
      "- w\n"
      "  RectTransform anchor=topLeft size=(400,0)\n"
      "  ColumnLayout\n"
      "  FitContent\n"
      "  - text\n"
      "    RectTransform\n"
      "    Label text=\"Attacks <link=burn>burn</link>\" align=(0,0)\n");
  auto* label = w->Find("text")->Get<Label>();
  float oneLine = RectTransform::Of(*w).Size().y;
  EXPECT_GT(oneLine, 30);
  std::string link;
  label->onLink.Add(w, [&](const std::string& id, Rect area, Vec2 at) {
    link = id;
    EXPECT_TRUE(area.Contains(at));
  });
  Tap({10, oneLine / 2});
  EXPECT_EQ(link, "");
  Tap({label->WidthOf("Attacks b"), oneLine / 2});
  EXPECT_EQ(link, "burn");
  label->SetText("A text that is far too long for a single line of four hundred units");
  EXPECT_GT(RectTransform::Of(*w).Size().y, 1.9f * oneLine);
}

TEST_F(PaintTest, TheContentCheckFindsNoMistakes) {
  Content::Open(ContentFolder);
  ConfigSystem::Open(TableFolder);
  EXPECT_EQ(Content::Check(), std::vector<std::string>{});
}
// Code asks for these by name; a missing one would leave the image as it was.
TEST_F(PaintTest, PicturesThatWindowsAskForByNameExist) {
  Content::Open(ContentFolder);
  std::vector<std::string> names;
  auto add = [&](const char* start, std::initializer_list<const char*> ends) {
    for (const char* end : ends) names.push_back(std::string(start) + end);
  };
  add("itemBg_Tire", {"0", "1", "2", "3", "4", "5", "6", "7", "Suit"});
  for (const char* start : {"egg_Tire", "affix_Tire", "itemHead_Tire"}) add(start, {"1", "2", "3", "4", "5", "6"});
  add("elementIcon_", {"Thunder", "Fire", "Water", "Wind", "Knife", "Ice"});
  add("Difficulty0", {"1", "2", "3"});
  for (const char* start : {"levelUpBg_", "levelUpNameBg_", "levelUpDescBg_"})
    add(start, {"None", "Building", "Player", "Skill"});
  for (const char* start : {"mbBg_", "mbIcon_"})
    add(start, {"equipSystem", "gachaSystem", "talentSystem", "petSystem", "marketSystem"});
  add("feature_", {"taskSystem", "secretSystem", "activitySystem", "battlePassSystem", "vipSystem", "giftSystem"});
  for (const std::string& name : names) EXPECT_TRUE(Image::HasSprite(name)) << name;
  EXPECT_FALSE(Image::HasSprite("itemBg_Tire9"));
}

TEST_F(PaintTest, DrawingsFillTheImageAndTakeItsColour) {
  Content::Open(ContentFolder);
  Show(
      "- w\n"
      "  RectTransform anchor=topLeft at=(100,50) size=(200,140)\n"
      "  Image sprite=itemBg_Tire2 color=(1,0,0)\n");
  Frames();
  ASSERT_EQ(list.items.size(), 3u);  // the cell, the ground of its mark, the mark
  EXPECT_EQ(list.items[0].size, (Vec2{200, 140}));
  EXPECT_EQ(list.items[1].center, (Vec2{115, 65}));  // 46 wide, 8 beyond the corner
  EXPECT_EQ(list.items[1].size, (Vec2{46, 46}));
  for (const DrawItem& item : list.items) EXPECT_EQ(item.style.top.b, 0);
}
}  // namespace
