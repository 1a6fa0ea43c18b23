// Sleepwalk's lucky wheel: twelve goods for marbles, and the ways to the season's exchange, tasks and gifts.
#include "base/Format.h"
#include "engine/animation/Tween.h"
#include "engine/visual/Turning.h"
#include "framework/Localization.h"
#include "game/common/Res.h"
#include "game/common/ShowRewards.h"
#include "game/common/ShowWaiting.h"
#include "game/common/WeightedList.h"
#include "game/config/Endless.h"
#include "game/config/ResType.h"
#include "game/config/Season.h"
#include "game/config/TaskConditionType.h"
#include "game/player/ActivityData.h"
#include "game/player/ActivityRedDotManager.h"
#include "game/player/BagData.h"
#include "game/player/GachaSystemData.h"
#include "game/player/GameProgressData.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/common/UIWidgetResItem.h"
#include "game/screens/stages/ActivityWindow.h"
#include "game/screens/stages/PaidRun.h"
#include "game/screens/store/Wishing.h"

namespace {
using Slot = Config::EndlessLuckyWheel;
constexpr ResType Marbles = ResType::EndlessGotchaCoin;

class UIWidgetLuckyWheelItem : public Widget {
 public:
  void OnCreate() override {  // upright, wherever the wheel takes them
    for (Node* node : {&m_imgResIcon->GetNode(), &m_tmpResNumber->GetNode()})
      node->Get<TransformLock>()->LockRotation = true;
  }
  void LoadByData(const Slot& wheelReward) {
    const Config::RewardBean& reward = wheelReward.Reward;
    Util::Res::LoadSprite(*m_imgResIcon, reward.ItemId_Ref->ItemBaseType_Ref->ItemIcon);
    m_tmpResNumber->SetText(std::to_string(reward.Count));
  }

 private:
  Bound<Image> m_imgResIcon{this, "m_imgResIcon"};
  Bound<Label> m_tmpResNumber{this, "m_tmpResNumber"};
};
REGISTER(Widget, UIWidgetLuckyWheelItem);

class UIWidgetLuckyDraw : public Widget {
 public:
  enum class DrawType { Once, Ten };
  void InitByDrawType(DrawType drawType, int cost, ResType resType, std::function<void(DrawType)> onDrawClicked) {
    m_drawType = drawType;
    m_cost = cost;
    ShowPrice(*m_imgResIcon, *m_tmpResNumber, resType, cost);
    OnDrawButtonClicked = std::move(onDrawClicked);
  }
  DrawType GetDrawType() const { return m_drawType; }
  int GetCost() const { return m_cost; }
  void SetInteractable(bool isInteractable) { m_btnDraw->interactable = isInteractable; }

 private:
  void OnClickDrawBtn() { OnDrawButtonClicked(m_drawType); }
  DrawType m_drawType = DrawType::Once;
  int m_cost = 0;
  std::function<void(DrawType)> OnDrawButtonClicked;
  Bound<Image> m_imgResIcon{this, "m_goRes/m_imgResIcon"};
  Bound<Label> m_tmpResNumber{this, "m_goRes/m_tmpResNumber"};
  Bound<Button> m_btnDraw{this, "m_btnDraw", &UIWidgetLuckyDraw::OnClickDrawBtn};
};
REGISTER(Widget, UIWidgetLuckyDraw);

// Not a member: the window may close with the season during the spin.
Task<> ShowAfter(Ref<Tween> spin, std::vector<ItemReward> rewards) {
  co_await Until([&spin] { return !spin; });
  ShowRewardPanel(rewards, "");
  co_await NextFrame();  // until it covers the buttons: a surplus tap would pay again
}

class UIEndlessLuckyWheel : public ActivityWindow {
 public:
  UIEndlessLuckyWheel() { m_mode = "endless"; }
  bool IsSpinning() const { return static_cast<bool>(spin); }
  static int GetDrawOnceCost() { return DRAW_ONCE_COST; }
  static int GetDrawTenCost() { return DRAW_TEN_COST; }
  void OnCreate() override {
    LoadData();
    UpdateRedDotStates();
  }

 private:
  static constexpr size_t WHEEL_ITEM_COUNT = 12;
  static constexpr int DRAW_ONCE_COST = 100, DRAW_TEN_COST = 1000;
  static constexpr float SlotDegrees = 30, SPIN_DURATION = 3;

  void LoadData() {
    if (Tables::TbEndlessLuckyWheel.DataList().empty()) return Log::Error("转盘配置表为空");
    const ActivityRuntimeInfo* season = Activities().GetCurrentRuntimeInfo(m_mode);
    for (const Slot& row : Tables::TbEndlessLuckyWheel.DataList())
      if (season && row.SeasonId == season->activityId) m_wheelRewards.push_back(&row);
    if (m_wheelRewards.size() < WHEEL_ITEM_COUNT) return Log::Error("转盘配置不足12个.检查配置");

    if (const Config::ActivityInfo* period = Activities().GetCurrentActivityInfo(m_mode))
      m_tmpCountDown->SetText(ActivityData::CalculateTimeUntilEnd(period->EndTime, "活动"));
    m_toggleSkipAni->SetOn(Gacha().IsLuckyDrawSkipAni);
    for (size_t i = 0; i < WHEEL_ITEM_COUNT; i++)
      CreateWidget<UIWidgetLuckyWheelItem>(m_goWheel->Find(FormatText("m_itemWheelItem{0}", i + 1)))
          ->LoadByData(*m_wheelRewards[i]);
    UIWidgetResItem::CreateResItem(*this, *resources, Marbles);
    m_widgetLuckyDrawOnce = CreateWidget<UIWidgetLuckyDraw>(m_itemLuckyDrawOnce);
    m_widgetLuckyDrawTen = CreateWidget<UIWidgetLuckyDraw>(m_itemLuckyDrawTen);
    using enum UIWidgetLuckyDraw::DrawType;
    const auto draw = [this](auto type) { type == Ten ? Draw(10, DRAW_TEN_COST) : Draw(1, DRAW_ONCE_COST); };
    m_widgetLuckyDrawOnce->InitByDrawType(Once, DRAW_ONCE_COST, Marbles, draw);
    m_widgetLuckyDrawTen->InitByDrawType(Ten, DRAW_TEN_COST, Marbles, draw);
  }

  // Returns the first row if all weights are 0.
  const Slot& SelectRewardByWeight() const {
    WeightedList<const Slot*> pool;
    for (const Slot* row : m_wheelRewards) pool.Add({row->Weight, row});
    const Slot* drawn = pool.GetRandomItem();
    return drawn ? *drawn : *m_wheelRewards.front();
  }

  Task<> Draw(int times, int cost) {
    if (IsSpinning() || !CanPay({{Marbles, cost}})) co_return;
    SetWheelInteractable(false);
    if (co_await IsCloudInReach() && CanPay({{Marbles, cost}})) co_await PayAndSpin(times, cost);
    SetWheelInteractable(true);
  }

  // Gives and saves the rewards before the wheel begins to turn.
  Task<> PayAndSpin(int times, int cost) {
    std::vector<const Slot*> drawn;
    std::vector<Config::RewardBean> goods;
    for (int i = 0; i < times; i++) {
      drawn.push_back(&SelectRewardByWeight());
      goods.push_back(drawn.back()->Reward);
    }
    Pay({{Marbles, cost}});
    const std::vector<ItemReward> rewards = Bag().GetRewards(AsRewards(goods));
    Progress().AddData(TaskConditionType::WheelTimes, times);
    SaveAtOnce();
    if (!Gacha().IsLuckyDrawSkipAni) spin = &SpinWheelTo(*drawn[static_cast<size_t>(Util::Looks.Range(0, times))]);
    co_await ShowAfter(spin, rewards);
    ActivityRedDotManager::RefreshRedDotState(m_mode);
  }

  Tween& SpinWheelTo(const Slot& row) {
    const auto slot = static_cast<float>(std::ranges::find(m_wheelRewards, &row) - m_wheelRewards.begin());
    const float target = slot * SlotDegrees + Util::Looks.Range(-5.f, 5.f);
    const float way = static_cast<float>(Util::Looks.Range(3, 6)) * 360 + target - std::exchange(angle, target);
    return Tween::By({*m_goWheel, "turn"}, Vec3{0, 0, -way}, SPIN_DURATION)
        .SetEase(Ease::OutQuart)
        .SetClock(Tween::Real);
  }

  void SetWheelInteractable(bool isInteractable) {
    m_widgetLuckyDrawOnce->SetInteractable(isInteractable);
    m_widgetLuckyDrawTen->SetInteractable(isInteractable);
    for (Button* button : {&*m_btnClose, &*m_btnExchange, &*m_btnTask, &*m_btnShop})
      button->interactable = isInteractable;
  }

  void UpdateRedDotStates() override {
    const ActivityRedDotInfo dots = ActivityRedDotManager::GetRedDotInfo(m_mode);
    m_goExchangeRedDot->SetActive(dots.HasExchangeableItems);
    m_goTaskRedDot->SetActive(dots.HasTaskRewards);
    m_goShopRedDot->SetActive(dots.HasFreeGifts);
  }
  void OnToggleSkipAniChange(bool isOn) {
    if (Gacha().IsLuckyDrawSkipAni == isOn) return;
    Gacha().IsLuckyDrawSkipAni = isOn;
    Gacha().SaveData();
  }
  void OnClickExchangeBtn() { Windows::Show("UIActivityExchangePanel", m_mode); }
  void OnClickTaskBtn() { Windows::Show("UIActivityTaskPanel", m_mode); }
  void OnClickShopBtn() { Windows::Show("UIActivityGiftPanel", m_mode); }
  void OnClickCloseBtn() { Close(); }

  std::vector<const Slot*> m_wheelRewards;  // of the season; those after the twelfth can be drawn but are not shown
  float angle = 0;                          // degrees by which the wheel was turned
  Ref<Tween> spin;
  UIWidgetLuckyDraw *m_widgetLuckyDrawOnce = nullptr, *m_widgetLuckyDrawTen = nullptr;
  Bound<Node> resources{this, "resources"};
  Bound<Node> m_goWheel{this, "turntableGrp/m_goWheel"};  // m_itemWheelItem1 to 12 stand on it, 30 degrees apart
  Bound<Button> m_btnExchange{this, "functionGrp/m_btnExchange", &UIEndlessLuckyWheel::OnClickExchangeBtn};
  Bound<Node> m_goExchangeRedDot{this, "functionGrp/m_btnExchange/m_goExchangeRedDot"};
  Bound<Button> m_btnTask{this, "functionGrp/m_btnTask", &UIEndlessLuckyWheel::OnClickTaskBtn};
  Bound<Node> m_goTaskRedDot{this, "functionGrp/m_btnTask/m_goTaskRedDot"};
  Bound<Button> m_btnShop{this, "functionGrp/m_btnShop", &UIEndlessLuckyWheel::OnClickShopBtn};
  Bound<Node> m_goShopRedDot{this, "functionGrp/m_btnShop/m_goShopRedDot"};
  Bound<Node> m_itemLuckyDrawOnce{this, "functionGrp/m_itemLuckyDrawOnce"};
  Bound<Node> m_itemLuckyDrawTen{this, "functionGrp/m_itemLuckyDrawTen"};
  Bound<Toggle> m_toggleSkipAni{this, "m_toggleSkipAni", &UIEndlessLuckyWheel::OnToggleSkipAniChange};
  Bound<Label> m_tmpCountDown{this, "m_tmpCountDown"};
  Bound<Button> m_btnClose{this, "m_goCloseGrp/m_btnClose", &UIEndlessLuckyWheel::OnClickCloseBtn};
};
REGISTER(Window, UIEndlessLuckyWheel);
}  // namespace
