#include "game/common/ShowAdvertisement.h"

#include "framework/Windows.h"

void ShowIncentivizedAdForTag(const std::string& tag, std::function<void(bool)> completed) {
  Windows::Show("UIAdvertisement", tag, std::move(completed));
}
