#include "ScreenFixture.h"

namespace {
struct NoTicketsTest : ScreenFixture {};

TEST_F(NoTicketsTest, LinksToUnclaimedRewardsAreMarked) {
  StartUp();  // each player has a free card of each kind
  const std::string rows = "UITipNoTickets/center/bg/layout/";
  for (bool isClaimed : {false, true}) {
    Show("UITipNoTickets");
    EXPECT_EQ(At(rows + "VipGuide/m_goRedVip").IsActive(), !isClaimed);
    EXPECT_TRUE(At(rows + "GiftGuide/m_goRedGift").IsActive());
    EXPECT_FALSE(At(rows + "TaskGuide/m_goRedTask").IsActive());
    EXPECT_FALSE(At(rows + "ShopGuide").IsActive());  // closed on the island too
    for (auto* card : Profile().monthlyCardData.GetClaimableCards("Vip"))
      Profile().monthlyCardData.MarkCardAsClaimedToday(card);
    At("UITipNoTickets/m_btnMask").Get<Button>()->Click();
    RunFrames(3);
    EXPECT_FALSE(IsOpen("UITipNoTickets"));
  }
}
}  // namespace
