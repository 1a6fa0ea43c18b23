#pragma once
// Sells one product of TbIapProduct: put it beside a Button and give it the product. What is sold may arrive later, by
// another window or by none: whoever shows offers listens to OnIapPurchased.
#include "base/Task.h"
#include "ui/Button.h"
#include "ui/Label.h"

class ProductButton : public Component {
 public:
  Ref<Label> priceText;  // none: the price stands elsewhere
  RECORD(ProductButton, priceText)

  void SetProductId(const std::string& productId);
  void Buy();  // as if tapped

  void Created() override;

 private:
  static Task<> Sell(Ref<ProductButton> button, std::string productId);
  std::string _productId;
  bool isBuying = false;
};
