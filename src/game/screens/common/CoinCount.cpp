// How many coins the player has to spend, on the Label beside it: windows that sell something hold a CoinPurse.
#include "game/common/GameEvents.h"
#include "game/common/StorePlatform.h"
#include "ui/Label.h"

namespace {
class CoinCount : public Component {
 public:
  void Created() override {
    OnRedDotRefresh.Add<&CoinCount::Show>(this);  // after every change of the profile
    Show();
  }

 private:
  void Show() { GetNode().Get<Label>()->SetText(std::to_string(std::max(Store.CountCoins(), 0))); }
};
REGISTER(Component, CoinCount);
}  // namespace
