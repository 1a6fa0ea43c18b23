// Opens and closes every window at bad moments. Nothing of it may stay behind: no cover that takes the taps, no paused
// game, no hero that cannot walk.
#include <gmock/gmock.h>

#include <map>

#include "BattleScreenFixture.h"
#include "base/Time.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/common/JoystickControl.h"
#include "game/config/Card.h"
#include "game/config/StageType.h"
#include "game/player/BagData.h"
#include "game/player/GachaSystemData.h"

namespace {
using Arguments = WindowArguments;

BattleEntityPlaceHolder* SlotFor(PlaceHolderType type) {
  for (auto* slot : World::FindAll<BattleEntityPlaceHolder>())
    if (slot->placeHolderType == type) return slot;
  throw std::runtime_error("no such slot");
}

// For the windows that need arguments. A new one that does not open without them gets a row here.
const std::map<std::string, Arguments (*)(), std::less<>> ArgumentsOf{
    {"UIActivityDetailPanel", [] { return Arguments::Of(StageType::Activity_JumpJoy); }},
    {"UIActivityExchangePanel", [] { return Arguments::Of("endless"); }},
    {"UIActivityGiftPanel", [] { return Arguments::Of("endless"); }},
    {"UIActivityTaskPanel", [] { return Arguments::Of("endless"); }},
    {"UIAffixReformPanel", [] { return Arguments::Of(Bag().GetCurrentWeaponData()->itemId); }},
    {"UIBuilderTrigger", [] { return Arguments::Of(SlotFor(PlaceHolderType::BaseCamp)); }},
    {"UIBuildinfo", [] { return Arguments::Of(SlotFor(PlaceHolderType::BaseCamp)); }},
    {"UICardChoose", [] { return Arguments::Of(SlotFor(PlaceHolderType::Tower), CardType::Building, 4); }},
    {"UIConfirmDialogExchange", [] { return Arguments::Of("", "", nullptr, nullptr, "", "", 1); }},
    {"UIContractActive", [] { return Arguments::Of(Tables::TbCardDataDetailContract.DataList().front().Id); }},
    {"UIDrawExchangePanel", [] { return Arguments::Of("wish_1", 21500340); }},
    {"UIExchangePanel", [] { return Arguments::Of(Gacha().GetEnableExchangePool().at(0), 21500340); }},
    {"UIFunctionInfo", [] { return Arguments::Of("petSystem"); }},
    {"UIGachaPoolDrawCountExchangePanel", [] { return Arguments::Of("wish_1"); }},
    {"UIGachaPoolShowPanel", [] { return Arguments::Of("wish_1"); }},
    {"UIGuideWindow",
     [] { return Arguments::Of(&RectTransform::Of(*World::Find("UIExperienceBar/safeTop/m_btnPause"))); }},
    {"UILevelChoose", [] { return Arguments::Of(StageInfo{1, 1, StageType::Normal}); }},
    {"UIMysteryEquipPanel", [] { return Arguments::Of(21500340, false); }},
    {"UIMysteryEquipTypePanel", [] { return Arguments::Of(21500000); }},
    {"UIRankingEquipmentDetail", [] { return Arguments::Of(1, 0, true); }},
    {"UIRecycleEquipPanel", [] { return Arguments::Of(EquipType::Weapon); }},
    {"UISkillCardChoose", [] { return Arguments::Of(SlotFor(PlaceHolderType::PlayerBornPoint), CardType::Relic); }},
    {"UISuitDetailPanel", [] { return Arguments::Of(1); }},
};

struct Hurry {
  const char* how;
  void (*happens)(const WindowClass& window, const std::function<void()>& open);
};
void Pass(int count) { SaveFixture::RunFrames(count); }
const Hurry Hurries[] = {
    {"opened twice at once", [](auto&, auto& open) { open(), open(), Pass(20); }},
    {"closed before it stands", [](auto& window, auto& open) { open(), Windows::Close(window); }},
    {"closed in its first frame", [](auto& window, auto& open) { open(), Pass(1), Windows::Close(window); }},
    {"closed and opened at once",
     [](auto& window, auto& open) { open(), Pass(5), Windows::Close(window), open(), Pass(5); }},
    {"opened while it leaves",
     [](auto& window, auto& open) { open(), Pass(5), Windows::Hide(window), Pass(2), open(), Pass(5); }},
};

struct WindowLifeTest : BattleScreenFixture {
  static std::multiset<std::string> Standing() {
    std::multiset<std::string> names;
    for (const EnumItem& layer : EnumItems(CanvasLayer{}))
      for (const auto& node : Canvas::LayerNode(static_cast<CanvasLayer>(layer.value)).Children())
        names.insert(node->name);
    return names;
  }
  static bool CanWalk() {
    const Vec2 free = Canvas::Size() * Vec2{0.35f, 0.45f};
    Pointer::Down(1, free);
    const bool isHeld = JoystickControl::Instance() && JoystickControl::Instance()->IsDrag();
    Pointer::Up(1, free);
    return isHeld;
  }
};
}  // namespace

TEST_F(WindowLifeTest, NothingOfAWindowStaysBehind) {
  Seconds(1);
  const auto before = Standing();
  ASSERT_TRUE(CanWalk());
  for (const auto& [name, window] : WindowClass::All()) {
    if (before.contains(name) || !Content::Has(window->traits.settings.LayoutOf(name))) continue;
    const auto arguments = ArgumentsOf.find(name);
    const auto open = [&] {
      Windows::Open(*window, arguments == ArgumentsOf.end() ? Arguments() : arguments->second());
    };
    for (const auto& [how, happens] : Hurries) {
      SCOPED_TRACE(name + " " + how);
      const Errors errors;
      happens(*window, open);
      for (int i = 0; i < 2; i++) {  // some open another one when they go
        for (const auto& [other, which] : WindowClass::All())
          if (!before.contains(other)) Windows::Close(*which);
        Pass(2);
      }
      EXPECT_EQ(Standing(), before);
      EXPECT_FALSE(Time.paused);
      EXPECT_TRUE(CanWalk());
      EXPECT_THAT(errors.lines, testing::IsEmpty());
    }
  }
}
