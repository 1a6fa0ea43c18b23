#include "game/screens/common/ProductButton.h"

#include "game/player/PurchaseData.h"
#include "game/screens/common/Buying.h"

REGISTER(Component, ProductButton);

void ProductButton::Created() {
  if (auto* button = GetNode().Get<Button>()) button->onClick.Add<&ProductButton::Buy>(this);
}

void ProductButton::SetProductId(const std::string& productId) {
  _productId = productId;
  if (priceText) priceText->SetText(PurchaseData::GetProductPrice(productId));
}

void ProductButton::Buy() {
  if (!isBuying) Deliver(this, _productId, OnSuccess);
}

Task<> ProductButton::Deliver(Ref<ProductButton> button, std::string productId,
                              std::vector<std::function<void()>> onSuccess) {
  button->isBuying = true;
  bool isDelivered = co_await BuyProduct(productId);
  if (button) button->isBuying = false;
  if (!isDelivered) co_return;
  for (const auto& tell : onSuccess) Guarded(productId, tell);
}
