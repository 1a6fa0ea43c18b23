#include "game/screens/common/ProductButton.h"

#include "game/player/PurchaseData.h"
#include "game/screens/common/Buying.h"

REGISTER(Component, ProductButton);

void ProductButton::Created() {
  if (auto* button = GetNode().Get<Button>()) button->onClick.Add<&ProductButton::Buy>(this);
}

void ProductButton::SetProductId(const std::string& productId) {
  soldProduct = productId;
  if (priceText) priceText->SetText(PurchaseData::GetProductPrice(productId));
}

void ProductButton::Buy() {
  if (!isBuying) Sell(this, soldProduct);
}

Task<> ProductButton::Sell(Ref<ProductButton> button, std::string productId) {
  button->isBuying = true;
  const bool isDelivered = co_await BuyProduct(productId);
  if (!button) co_return;
  button->isBuying = false;
  if (isDelivered) button->OnSuccess.Call();
}
