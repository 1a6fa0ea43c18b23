// The store on a computer, where nothing can be paid: it asks, says so, and delivers. Like a real one it remembers
// trades until they are confirmed. Scripts can make it fail.
#include "base/DateTime.h"
#include "base/Format.h"
#include "base/Preferences.h"
#include "base/Time.h"
#include "base/Worker.h"
#include "framework/FrameLoop.h"
#include "framework/Localization.h"
#include "framework/Script.h"
#include "game/common/ShowDialog.h"
#include "game/common/ShowWaiting.h"
#include "game/common/StorePlatform.h"
#include "game/player/PurchaseData.h"
#include "game/save/GameSaveStore.h"

ENUM(StoreMood, sells, refuses, fails, silent)

namespace {
constexpr char TradesKey[] = "StandInStore.Trades";
constexpr double AnswerTime = 0.5, Patience = 8;  // seconds of real time

StoreMood mood = StoreMood::sells;

struct Sale {
  std::string Number, ProductId;
  std::string Buyer;  // the owner of the save; "" without an account: the next player on this device gets it
  RECORD(Sale, Number, ProductId, Buyer)
};

std::vector<Sale> ReadTrades() {
  std::vector<Sale> trades;
  Guarded(TradesKey, [&] { trades = FromJson<std::vector<Sale>>(Json::Parse(Preferences.Get(TradesKey, "[]"))); });
  return trades;
}
void WriteTrades(const std::vector<Sale>& trades) {
  Preferences.Set(TradesKey, ToJson(trades).Write());
  Preferences.Save();
}

Task<bool> Ask(std::string productId) {
  auto answer = std::make_shared<std::optional<bool>>();
  const std::string question =
      FormatText(Localization::GetString("StandInStore:Question"), PurchaseData::GetProductPrice(productId));
  ShowConfirmDialog(
      "StandInStore:Title", question, [answer] { *answer = true; }, [answer] { *answer = false; }, "StandInStore:Buy");
  // Another question may replace this one, together with the callbacks that answer.
  co_await Until([&] { return *answer || answer.use_count() == 1; });
  co_return answer->value_or(false);
}

Task<PaymentResult> Pay(std::string productId) {
  if (!co_await Ask(productId)) co_return PaymentResult::Cancelled;
  Waiting waiting;
  if (mood == StoreMood::sells || mood == StoreMood::silent) {
    static int trades = 0;
    std::vector<Sale> all = ReadTrades();
    all.push_back({FormatText("{0}-{1}", Calendar::UtcNow().ticks, ++trades), productId, GameSaveStore::GetUserId()});
    WriteTrades(all);
  }
  co_await DelayReal(mood == StoreMood::silent ? Patience : AnswerTime);
  switch (mood) {
    case StoreMood::sells:
      co_return PaymentResult::Paid;
    case StoreMood::refuses:
      co_return PaymentResult::Refused;
    case StoreMood::fails:
      co_return PaymentResult::Failed;
    case StoreMood::silent:
      co_return PaymentResult::Silent;
  }
  co_return PaymentResult::Failed;
}

Task<std::vector<PaidTrade>> GetUnconfirmedTrades() {
  std::vector<PaidTrade> trades;
  for (const Sale& sale : ReadTrades())
    if (sale.Buyer.empty() || sale.Buyer == GameSaveStore::GetUserId()) trades.push_back({sale.Number, sale.ProductId});
  co_return trades;
}

const bool isSet = Store.Pay.Set(Pay) && Store.GetUnconfirmedTrades.Set(GetUnconfirmedTrades) &&
                   Store.ConfirmTrade.Set([](std::string number) {
                     std::vector<Sale> trades = ReadTrades();
                     std::erase_if(trades, [&](const Sale& trade) { return trade.Number == number; });
                     WriteTrades(trades);
                   });
}  // namespace

// store fails: how it answers from now on; "sells" by default.
SCRIPT_VERB(store, args) {
  mood = args.Next<StoreMood>();
  co_return;
}

// Waits until all changes are saved. Takes as many frames with a busy disk as with an idle one: the same seed must lead
// to the same state.
SCRIPT_VERB(saved, ) {
  constexpr int Frames = 10;
  co_await NextFrame();
  const double end = Time.real + 10;
  for (int frame = 0; frame < Frames || GameSaveStore::IsDirty(); frame++, co_await NextFrame()) {
    if (Time.real > end) FailStep("the changes were not saved within 10 s");
    Worker::Finish();  // disks do not follow a script's clock
  }
}

// Kills the game: changes that are not saved yet are lost.
SCRIPT_VERB(crash, ) {
  GameSaveStore::IsAllowSave = false;
  FrameLoop::Quit();
  co_await NextFrame();
}
