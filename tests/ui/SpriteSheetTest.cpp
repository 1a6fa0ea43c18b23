#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "base/Task.h"
#include "engine/Content.h"
#include "tests/Folders.h"
#include "ui/SpriteSheet.h"
#include "ui/text/RichText.h"

TEST(SpriteSheetTest, FindsPicturesByNameAndReportsMissingOnes) {
  Content::Open(ContentFolder);
  EXPECT_EQ(SpriteSheet::Find("no-such-icon"), nullptr);
  const Sprite* check = SpriteSheet::Find("check");
  ASSERT_TRUE(check);
  const PackedSprite& packed = SpriteSheet::Pack(*check);
  EXPECT_EQ(packed.size, (Vec2{128, 128}));
  const PixelPage& page = SpriteSheet::Pages()[packed.page];
  auto pixel = [&](Vec2 at) {
    Vec2 p = (Vec2{packed.uv.x, packed.uv.y} + Vec2{packed.uv.w, packed.uv.h} * at) * float(PixelPage::Size);
    return &page.pixels[(size_t(p.y) * PixelPage::Size + size_t(p.x)) * 4];
  };
  EXPECT_EQ(pixel({0.42f, 0.65f})[3], 255);
  EXPECT_EQ(pixel({0.1f, 0.1f})[3], 0);
  EXPECT_EQ(pixel({0.1f, 0.1f})[0], 0);  // clear is black, or scaled edges would glow
}

TEST(SpriteSheetTest, LargePicturesAreLoadedInAdvance) {
  Content::Open(ContentFolder);
  const Sprite* well = SpriteSheet::Find("wishing-well");
  ASSERT_TRUE(well);
  for (int frame = 0; frame < 10000 && !well->packed; frame++) {
    SpriteSheet::PackNext();
    ASSERT_LE(TaskLoop::WaitingCount(), 2u) << "what is saved waits behind them";
    TaskLoop::Resume();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  ASSERT_TRUE(well->packed);
  EXPECT_EQ(well->packed->size, (Vec2{1280, 1100}));
  const PixelPage& page = SpriteSheet::Pages()[well->packed->page];
  EXPECT_EQ(page.width * page.height, 1280 * 1100);  // the card keeps no more than the picture
}

TEST(SpriteSheetTest, SpritesOutliveTheirContentAndBrokenFilesAreEmpty) {
  Content::Open(ContentFolder);
  const Sprite* knife = SpriteSheet::Find("butterknife");
  std::string folder = testing::TempDir() + "/sprites";
  std::filesystem::create_directories(folder + "/icons");
  std::ofstream(folder + "/icons/broken.png") << "no picture";
  std::ofstream(folder + "/icons/borders.txt") << "broken 24\n";
  Content::Open(folder);
  EXPECT_EQ(SpriteSheet::Find("butterknife"), nullptr);
  EXPECT_GT(SpriteSheet::Pack(*knife).uv.w, 0);
  const Sprite* broken = SpriteSheet::Find("broken");
  ASSERT_TRUE(broken);
  EXPECT_EQ(broken->border, 24);
  EXPECT_EQ(SpriteSheet::Pack(*broken).uv.w, 0);
  RichText text;
  text.Set("<sprite name=\"broken\"/>");
  EXPECT_TRUE(text.Glyphs({500, 100}, 1).empty());  // there may be no page yet that it could be on
  Content::Open(ContentFolder);
}
