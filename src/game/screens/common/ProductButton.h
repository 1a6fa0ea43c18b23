#pragma once
// Sells one product of TbIapProduct: put it beside a Button and give it the product.
#include "base/Task.h"
#include "ui/Button.h"
#include "ui/Label.h"

class ProductButton : public Component {
 public:
  Ref<Label> priceText;  // none: the price stands elsewhere
  RECORD(ProductButton, priceText)

  // Called when the player has the product. By then the offer may be gone, since its window may close at the purchase:
  // hold it in a Ref.
  std::vector<std::function<void()>> OnSuccess;

  void SetProductId(const std::string& productId);
  void Buy();  // as if tapped

  void Created() override;

 private:
  static Task<> Deliver(Ref<ProductButton> button, std::string productId, std::vector<std::function<void()>> onSuccess);
  std::string _productId;
  bool isBuying = false;
};
