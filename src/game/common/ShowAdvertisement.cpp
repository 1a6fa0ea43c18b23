#include "game/common/ShowAdvertisement.h"

#include "framework/Windows.h"

Task<> ShowRewardVideoPanel(std::string videoKey, std::function<void()> onSuccess) {
  co_await Windows::ShowAndWait("UIShowAdPanel", std::move(videoKey), std::move(onSuccess));
}

void ShowIncentivizedAdForTag(const std::string& tag, std::function<void(bool)> completed) {
  Windows::Show("UIAdvertisement", tag, std::move(completed));
}
