#include <gtest/gtest.h>

#include "engine/Content.h"
#include "engine/World.h"
#include "game/common/Res.h"
#include "tests/TestFolder.h"
#include "ui/Graphics.h"
#include "ui/WorldText.h"

TEST(Res, AnImageKeepsItsPictureUntilThereIsAnother) {
  TestFolder content;
  content.Write("icons/coin.png", "");
  Content::Open(content.path);
  Image& image = *World::Create("icon")->Add<Image>();
  WorldText& sign = *World::Create("sign")->Add<WorldText>();
  for (auto [asked, shown] : {std::pair{"coin", "coin"}, {"no such picture", "coin"}, {"", ""}}) {
    Util::Res::LoadSprite(image, asked);
    EXPECT_EQ(image.sprite, shown);
    Util::Res::LoadSprite(sign, asked);
    EXPECT_EQ(sign.text.find("coin") != std::string::npos, shown == std::string("coin"));
  }
  World::Reset();
}
