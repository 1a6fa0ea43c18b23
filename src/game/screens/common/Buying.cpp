#include "game/screens/common/Buying.h"

#include "game/common/ShowQuickTip.h"
#include "game/common/StorePlatform.h"
#include "game/player/PurchaseData.h"
#include "game/save/GameSaveStore.h"

namespace {
// Waits until the goods are saved: the store never reports a confirmed trade again.
Task<> ConfirmWhenSaved(std::string tradeNumber) {
  co_await GameSaveStore::UntilSaved();
  Store.ConfirmTrade(tradeNumber);
}
}  // namespace

Task<> DeliverPaid(std::string productId) {
  for (const auto& [trade, product] : OrderedMap(Purchases().PaidProducts)) {
    const bool isDue = !Purchases().DeliveredTrades.Contains(trade) && PurchaseData::CanBeDelivered(product);
    if (isDue && (productId.empty() || product == productId))
      co_await PurchaseData::HandleReissueByProductId(product, 1, true, trade);
  }
  if (!Store.GetUnconfirmedTrades) co_return;
  std::vector<PaidTrade> trades = co_await Store.GetUnconfirmedTrades();
  for (const PaidTrade& trade : trades) {
    if (!productId.empty() && trade.ProductId != productId) continue;
    if (co_await PurchaseData::HandleReissueByProductId(trade.ProductId, 1, true, trade.Number))
      ConfirmWhenSaved(trade.Number);
  }
}

Task<bool> BuyProduct(std::string productId) {
  if (PurchaseData::GetProductPriceValue(productId) <= 0)
    co_return co_await PurchaseData::HandleReissueByProductId(productId);
  // An earlier payment may be delivered now, here or by another call: the player must not pay twice.
  const int before = Purchases().GetPurchasedCount(productId);
  const auto hasCome = [&] { return Purchases().GetPurchasedCount(productId) > before; };
  co_await DeliverPaid(productId);
  if (hasCome()) co_return true;

  if (!PurchaseData::CanBeDelivered(productId)) {
    ShowQuickTip("本期已结束");
    co_return false;
  }
  if (!Store.Pay) {
    ShowQuickTip("StorePlatform:Offline");
    co_return false;
  }
  const PaymentResult result = co_await Store.Pay(productId);
  if (result == PaymentResult::Paid) co_await DeliverPaid(productId);
  if (result == PaymentResult::Refused) ShowQuickTip("StorePlatform:PaymentRefused");
  if (result == PaymentResult::Failed) ShowQuickTip("StorePlatform:PaymentFailed");
  if (result == PaymentResult::Silent) ShowQuickTip("StorePlatform:PaymentSilent");
  co_return hasCome();
}
