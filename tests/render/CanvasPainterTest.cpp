#include <gtest/gtest.h>

#include "render/CanvasPainter.h"
#include "tests/render/TestScreen.h"
#include "ui/text/GlyphPages.h"

namespace {
const Color Red{1, 0, 0}, Green{0, 1, 0}, Blue{0, 0, 1}, Ground{0, 0, 0};

// A layout unit is a pixel. Pixels without an item stay black.
struct CanvasPainterTest : testing::Test {
  CanvasPainterTest() {
    TestScreen::Open();
    list.screen = {TestScreen::Width, TestScreen::Height};
  }
  DrawItem& Add(DrawItem::Kind kind, Rect rect, Color color) {
    DrawItem& item = list.items.emplace_back();
    item.kind = kind;
    item.center = rect.Center();
    item.right = {rect.w / 2, 0};
    item.down = {0, rect.h / 2};
    item.size = {rect.w, rect.h};
    item.uv = {0, 0, 1, 1};
    item.clip = {0, 0, list.screen.x, list.screen.y};
    item.style.top = item.style.bottom = color;
    return item;
  }
  void Draw(unsigned texture = 0) {
    static auto* pages = new PageTextures;
    static auto* painter = new CanvasPainter(*pages);
    DrawWith(*painter, texture);
  }
  void DrawWith(CanvasPainter& painter, unsigned texture = 0) {
    Gl::BindFramebuffer(GL_FRAMEBUFFER, 0);
    Gl::ClearColor(0, 0, 0, 1);
    Gl::Clear(GL_COLOR_BUFFER_BIT);
    painter.Draw(list, TestScreen::Width, TestScreen::Height, [=](int) { return texture; });
  }
  DrawList list;
};

TEST_F(CanvasPainterTest, BoxesShowOnlyWhatClipsMasksAndFillsLeave) {
  Add(DrawItem::Box, {0, 0, 40, 40}, Red).clip = {0, 0, 20, 40};
  DrawItem& round = Add(DrawItem::Box, {50, 0, 40, 40}, Red);
  round.round = {50, 0, 40, 40}, round.roundRadius = 20;
  Add(DrawItem::Box, {100, 0, 40, 40}, Red).fill = 0.5f;
  DrawItem& ring = Add(DrawItem::Box, {150, 0, 40, 40}, Red);
  ring.fill = 0.25f, ring.isRadial = true;
  DrawItem& turned = Add(DrawItem::Box, {200, 0, 40, 10}, Red);  // stands on its end, around the same middle
  turned.right = {0, 20}, turned.down = {-5, 0};
  DrawItem& seenThroughTurned = Add(DrawItem::Box, {250, 0, 40, 40}, Red);
  seenThroughTurned.round = {250, 15, 40, 10}, seenThroughTurned.roundRadius = 1;
  seenThroughTurned.roundTurn = Pi / 2;
  DrawItem& faded = Add(DrawItem::Box, {0, 60, 40, 120}, Red);
  faded.round = {0, 60, 40, 120}, faded.roundRadius = 1, faded.fade.y = 160;
  Draw();
  const struct {
    int x, y;
    Color color;
  } points[] = {{10, 20, Red},     {30, 20, Ground}, {70, 20, Red},     {52, 2, Ground},   {110, 20, Red},
                {130, 20, Ground}, {180, 10, Red},   {180, 30, Ground}, {160, 10, Ground}, {220, 20, Red},
                {205, 5, Ground},  {270, 5, Red},    {255, 20, Ground}, {20, 90, Red},     {20, 170, Ground}};
  for (const auto& point : points)
    EXPECT_EQ(TestScreen::At(point.x, point.y), point.color) << point.x << "," << point.y;
}

// Its inside is drawn apart from its edges.
TEST_F(CanvasPainterTest, ALargeBoxHasNoSeams) {
  BoxStyle& style = Add(DrawItem::Box, {10.4f, 10.3f, 280, 150}, Red).style;
  style.radius = 20, style.line = 6, style.lip = 10, style.lineColor = Green, style.lipColor = Blue;
  Draw();
  for (int x = 18; x < 282; x++) EXPECT_EQ(TestScreen::At(x, 80), Red) << x;
  for (int y = 18; y < 143; y++) EXPECT_EQ(TestScreen::At(150, y), Red) << y;
  const std::tuple<int, int, Color> edges[] = {{11, 11, Ground}, {13, 80, Green}, {150, 13, Green}, {150, 150, Blue}};
  for (const auto& [x, y, color] : edges) EXPECT_EQ(TestScreen::At(x, y), color) << x << "," << y;
}

TEST_F(CanvasPainterTest, PicturesOfTheRendererStandUprightOnAClearGround) {
  const uint8_t lowestRowFirst[] = {0, 0, 255, 255, 0, 0, 0, 0, 255, 0, 0, 255, 255, 0, 0, 255};
  GLuint texture = 0;
  Gl::GenTextures(1, &texture);
  Gl::BindTexture(GL_TEXTURE_2D, texture);
  Gl::TexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 2, 2, 0, GL_RGBA, GL_UNSIGNED_BYTE, lowestRowFirst);
  for (GLenum name : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) Gl::TexParameteri(GL_TEXTURE_2D, name, GL_NEAREST);
  Add(DrawItem::Box, {0, 0, 40, 40}, Green);
  Add(DrawItem::Texture, {0, 0, 40, 40}, {1, 1, 1});
  Draw(texture);
  EXPECT_EQ(TestScreen::At(10, 10), Red);
  EXPECT_EQ(TestScreen::At(10, 30), Blue);
  EXPECT_EQ(TestScreen::At(30, 30), Green);
  Gl::DeleteTextures(1, &texture);
}

TEST_F(CanvasPainterTest, MissingTexturesAreSkipped) {
  Add(DrawItem::Box, {0, 0, 40, 40}, Green);
  Add(DrawItem::Texture, {0, 0, 40, 40}, {1, 1, 1});
  Add(DrawItem::Box, {50, 0, 40, 40}, Red);
  Draw();
  EXPECT_EQ(TestScreen::At(20, 20), Green);
  EXPECT_EQ(TestScreen::At(70, 20), Red);
}

TEST_F(CanvasPainterTest, ANewPainterKnowsTheLettersOfTheLastOne) {
  PagePlace covered = GlyphPages::Solid();
  DrawItem& letter = Add(DrawItem::Glyph, {0, 0, 40, 40}, Red);
  letter.uv = covered.uv, letter.page = covered.page;
  for (int painters = 0; painters < 2; painters++) {
    PageTextures pages;
    CanvasPainter painter(pages);
    DrawWith(painter);
    EXPECT_EQ(TestScreen::At(20, 20), Red) << painters;
  }
}
}  // namespace
