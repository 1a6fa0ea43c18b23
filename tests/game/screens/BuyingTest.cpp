// Purchases are delivered also when the store, or the game itself, fails.
#include "ScreenFixture.h"
#include "game/common/StorePlatform.h"
#include "game/screens/common/Buying.h"

namespace {
// A store whose memory outlives the game.
struct Till {
  PaymentResult answer = PaymentResult::Paid;
  bool takesMoney = true;
  double delay = 0;  // seconds until it lists unconfirmed trades
  int payments = 0;
  std::vector<PaidTrade> unconfirmed;
} till;

struct BuyingTest : ScreenFixture {
  const StorePlatform real = Store;
  BuyingTest() {
    till = {};
    Store.Pay = [](std::string productId) -> Task<PaymentResult> {
      if (till.takesMoney) till.unconfirmed.push_back({std::to_string(++till.payments), productId});
      co_return till.answer;
    };
    Store.GetUnconfirmedTrades = []() -> Task<std::vector<PaidTrade>> {
      if (till.delay > 0) co_await DelayReal(till.delay);
      co_return till.unconfirmed;
    };
    Store.ConfirmTrade = [](std::string number) {
      std::erase_if(till.unconfirmed, [&](const PaidTrade& trade) { return trade.Number == number; });
    };
    StartUp();
    Save();
  }
  ~BuyingTest() override { Store = real; }
  static int Tokens() { return Wallet().GetRes(ResType::GotchaCoin); }
};

constexpr int Pocket = 396;  // tokens in the smallest pack

TEST_F(BuyingTest, ATradeIsConfirmedWhenTheSaveHoldsIt) {
  const int before = Tokens();
  EXPECT_TRUE(Finish(BuyProduct("tokens_1")));
  EXPECT_EQ(Tokens(), before + Pocket);
  Save();
  RunFrames(2);
  EXPECT_TRUE(till.unconfirmed.empty());
}

TEST_F(BuyingTest, AKilledGameDeliversTheNextTime) {
  const int before = Tokens();
  for (const bool isSaved : {false, true}) {  // by the time it is killed
    BuyProduct("tokens_1");
    const std::vector<PaidTrade> paid = till.unconfirmed;
    if (isSaved) Save();
    till.unconfirmed = paid;  // the store got no confirmation
    Kill();
    Start();
    StartUp();
    for (int i = 0; i < 2; i++) Finish(DeliverPaid());
    EXPECT_EQ(Tokens(), before + Pocket * (isSaved ? 2 : 1));
    Save();
    RunFrames(2);
    EXPECT_TRUE(till.unconfirmed.empty());
  }
}

TEST_F(BuyingTest, WithoutAnAnswerNothingIsPaidTwice) {
  const int before = Tokens();
  till.answer = PaymentResult::Silent;
  EXPECT_FALSE(Finish(BuyProduct("tokens_1")));
  EXPECT_EQ(Tokens(), before);
  EXPECT_TRUE(Finish(BuyProduct("tokens_1")));
  EXPECT_EQ(Tokens(), before + Pocket);
  EXPECT_EQ(till.payments, 1);
}

// The island asks the store for open deliveries, and the player buys before the answer.
TEST_F(BuyingTest, AProductDeliveredWhileItsOfferIsOpenIsNotSoldAgain) {
  const std::string offers = "UIVipSystemPanel/item/m_goShopScroll/Viewport/m_goPoolContent/";
  const std::string buyCard = offers + "m_itemMonthlyNormal/m_btnBuy",
                    buyAds = offers + "m_itemRemoveAds/buy/m_btnPurchase";
  till.unconfirmed = {{"late1", "card_cocoa"}, {"late2", "s.remove_ads"}};
  Show("UIVipSystemPanel");
  EXPECT_TRUE(At(buyCard).IsActiveInTree() && At(buyAds).IsActiveInTree());
  till.delay = 0.2;
  DeliverPaid();
  RunFrames(3);
  EXPECT_TRUE(Finish(BuyProduct("s.remove_ads")));
  EXPECT_EQ(till.payments, 0);
  EXPECT_FALSE(At(buyCard).IsActiveInTree() || At(buyAds).IsActiveInTree());
}

// Two players take turns on this computer.
TEST_F(BuyingTest, TheStoreDeliversOnlyToTheBuyer) {
  Store = real;
  GameSaveStore::SetUserId("anna");
  Store.Pay("tokens_1");
  Seconds(0.5);
  Tap("UIConfirmDialog/center/m_btnOk");
  Seconds(1);
  for (const auto& [player, open] : {std::pair("ben", 0u), std::pair("anna", 1u)}) {
    GameSaveStore::SetUserId(player);
    EXPECT_EQ(Finish(Store.GetUnconfirmedTrades()).size(), open) << player;
  }
}

TEST_F(BuyingTest, WithoutAPaymentNothingIsDelivered) {
  till.takesMoney = false;
  for (PaymentResult answer : {PaymentResult::Cancelled, PaymentResult::Refused, PaymentResult::Failed}) {
    till.answer = answer;
    EXPECT_FALSE(Finish(BuyProduct("starter")));
  }
  EXPECT_FALSE(Profile().purchaseData.IsPurchased("starter"));
}
}  // namespace
