// The evening games: a card for each, and a window with its description, rewards and start button.
#include "base/Random.h"
#include "framework/Localization.h"
#include "framework/WidgetList.h"
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/common/Res.h"
#include "game/common/ShowRewards.h"
#include "game/config/Activity.h"
#include "game/config/ResType.h"
#include "game/player/BagData.h"
#include "game/player/ResData.h"
#include "game/player/StageData.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/common/UIWidgetResItem.h"
#include "game/screens/stages/PaidRun.h"

namespace {
constexpr int EveningChapter = 99;

bool IsOwned(ResType type, int amount) { return Resources().GetRes(type) >= amount; }

class UIWidgetActivityItem : public Widget {
 public:
  void InitByActivityType(StageType type) {
    activityType = type;
    activityBaseInfo = &Tables::TbActivityBaseInfo.Get(type);
    ShowPrice(*m_imgResType, *m_tmpPrice, activityBaseInfo->TicketResType, activityBaseInfo->TicketPrice);
    m_tmpActivityName->SetText(Localization::GetString(activityBaseInfo->ActivityName));
    m_tmpActivityTip->SetText(Localization::GetString(activityBaseInfo->ActivityTip));
    GameResChangeEvent.Add<&UIWidgetActivityItem::CheckResEnough>(this);
    CheckResEnough();
  }

 private:
  void CheckResEnough() {
    m_tmpPrice->SetColor(PriceColor(IsOwned(activityBaseInfo->TicketResType, activityBaseInfo->TicketPrice)));
  }
  void OnClickBgBtn() { Windows::Show("UIActivityDetailPanel", activityType); }

  StageType activityType = StageType::None;
  const Config::ActivityBaseInfo* activityBaseInfo = nullptr;
  Bound<Button> m_btnBg{this, "m_btnBg", &UIWidgetActivityItem::OnClickBgBtn};
  Bound<Image> m_imgResType{this, "m_btnBg/ResourceBg/m_imgResType"};
  Bound<Label> m_tmpPrice{this, "m_btnBg/ResourceBg/m_tmpPrice"};
  Bound<Label> m_tmpActivityName{this, "m_btnBg/m_tmpActivityName"};
  Bound<Label> m_tmpActivityTip{this, "m_btnBg/m_tmpActivityTip"};
};
REGISTER(Widget, UIWidgetActivityItem);

class UIActivityPanel : public Window {
 public:
  void OnCreate() override {
    using enum ResType;
    for (ResType ticket :
         {ActivityTicket_InfiniteBullet, ActivityTicket_CastleDefense, ActivityTicket_NoEscape, ActivityTicket_JumpJoy})
      UIWidgetResItem::CreateResItem(*this, *m_itemRes, ticket);
    const std::pair<Node*, StageType> cards[] = {{m_itemActivity1, StageType::Activity_InfiniteBullet},
                                                 {m_itemActivity2, StageType::Activity_CastleDefense},
                                                 {m_itemActivity3, StageType::Activity_NoEscape},
                                                 {m_itemActivity4, StageType::Activity_JumpJoy}};
    for (const auto& [node, type] : cards) CreateWidget<UIWidgetActivityItem>(node)->InitByActivityType(type);
  }

 private:
  void OnClickCloseBtn() { Close(); }
  Bound<Node> m_itemActivity1{this, "ActivityLevelsGrp/m_itemActivity1"};
  Bound<Node> m_itemActivity2{this, "ActivityLevelsGrp/m_itemActivity2"};
  Bound<Node> m_itemActivity3{this, "ActivityLevelsGrp/m_itemActivity3"};
  Bound<Node> m_itemActivity4{this, "ActivityLevelsGrp/m_itemActivity4"};
  Bound<Node> m_itemRes{this, "m_itemRes"};
  Bound<Button> m_btnClose{this, "m_goCloseGrp/m_btnClose", &UIActivityPanel::OnClickCloseBtn};
};
REGISTER(Window, UIActivityPanel);

class UIActivityDetailPanel : public Window {
 public:
  void OnCreate() override {
    activityType = RequiredArgument<StageType>(0);
    GameResChangeEvent.Add<&UIActivityDetailPanel::ShowPrices>(this);
  }
  void OnRefresh() override {
    const Config::ActivityBaseInfo& row = Tables::TbActivityBaseInfo.Get(activityType);
    m_tmpActivityName->SetText(Localization::GetString(row.ActivityName));
    m_tmpActivityDesc->SetText(Localization::GetString(row.ActivityDesc));
    Util::Res::LoadSprite(*m_imgActivityIcon, row.ActivityIcon);
    rewards.Adjust(m_itemRewardContent, row.RewardList.size(), row.RewardList.size(),
                   [&row](UIWidgetResItemTip& cell, size_t i) {
                     cell.LoadResItem(row.RewardList[i].ItemId, row.RewardList[i].Count);
                   });
    m_btnSweep->GetNode().SetActive(Stages().IsFinishActivity(activityType));
    ShowPrices();
  }

 private:
  void ShowPrices() {
    const Config::ActivityBaseInfo& row = Tables::TbActivityBaseInfo.Get(activityType);
    ShowPrice(*m_imgResType, *m_tmpResPrice, row.TicketResType, row.TicketPrice);
    ShowPrice(*m_imgSweepResType, *m_tmpSweepResPrice, row.TicketResType, row.TicketPrice);
    ShowPrice(*m_imgSweepResType2, *m_tmpSweepResPrice2, row.SweepTicketResType, row.SweepTicketPrice);
    const bool canEnter = IsOwned(row.TicketResType, row.TicketPrice);
    m_tmpResPrice->SetColor(PriceColor(canEnter));
    m_tmpSweepResPrice->SetColor(PriceColor(canEnter));
    m_tmpSweepResPrice2->SetColor(PriceColor(canEnter && IsOwned(row.SweepTicketResType, row.SweepTicketPrice)));
  }

  // Starts a random stage of the game.
  void OnClickChallengeBtn() {
    const Config::ActivityBaseInfo& row = Tables::TbActivityBaseInfo.Get(activityType);
    const RunPrices price{{row.TicketResType, row.TicketPrice}};
    if (!CanPay(price)) return;
    std::vector<const Config::ActivityStageDetail*> stages;
    for (const Config::ActivityStageDetail& stage : Tables::TbActivityStageDetail.DataList())
      if (stage.ActivityType == activityType) stages.push_back(&stage);
    const auto* stage = Util::EngineRandom.RandomList(stages);
    if (!HasGround(stage)) return;
    Pay(price);
    IMainMapLogicEvent::GotoActivityBattle.Send({EveningChapter, stage->SubId, activityType});
  }
  void OnClickSweepBtn() {
    const Config::ActivityBaseInfo& row = Tables::TbActivityBaseInfo.Get(activityType);
    const RunPrice entry{row.TicketResType, row.TicketPrice}, sweep{row.SweepTicketResType, row.SweepTicketPrice};
    if (!CanPay({entry, sweep})) return;
    Pay({sweep, entry});
    ShowRewardPanel(Bag().GetRewards(row.RewardList), "");
  }
  void OnClickCloseBtn() { Close(); }

  StageType activityType = StageType::None;
  WidgetList<UIWidgetResItemTip> rewards{this};
  Bound<Label> m_tmpActivityName{this, "tips/bg/m_tmpActivityName"};
  Bound<Image> m_imgActivityIcon{this, "tips/describebg/m_imgActivityIcon"};
  Bound<Label> m_tmpActivityDesc{this, "tips/describebg/m_tmpActivityDesc"};
  Bound<Node> m_itemRewardContent{this, "tips/m_itemRewardContent"};
  Bound<Button> m_btnSweep{this, "tips/btnGrp/m_btnSweep", &UIActivityDetailPanel::OnClickSweepBtn};
  Bound<Image> m_imgSweepResType{this, "tips/btnGrp/m_btnSweep/resources/m_imgSweepResType"};
  Bound<Label> m_tmpSweepResPrice{this, "tips/btnGrp/m_btnSweep/resources/m_tmpSweepResPrice"};
  Bound<Image> m_imgSweepResType2{this, "tips/btnGrp/m_btnSweep/resources (1)/m_imgSweepResType2"};
  Bound<Label> m_tmpSweepResPrice2{this, "tips/btnGrp/m_btnSweep/resources (1)/m_tmpSweepResPrice2"};
  Bound<Button> m_btnChallenge{this, "tips/btnGrp/m_btnChallenge", &UIActivityDetailPanel::OnClickChallengeBtn};
  Bound<Image> m_imgResType{this, "tips/btnGrp/m_btnChallenge/m_imgResType"};
  Bound<Label> m_tmpResPrice{this, "tips/btnGrp/m_btnChallenge/m_tmpResPrice"};
  Bound<Button> m_btnClose{this, "tips/m_btnClose", &UIActivityDetailPanel::OnClickCloseBtn};
};
REGISTER(Window, UIActivityDetailPanel);
}  // namespace
