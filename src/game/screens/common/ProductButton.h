#pragma once
// Sells one product of TbIapProduct: put it beside a Button and give it the product. Delivery may come later, through
// another window or none: windows with offers subscribe to OnIapPurchased.
#include "base/Task.h"
#include "ui/Label.h"

class ProductButton : public Component {
 public:
  Ref<Label> priceText;  // null: the price is elsewhere
  RECORD(ProductButton, priceText)

  CallbackList<> OnSuccess{"OnSuccess"};  // after a tap has brought the product

  void SetProductId(const std::string& productId);
  void Buy();  // as if tapped

  void Created() override;

 private:
  static Task<> Sell(Ref<ProductButton> button, std::string productId);
  std::string soldProduct;
  bool isBuying = false;
};
