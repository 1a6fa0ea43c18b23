#include "ScreenFixture.h"
#include "framework/DebugConsole.h"
#include "framework/Localization.h"
#include "game/common/CloudBackend.h"
#include "game/common/StorePlatform.h"
#include "game/config/Item.h"
#include "game/config/ResType.h"
#include "game/screens/main/SettingRows.h"
#include "tests/Developer.h"
#include "ui/InputField.h"
#include "ui/Slider.h"
#include "ui/Toggle.h"

namespace {
const std::string Rows = "UISettingPanel/setUpGrp/bg/m_goUp/Viewport/Content/";

struct SettingsTest : ScreenFixture {
  ~SettingsTest() override { Settings.DeleteAll(); }
  static Toggle& SwitchOf(const char* row) { return *At(Rows + row + "/m_toggleBtn").Get<Toggle>(); }
  static Slider& SliderOf(const char* row) { return *At(Rows + row + "/m_sliderBar").Get<Slider>(); }
  static void Redeem() {
    Show("UISettingPanel");
    At(Rows + "m_itemGiftCode/m_inputGift").Get<InputField>()->SetText("DUSK24");
    At(Rows + "m_itemGiftCode/m_btnGift").Get<Button>()->Click();
    Seconds(0.2);
    EXPECT_FALSE(IsOpen("UIWaiting"));
  }
};

TEST_F(SettingsTest, ChangedSettingsAreKept) {
  Show("UISettingPanel");
  EXPECT_EQ(SliderOf("m_itemBgm").Value(), 1);
  for (auto [row, isOn] : {std::pair("m_itemVibrate", true),
                           {"m_itemQuality", true},
                           {"m_itemDmgText", true},
                           {"m_itemJoyStick", false}}) {
    EXPECT_EQ(SwitchOf(row).IsOn(), isOn) << row;
    SwitchOf(row).SetOn(!isOn);
  }
  SliderOf("m_itemSfx").SetValue(0.25f);
  EXPECT_EQ(Settings.Get("Setting.SoundVolume", 1.f), 0.25f);
  EXPECT_EQ(Settings.Get("Setting.UISoundVolume", 1.f), 0.25f);  // clicks too
  EXPECT_FALSE(Settings.Get("Setting.DamageFloat", true));

  Tap("UISettingPanel/setUpGrp/Exit/m_btnClose");
  ASSERT_FALSE(IsOpen("UISettingPanel"));
  Show("UISettingPanel");
  EXPECT_EQ(SliderOf("m_itemSfx").Value(), 0.25f);
  EXPECT_TRUE(SwitchOf("m_itemJoyStick").IsOn());
  EXPECT_FALSE(SwitchOf("m_itemVibrate").IsOn());
}

TEST_F(SettingsTest, ASwitchCanStoreAnySetting) {
  Show("UISettingPanel");
  auto* row =
      Windows::Find(Windows::Named("UISettingPanel"))->CreateWidget<UIWidgetSettingToggle>(&At(Rows + "m_itemDmgText"));
  row->InitBySettingKey("Setting.Other");
  EXPECT_FALSE(SwitchOf("m_itemDmgText").IsOn());
  SwitchOf("m_itemDmgText").SetOn(true);
  EXPECT_TRUE(Settings.Get("Setting.Other", false));
}

TEST_F(SettingsTest, OnlyOperatorsReachTheDeveloperPages) {
  struct Case {
    std::optional<CloudUser> (*user)();
    double lastGap;  // seconds before the fifth change
    bool isVisible;
  };
  const Developer developer;
  auto admin = [] { return std::optional(CloudUser{"7", true}); };
  auto player = [] { return std::optional(CloudUser{"7", false}); };
  auto nobody = [] { return std::optional<CloudUser>(); };
  for (const Case& c : {Case{admin, 1.5, true}, {admin, 2.5, false}, {player, 1.5, false}, {nobody, 1.5, false}}) {
    Cloud.CurrentUser = c.user;
    DebugConsole::SetVisible(false);
    Show("UISettingPanel");
    Seconds(2.5);
    for (int i = 0; i < 5; i++) {
      Seconds(i < 4 ? 1.5 : c.lastGap);
      SwitchOf("m_itemVibrate").SetOn(!SwitchOf("m_itemVibrate").IsOn());
    }
    EXPECT_EQ(DebugConsole::IsVisible(), c.isVisible) << c.lastGap;
    Windows::CloseAll();
  }
}

TEST_F(SettingsTest, ChoicesAreInTheFileAtOnce) {
  const TestFolder folder;
  const std::string file = folder.path + "/settings.json";
  Settings.Open(file);
  Show("UISettingPanel");
  Pointer::Tap(SwitchOf("m_itemVibrate").GetNode());
  Settings.Open(file);  // as the next start does
  EXPECT_FALSE(Settings.Get("Setting.Vibrate", true));
  Settings.Open("");
}

TEST_F(SettingsTest, AGiftCodeGivesItsValidItemsOnly) {
  Store.GetUnionId = []() -> Task<std::string> { co_return "union"; };
  Store.RedeemGiftCode = [](std::string code, std::string account) -> Task<GiftRedemptionResult> {
    co_await NextFrame();
    EXPECT_EQ(code + account, "DUSK24union");
    co_return GiftRedemptionResult{true, "", {{"1000003", 5}, {"coins", 9}, {"1000003", -7}, {"24100110", 3}}};
  };
  int before = Wallet().GetRes(ResType::GotchaCoin);
  const size_t eggs = Bag().GetAllEggList(SortType::Rank).size();
  Redeem();
  EXPECT_EQ(Wallet().GetRes(ResType::GotchaCoin), before + 5);
  EXPECT_EQ(Bag().GetAllEggList(SortType::Rank).size(), eggs + 3);
  EXPECT_TRUE(IsOpen("UICollectRewards"));
}

TEST_F(SettingsTest, TwoTapsInOneFrameRedeemOnce) {
  Store.GetUnionId = []() -> Task<std::string> { co_return "union"; };
  Store.RedeemGiftCode = [](std::string, std::string) -> Task<GiftRedemptionResult> {
    co_await NextFrame();
    co_return GiftRedemptionResult{true, "", {{"1000003", 5}}};  // the service repeats an answer
  };
  int before = Wallet().GetRes(ResType::GotchaCoin);
  Show("UISettingPanel");
  At(Rows + "m_itemGiftCode/m_inputGift").Get<InputField>()->SetText("DUSK24");
  Node& button = At(Rows + "m_itemGiftCode/m_btnGift");
  Pointer::Tap(button);
  Pointer::Tap(button);
  Seconds(0.5);
  EXPECT_EQ(Wallet().GetRes(ResType::GotchaCoin), before + 5);
}

TEST_F(SettingsTest, ARefusedGiftCodeSaysWhy) {
  Redeem();
  EXPECT_EQ(Toast(), Localization::GetString("StorePlatform:Offline"));
  Windows::CloseAll();

  Store.GetUnionId = []() -> Task<std::string> { co_return ""; };
  Store.RedeemGiftCode = [](std::string, std::string) -> Task<GiftRedemptionResult> {
    co_return GiftRedemptionResult{.Message = "used <size=999>up"};
  };
  Redeem();
  EXPECT_EQ(Toast(), Localization::GetString("StorePlatform:SignedOut"));
  Windows::CloseAll();

  Store.GetUnionId = []() -> Task<std::string> { co_return "union"; };
  Redeem();
  EXPECT_EQ(Toast(), "used < size=999>up");
  Windows::CloseAll();

  Store.RedeemGiftCode = [](std::string, std::string) -> Task<GiftRedemptionResult> {
    co_await NextFrame();
    throw std::runtime_error("no answer");
  };
  Redeem();
  EXPECT_EQ(Toast(), Localization::GetString("StorePlatform:Offline"));
}
}  // namespace
