// Purchases are delivered also when the store, or the game itself, fails.
#include "ScreenFixture.h"
#include "game/common/StorePlatform.h"
#include "game/config/ResType.h"
#include "game/config/Shop.h"
#include "game/screens/common/Buying.h"
#include "game/screens/common/ProductButton.h"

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

TEST_F(BuyingTest, AnOfferActsOnlyWhenItsTapHasBroughtTheProduct) {
  const std::string card = "UIVipSystemPanel/item/m_goShopScroll/Viewport/m_goPoolContent/m_itemMonthlyNormal/m_btnBuy";
  Show("UIVipSystemPanel");
  int successes = 0;
  At(card).Get<ProductButton>()->OnSuccess.Add(&Wallet(), [&] { successes++; });
  for (const bool isPaid : {false, true}) {
    till.takesMoney = isPaid;
    till.answer = isPaid ? PaymentResult::Paid : PaymentResult::Refused;
    Tap(card);
    Seconds(0.5);
    EXPECT_EQ(successes, isPaid ? 1 : 0);
  }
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

// ---- The store on a computer

struct StandInStoreTest : ScreenFixture {
  void Begin() {  // a new game
    Quit();
    for (const char* copy : {"GameSave.dat", "GameSave.old"}) File::Delete(Path(copy));
    Preferences.Set("StandInStore.Trades", "[]");  // one that is not confirmed yet would reach the new game
    Start();
    StartUp();
    Save();
  }
  void KillAndRestart() {
    Kill();
    Start();
    StartUp();
  }
  // An older copy of the same game, from another device, goes on in place of this one.
  static void GoOnWith(const std::string& copy) {
    const auto paid = Purchases().PaidProducts;
    GameSaveStore::SetJsonRoot(copy);
    GameData::Release();
    StartUp();
    for (const auto& [trade, product] : paid) Purchases().PaidProducts[trade] = product;
  }
  static void SayYes() { Tap("UIConfirmDialog/center/m_btnOk"); }
};

TEST_F(StandInStoreTest, WhateverHappensTheGoodsComeOnce) {
  const struct {
    const char* what;
    void (*happens)(StandInStoreTest&);
  } cases[] = {
      {"nothing", [](StandInStoreTest&) { SayYes(); }},
      {"a new day begins while the question is open",
       [](StandInStoreTest&) {
         Calendar::Skip({TimeSpan::PerDay});
         Seconds(1);
         SayYes();
       }},
      {"the game is killed before the answer",
       [](StandInStoreTest& test) {
         SayYes();
         test.KillAndRestart();
       }},
      {"the game is killed before the goods are saved",
       [](StandInStoreTest& test) {
         SayYes();
         File::beforeStep = [](File::WriteStep) -> bool { throw std::runtime_error("killed"); };
         Seconds(1);
         test.Kill();
         File::beforeStep = nullptr;
         File::RemoveTemporary(test.files.path);
         test.KillAndRestart();
       }},
      {"another device goes on with an older copy",
       [](StandInStoreTest&) {
         const std::string copy = GameSaveStore::GetJsonRoot();
         SayYes();
         Seconds(1);
         Save();
         GoOnWith(copy);
       }},
  };
  for (const Config::IapProduct& product : Tables::TbIapProduct.DataList())
    for (const auto& [what, happens] : cases) {
      if (product.Price == 0) continue;
      SCOPED_TRACE(product.ProductId + ": " + what);
      Begin();
      BuyProduct(product.ProductId);
      BuyProduct(product.ProductId);  // another finger
      Seconds(0.5);
      happens(*this);
      for (int island = 0; island < 2; island++) {
        Seconds(1);
        Finish(DeliverPaid());
        Save();
        EXPECT_EQ(Purchases().GetPurchasedCount(product.ProductId), 1);
        KillAndRestart();
      }
    }
}
}  // namespace
