// An open window shows what a new one would, whatever has changed meanwhile. All windows of the island are open at once
// during each change, also those that this test does not name.
#include <filesystem>
#include <regex>

#include "ScreenFixture.h"
#include "game/common/StageInfo.h"
#include "game/config/ResType.h"
#include "game/config/Shop.h"
#include "game/config/StageType.h"
#include "game/player/LeaderboardData.h"
#include "game/player/StageData.h"
#include "game/screens/equipment/Salvage.h"
#include "game/screens/equipment/UIConfirmDialogReset.h"
#include "game/screens/store/UIConfirmDialogExchange.h"
#include "game/screens/store/UISmallGiftPanel.h"
#include "ui/Graphics.h"
#include "ui/Toggle.h"

namespace {
// Allowed differences: times that are shown once, the resources as they were when their bag was opened, lessons.
const std::regex ByDesign("(Time|CountDown|RefreshTip|OnlyDay)\\d+$|^UIResPackPanel|^UIGuideWindow");

// The visible state of each node of a window, by path; nodes of one name are numbered.
using Look = std::map<std::string, std::string>;

void See(Node& node, const std::string& path, bool withPlace, Look& look) {
  const Rect place = withPlace ? RectTransform::Of(node).ScreenRect() : Rect{};
  std::string seen = fmt::format("{:.0f},{:.0f} {:.0f}x{:.0f}", place.x, place.y, place.w, place.h);
  for (const auto& part : node.Components()) {
    if (const auto* graphic = dynamic_cast<const Graphic*>(part.get())) seen += " " + WriteText(graphic->color);
    if (const auto* label = dynamic_cast<const Label*>(part.get())) seen += " " + label->Text();
    if (const auto* image = dynamic_cast<const Image*>(part.get()))
      seen += fmt::format(" {} {:.2f}", image->sprite, image->fill);
    if (const auto* toggle = dynamic_cast<const Toggle*>(part.get())) seen += toggle->IsOn() ? " on" : " off";
    if (const auto* control = dynamic_cast<const Control*>(part.get())) seen += control->interactable ? "" : " pale";
  }
  look[path] = seen;
  std::map<std::string, int> namesakes;
  for (const auto& child : node.Children())
    if (child->IsActive())
      See(*child, fmt::format("{}/{}{}", path, child->name, ++namesakes[child->name]), withPlace, look);
}

// Of a window with several possible contents, each run opens the next one.
struct OpenWindowsTest : ScreenFixture, testing::WithParamInterface<size_t> {
  std::map<std::string, std::vector<std::function<void()>>> openers;  // of windows that need arguments
  bool withPlaces = false;                                            // not when lists may have scrolled

  OpenWindowsTest() {
    SetTime(2026, 1, 9, 12, 20);  // from midnight on this season's stamps drop no more
    StartUp();
    Seconds(3);
    Profile().tutorialData.TestFinishAll();
    for (int chapter = 1; chapter <= 4; chapter++)
      for (int stage = 1; stage <= 3; stage++)
        Profile().stageData.SetStageState(chapter, stage, StageType::Normal, StageState::Finished, false);
    Profile().unlockData.CheckUnlockByStage();
    BagData& bag = Profile().bagData;
    for (int item : {21300430, 21500340, 22100110, 23100110, 24300140})
      bag.CreateEquipByItemId(item, ItemSource::Default);
    bag.EquipItem(bag.GetAllEquipList(SortType::Rank).front()->itemId);
    EndRankingIn(4000);
    AddOpeners(bag.GetCurrentWeaponData()->itemId);
  }
  ~OpenWindowsTest() override { Canvas::Reset(); }

  template <class... A>
  void AddOpener(const char* window, A... what) {
    openers[window].push_back([=] { Windows::Show(window, what...); });
  }
  void AddOpeners(int weapon) {
    for (const char* mode : {"endless", "tower"})
      for (const char* window :
           {"UIActivityExchangePanel", "UIActivityGiftPanel", "UIActivityTaskPanel", "UIRankingReward"})
        AddOpener(window, mode);
    for (int track : {2, 3}) AddOpener("UIBattlePassPurchasePanel", track);
    for (int card : {101, 102}) AddOpener("UISmallVipPanel", card);
    for (auto package : {UISmallGiftPanel::PackageType::Chapter, UISmallGiftPanel::PackageType::Break})
      AddOpener("UISmallGiftPanel", package);
    AddOpener("UIActivityDetailPanel", StageType::Activity_NoEscape);
    AddOpener("UILevelChoose", StageInfo{2, 1, StageType::Normal});
    AddOpener("UIAffixReformPanel", weapon);
    AddOpener("UIMysteryEquipPanel", weapon, true);
    AddOpener("UIMysteryEquipTypePanel", 21500000);
    AddOpener("UISuitDetailPanel", 1);
    AddOpener("UIGachaPoolShowPanel", "wish_2");
    AddOpener("UIGachaPoolDrawCountExchangePanel", "wish_2");
    AddOpener("UIDrawExchangePanel", "wish_2", 21500150);
    AddOpener("UIExchangePanel", "foil_Myth_2", 21500150);
    AddOpener("UIGachaResultPanel", std::vector{weapon});
    AddOpener("UIRankingEquipmentDetail", 1, 0, true);
    AddOpener("UIFunctionInfo", "petSystem");
    AddOpener("UICollectRewards", std::vector<ItemReward>(14, {1000003, 5}), false, "");
    openers["UIGuideWindow"] = {[] {}};  // points at something when there is a lesson
    openers["UIRecycleEquipPanel"] = {[] { ShowRecycle(EquipType::Weapon, {}); }};
    openers["UIConfirmDialogReset"] = {[weapon] { ShowConfirmDialogReset("", "", {}, {}, "", "", weapon); }};
    openers["UIConfirmDialogExchange"] = {[] { UIConfirmDialogExchange::ShowConfirmDialogExchange(1); }};
  }

  static bool IsOfTheIsland(const std::string& window) {
    return Content::Has(window) && std::ranges::none_of(std::array{"battle", "gallery", "launcher"}, [&](auto* room) {
             return std::filesystem::exists(ContentFolder + "/layouts/" + room + "/" + window + ".tree");
           });
  }
  Look OpenAll() {
    for (const auto& [name, which] : WindowClass::All())
      if (const auto told = openers.find(name); told != openers.end())
        told->second[GetParam() % told->second.size()]();
      else if (IsOfTheIsland(name) && !which->traits.settings.fullScreen)  // that would hide the others
        Windows::Show(name.c_str());
    Seconds(2);
    return SeeAll();
  }
  Look SeeAll() const {
    Look look;
    for (const auto& [name, which] : WindowClass::All())
      if (Windows::IsOpen(*which)) See(Windows::Find(*which)->GetNode(), name, withPlaces, look);
    return look;
  }

  // Changes that open windows have missed.
  std::vector<std::string> Missed(const std::function<void()>& happen, double seconds = 1.5) {
    const Look first = OpenAll();
    Seconds(1.1);
    const Look second = SeeAll();  // some things never rest
    happen();
    Seconds(seconds);
    const Look open = SeeAll();
    Windows::CloseAll();
    const Look fresh = OpenAll();
    Windows::CloseAll();

    const auto at = [](const Look& look, const std::string& path) {
      const auto found = look.find(path);
      return found == look.end() ? "nothing" : found->second;
    };
    std::set<std::string> paths;
    for (const Look* look : {&open, &fresh})
      for (const auto& [path, seen] : *look)
        if (open.contains(path.substr(0, path.find('/')))) paths.insert(path);  // others have closed themselves
    std::vector<std::string> missed;
    for (const std::string& path : paths)
      if (at(open, path) != at(fresh, path) && at(first, path) == at(second, path) &&
          !std::regex_search(path, ByDesign))
        missed.push_back(path + ": " + at(open, path) + ", not " + at(fresh, path));
    return missed;
  }

  static void EndRankingIn(int seconds) {
    const int64_t end = Util::DateUtils::GetUTCTimeSeconds() + seconds;
    for (const char* mode : {"endless", "tower"})
      Profile().leaderboardData.CurrentLeaderboards[mode] = {
          .mode = mode, .seasonId = 5, .seasonEndUtc = end, .settlementEndUtc = end + 7000};
  }
  static void FillPurse(int amount) {
    for (int type = 1; type < static_cast<int>(ResType::ExpDaily); type++) {
      Wallet().ClearRes(static_cast<ResType>(type));
      Wallet().AddRes(static_cast<ResType>(type), amount);
    }
  }
  static void BuyAll() {
    for (const Config::IapProduct& product : Tables::TbIapProduct.DataList())
      PurchaseData::HandleReissueByProductId(product.ProductId, 1, false);
  }
};
INSTANTIATE_TEST_SUITE_P(, OpenWindowsTest, testing::Values(0, 1));

TEST_P(OpenWindowsTest, HaveOneButtonForEachKey) {
  // Escape closes all others. These close when the hero walks on, or by themselves; the main screen opens its settings,
  // and who leaves an advertisement gets nothing.
  const std::set<std::string> staying{"UILevelChoose", "UIEndlessTowerPanel", "UITipPanelRoot",
                                      "UILoading",     "UIWaiting",           "UILogin",
                                      "UIMainBase",    "UIAdvertisement"};
  std::set<std::string> stayed;
  for (const auto& [name, which] : WindowClass::All()) {
    const auto told = openers.find(name);
    if (told == openers.end() && !IsOfTheIsland(name)) continue;
    told == openers.end() ? Windows::Show(name.c_str()) : told->second[GetParam() % told->second.size()]();
    Seconds(1.5);
    EXPECT_EQ(KeysOfTwoButtons(), "") << name;
    const bool isOpen = Windows::IsOpen(*which);
    PressKey("Escape");
    Seconds(0.5);
    if (isOpen && Windows::IsOpen(*which)) stayed.insert(name);
    Windows::CloseAll();
    Seconds(0.1);
  }
  EXPECT_EQ(stayed, staying) << "Escape closes a window by its CloseButton";
}

TEST_P(OpenWindowsTest, ShowWhatNewOnesWould) {
  using testing::IsEmpty;
  withPlaces = true;
  EXPECT_THAT(Missed([] { Canvas::SetScreen({2400, 1080}, {100}); }), IsEmpty());
  EXPECT_THAT(Missed([] { Canvas::SetScreen({1440, 1080}); }), IsEmpty());
  withPlaces = false;
  EXPECT_THAT(Missed([] { FillPurse(5000); }), IsEmpty());
  EXPECT_THAT(Missed([] { FillPurse(0); }), IsEmpty());
  EXPECT_THAT(Missed(BuyAll), IsEmpty());
  EXPECT_THAT(Missed([] { EndRankingIn(0); }), IsEmpty());
  constexpr double UntilNoticed = 63;  // that a new day has begun
  for (PlayerMonthlyCardInfo& card : Profile().monthlyCardData.ActiveCards) card.ExpireDate = "2026-01-09";
  EXPECT_THAT(Missed([] { Calendar::Skip({12 * TimeSpan::PerHour}); }, UntilNoticed), IsEmpty());
}
}  // namespace
