#pragma once
// What one skill adds to a number of the battle that others change, too, as Run().hands.RefreshPriceDiscount. Each
// level replaces the share of the one before. The share stays when the skill goes.
#include <utility>

class RunShare {
 public:
  void Set(float& number, float now) { number += now - std::exchange(share, now); }
  void Forget() { share = 0; }  // when the skill begins anew

 private:
  float share = 0;
};
