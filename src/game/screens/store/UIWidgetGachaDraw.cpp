#include "game/screens/store/UIWidgetGachaDraw.h"

#include "base/Format.h"
#include "base/Time.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/DateUtils.h"
#include "game/common/GameEvents.h"
#include "game/common/StageInfo.h"
#include "game/config/ResType.h"
#include "game/player/BagData.h"
#include "game/player/GameTutorialData.h"
#include "game/player/ResData.h"
#include "game/player/RewardVideoData.h"
#include "game/screens/common/UITipNoTickets.h"
#include "game/screens/store/PoolCells.h"

int GetExchangePrice(const std::string& poolType) {
  const Config::GachaPoolType* row = Tables::TbGachaPoolType.GetOrDefault(poolType);
  return row ? row->ExchangePrice : 0;
}
void ShowDrawCount(const std::string& poolType, Image& bar, Label& count) {
  const int available = Gacha().GetGachaPoolTypeData(poolType).UnspentDraws(), price = GetExchangePrice(poolType);
  bar.fill = price > 0 ? static_cast<float>(available) / static_cast<float>(price) : 0;
  count.SetText(FormatText("{0}/{1}", available, price));
}

// ---- The buttons

GachaPoolData& UIWidgetDrawBtn::Pool() const { return _uiWidgetGachaDraw->PoolData(); }
void UIWidgetDrawBtn::StartDraw(const DrawOrder& order) {
  if (order.payment == DrawOrder::Coins && Resources().GetRes(ResType::GotchaCoin) < order.price)
    return ShowNoTicketsTip();
  Draw(order);
}

void UIWidgetSingleDraw::InitData(UIWidgetGachaDraw& pool) {
  UIWidgetDrawBtn::InitData(pool);
  m_tmpPrice->SetText(std::to_string(Pool().SingleDraw().price));
}
REGISTER(Widget, UIWidgetSingleDraw);

void UIWidgetMultiDraw::InitData(UIWidgetGachaDraw& pool) {
  UIWidgetDrawBtn::InitData(pool);
  order = Pool().MultiDraw();
  if (order.count <= 0) return SetVisible(false);
  m_tmpPrice->SetText(std::to_string(order.price));
  m_tmpDrawText->SetText(FormatText(Localization::GetString("抽取{0}箱"), order.count));
  const int oneByOne = order.count * Pool().SingleDraw().price;
  const int saved = oneByOne > 0 ? 100 - 100 * order.price / oneByOne : 0;
  m_tmpDiscount->SetText(FormatText("-{0}%", saved));
  m_tmpDiscount->GetNode().Parent()->SetActive(saved > 0);
}
REGISTER(Widget, UIWidgetMultiDraw);

void UIWidgetSingleFreeDraw::InitData(UIWidgetGachaDraw& pool) {
  UIWidgetDrawBtn::InitData(pool);
  if (pool.GetGachaPoolBase().PoolType == "start") CheckTutorial();
}
Task<> UIWidgetSingleFreeDraw::CheckTutorial() {
  co_await NextFrame();
  Tutorial().CheckShow("gacha", "clickFreeDraw", &m_btnDraw->GetNode());
}
REGISTER(Widget, UIWidgetSingleFreeDraw);

// The bag owns the reward: the draw counts even if the window closes meanwhile.
void UIWidgetSingleDrawVideo::InitData(UIWidgetGachaDraw& pool) {
  UIWidgetDrawBtn::InitData(pool);
  const Config::GachaPoolBase& row = pool.GetGachaPoolBase();
  if (row.PoolType_Ref->RewardVideoKey.empty()) return;
  m_btnDraw->InitByRewardKey(row.PoolType_Ref->RewardVideoKey);
  m_btnDraw->BeforeClick.push_back({Ref<Referable>(this), [] { return !Bag().CheckEquipFull(); }});
  m_btnDraw->OnSuccess.Add(&Bag(),
                           [poolKey = row.PoolKey] { Draw({.poolKey = poolKey, .payment = DrawOrder::Video}); });
}
REGISTER(Widget, UIWidgetSingleDrawVideo);

// ---- The pool

REGISTER(Widget, UIWidgetShowAsset);

void UIWidgetGachaDraw::OnCreate() {
  _singleDraw = CreateWidget<UIWidgetSingleDraw>(m_itemSingleDraw);
  _multiDraw = CreateWidget<UIWidgetMultiDraw>(m_itemMultiDraw);
  _singleDrawFree = CreateWidget<UIWidgetSingleFreeDraw>(m_itemSingleDrawFree);
  _singleDrawVideo = CreateWidget<UIWidgetSingleDrawVideo>(m_itemSingleDrawVideo);
  OnGachaEquipExchanged.Add<&UIWidgetGachaDraw::UpdateExchangeDrawCount>(this);
}

void UIWidgetGachaDraw::InitGachaDrawPool(const std::string& poolKey) {
  const Config::GachaPoolBase& row = Tables::TbGachaPoolBase.Get(poolKey);
  _gachaPoolBase = &row;
  if (_showWidget) _showWidget->Destroy();
  _showWidget = CreateWidgetUnder<UIWidgetShowAsset>(m_itemGachaPoolShow, row.ShowPerfab);
  if (_showWidget) ShowBestItems(_showWidget->GetNode());
  m_tmpPoolName->SetText(Localization::GetString(row.PoolName));
  std::vector<FormatArgument> values(row.PoolDescValue.begin(), row.PoolDescValue.end());
  m_tmpPoolDesc->SetText(row.PoolDescKey.empty() ? ""
                                                 : FormatTextWith(Localization::GetString(row.PoolDescKey), values));
  for (UIWidgetDrawBtn* button :
       std::initializer_list<UIWidgetDrawBtn*>{_singleDraw, _singleDrawFree, _singleDrawVideo})
    button->InitData(*this);
  m_goDrawExchange->SetActive(GachaSystemData::CanExchangeDrawCount(poolKey));
  RefreshGachaDraw();
}

// Fills the showcase with items of the pool: one per tier and slot of the hero, the best tiers first.
void UIWidgetGachaDraw::ShowBestItems(const Node& showcase) {
  const Node* places = showcase.Find("things");
  if (!places) return;
  std::vector<const Config::GachaPoolDetail*> subPools = _gachaPoolBase->DrawPool_Ref;
  std::ranges::sort(subPools, std::greater(),
                    [](const auto* subPool) { return std::pair(subPool->Tire, subPool->Rank); });
  std::vector<const Config::ItemBaseInfo*> best;
  OrderedSet<std::pair<Tire, EquipType>> seen;
  for (const auto* subPool : subPools)
    for (const Config::ItemDropWeightBean& entry : subPool->ItemWeightList)
      if (const auto* item = entry.ItemId_Ref; seen.Add({item->Tire, item->ItemBaseType_Ref->EquipType}))
        best.push_back(item);
  size_t i = 0;
  for (const auto& place : places->Children()) {
    place->SetActive(i < best.size());
    if (i < best.size())
      ShowItemTier(*place->Find("ground")->Get<Image>(), *place->Find("icon")->Get<Image>(), *best[i]);
    i++;
  }
}

void UIWidgetGachaDraw::RefreshGachaDraw() {
  UpdateLimit();
  UpdateDrawBtn();
  UpdateGuarantee();
  UpdateExchangeDrawCount();
}

void UIWidgetGachaDraw::UpdateLimit() {
  const Config::GachaPoolBase& row = *_gachaPoolBase;
  int left = PoolData().DrawsLeft();
  if (left <= 0) return SetVisible(false);
  m_tmpPoolLimitTip->GetNode().SetActive(row.EnableDrawLimit);
  m_tmpPoolLimitTip->SetText(FormatText(Localization::GetString("UIGachaSystemPanel:drawCountLimit"), left));
  bool endsWithStage = row.EnableStageLimit && !row.StageEnd.empty();
  m_tmpPoolLimitTip02->GetNode().SetActive(endsWithStage);
  if (!endsWithStage) return;
  StageInfo last = ReadStage(row.StageEnd);
  m_tmpPoolLimitTip02->SetText(
      FormatText(Localization::GetString("UIGachaSystemPanel:stageLimit"), last.ChapterNo, last.StageNo));
}

void UIWidgetGachaDraw::UpdateGuarantee() {
  std::vector<GuaranteeRule> rules = TypeData().GetShowRules();
  const std::pair<Node*, Label*> rows[] = {{m_imgGuaranteeRule0, m_tmpGuaranteeRule0},
                                           {m_imgGuaranteeRule1, m_tmpGuaranteeRule1},
                                           {m_imgGuaranteeRule2, m_tmpGuaranteeRule2}};
  for (size_t i = 0; i < std::size(rows); i++) {
    auto [row, text] = rows[i];
    // The pool may end before that draw.
    const bool isKept = i < rules.size() && rules[i].count <= PoolData().DrawsLeft();
    row->SetActive(isKept);
    if (!isKept) continue;
    std::string tier(EnumName(rules[i].tire));
    text->SetText(FormatText(Localization::GetString("GachaDraw.Guarantee.Tip"), std::max(rules[i].count, 1),
                             Localization::GetString("Item.Tire." + tier)));
    for (const auto& mark : row->Find("marks")->Children()) mark->SetActive(mark->name == tier);
  }
}

// Offers the single draw for free, else for a video, else for coins. Videos and the draws made by them are counted
// apart: the day may have no video left although it has draws.
void UIWidgetGachaDraw::UpdateDrawBtn() {
  const GachaPoolTypeData& type = TypeData();
  bool isFree = type.CanFreeDraw();
  bool isVideo =
      !isFree && type.CanVideoDraw() && !RewardVideos().IsCoolingDown(type.GetGachaPoolType().RewardVideoKey);
  updateFreeTime = !isFree && type.GetGachaPoolType().FreeDrawCount > 0;
  if (!isFree) nextFreeDrawTime = type.GetNextFreeDrawTime();
  m_goFreeTip->SetActive(updateFreeTime);
  tempTime = 1;
  UpdateFreeTip();
  _singleDrawFree->SetVisible(isFree);
  _singleDrawVideo->SetVisible(isVideo);
  _singleDraw->SetVisible(!isFree && !isVideo);
  _multiDraw->InitData(*this);
}

void UIWidgetGachaDraw::UpdateFreeTip() {
  if (!updateFreeTime) return;
  tempTime += Time.delta;
  if (tempTime < 1) return;
  tempTime -= 1;
  TimeSpan left = nextFreeDrawTime - Util::DateUtils::GetFixedZoneTime();
  if (left.ticks <= 0) return UpdateDrawBtn();
  m_tmpFreeTimeCount->SetText(FormatText(Localization::GetString("下次免费{0:00}:{1:00}:{2:00}"), left.Hours(),
                                         left.Minutes(), left.Seconds()));
}

void UIWidgetGachaDraw::UpdateExchangeDrawCount() {
  if (!_gachaPoolBase || !m_goDrawExchange->IsActive()) return;
  ShowDrawCount(_gachaPoolBase->PoolType, *m_imgProgress, *m_tmpProgress);
  m_goResLight->SetActive(TypeData().UnspentDraws() >= GetExchangePrice(_gachaPoolBase->PoolType));
}
Task<Window*> UIWidgetGachaDraw::ShowDrawResult(std::vector<int> drawResultList) {
  return Windows::ShowAndWait("UIGachaResultPanel", std::move(drawResultList));
}

void UIWidgetGachaDraw::OnClickPoolTipBtn() { Windows::Show("UIGachaPoolShowPanel", _gachaPoolBase->PoolKey); }
void UIWidgetGachaDraw::OnClickChestBtn() {
  Windows::Show("UIGachaPoolDrawCountExchangePanel", _gachaPoolBase->PoolKey);
}
REGISTER(Widget, UIWidgetGachaDraw);
