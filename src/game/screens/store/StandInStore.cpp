// The store on a computer. It never takes real money, only the hero's pocket money: a coin for each battle won. Like a
// real one it remembers trades until they are confirmed. Scripts have plenty of coins, and can make it fail.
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
#include "game/config/TaskConditionType.h"
#include "game/player/BaseData.h"
#include "game/player/GameProgressData.h"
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

bool IsOurs(const Sale& sale) { return sale.Buyer.empty() || sale.Buyer == GameSaveStore::GetUserId(); }

int PriceOf(const std::string& productId) { return ToInt(PurchaseData::GetProductPriceValue(productId)); }

// A trade's number begins with the game that paid and with what it paid. So a price that changes later changes no
// purse, and trades that came along from another game, or cost nothing, take nothing out of this one.
std::string Payer() { return FormatText("{0}/", PlayerRecord().installTime); }
int PaidFor(const std::string& number) {
  return number.starts_with(Payer()) ? std::atoi(number.c_str() + Payer().size()) : 0;
}

// All of it follows from the saved game: no clock, restart or second device adds any. Below 0 when two devices have
// spent the same coins.
int CountCoins() {
  constexpr int Plenty = 999;
  if (Store.hasPlenty) return Plenty;
  int coins = 0;
  using enum TaskConditionType;  // battles won with each kind of weapon; sweeps do not count
  for (const auto kind : {Broadsword, Katana, Dualsword, Bow, BowLong, Bolt, Spear}) coins += Progress().GetData(kind);
  OrderedSet<std::string> paid;
  for (const auto& [number, productId] : Purchases().PaidProducts) paid.Add(number);
  for (const Sale& sale : ReadTrades())
    if (IsOurs(sale)) paid.Add(sale.Number);  // it may not be delivered yet
  for (const std::string& number : paid) coins -= PaidFor(number);
  return coins;
}

Task<bool> Ask(std::string productId) {
  const int coins = CountCoins(), left = coins - PriceOf(productId);
  const std::string question =
      FormatText(Localization::GetString(left < 0 ? "StandInStore:Missing" : "StandInStore:Question"),
                 PurchaseData::GetProductPrice(productId), std::max(coins, 0), std::abs(left));
  if (left < 0) {
    ShowAlertDialog("StandInStore:Saving", question);
    co_return false;
  }
  auto answer = std::make_shared<std::optional<bool>>();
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
    const std::string payment = Store.hasPlenty ? "" : FormatText("{0}{1}:", Payer(), PriceOf(productId));
    all.push_back(
        {FormatText("{0}{1}-{2}", payment, Calendar::UtcNow().ticks, ++trades), productId, GameSaveStore::GetUserId()});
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
    if (IsOurs(sale)) trades.push_back({sale.Number, sale.ProductId});
  co_return trades;
}

const bool isSet = Store.Pay.Set(Pay) && Store.GetUnconfirmedTrades.Set(GetUnconfirmedTrades) &&
                   Store.CountCoins.Set(CountCoins) && Store.ConfirmTrade.Set([](std::string number) {
                     std::vector<Sale> trades = ReadTrades();
                     std::erase_if(trades, [&](const Sale& trade) { return trade.Number == number; });
                     WriteTrades(trades);
                   });
}  // namespace

// store fails: how it answers from now on; "sells" by default. store charges: from now on it takes coins, as from
// players.
SCRIPT_VERB(store, args) {
  if (args.Skip("charges"))
    Store.hasPlenty = false;
  else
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
