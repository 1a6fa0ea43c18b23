// The season's pass: one row a level with a reward on each of its three tracks, and a last row for every level beyond.
// A tap on any reward that is due claims all that are.
#include "base/Format.h"
#include "engine/audio/Audio.h"
#include "framework/Localization.h"
#include "framework/WidgetList.h"
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowRewards.h"
#include "game/config/Pass.h"
#include "game/config/ResType.h"
#include "game/player/BagData.h"
#include "game/player/BattlePassData.h"
#include "game/player/PurchaseData.h"
#include "game/player/ResData.h"
#include "game/screens/common/ItemCells.h"

namespace {
// ---- A reward

class UIWidgetPassItem : public Widget {
 public:
  void OnCreate() override {
    _resItem = CreateWidget<UIWidgetResItemTip>(m_itemRes, false);
    _equipItem = CreateWidget<UIWidgetEquipItemTip>(m_itemEquip, false);
    OnBattlePassVipChange.Add<&UIWidgetPassItem::RefreshData>(this);
    OnBattlePassClaimed.Add<&UIWidgetPassItem::RefreshData>(this);
  }
  // With `repeats` it stands for that level and all above it.
  void LoadItem(int level, int passType, bool repeats) {
    _level = level;
    _passType = passType;
    isRepeated = repeats;
    const Config::RewardBean* reward = BattlePass().GetReward(level, passType);
    SetVisible(reward);
    if (!reward) return;
    const Config::ItemBaseTypeInfo& type = *reward->ItemId_Ref->ItemBaseType_Ref;
    m_tmpName->SetText(Localization::GetString(type.ItemShowName));
    bool isEquip = type.ItemType == ItemType::Equip;
    if (isEquip)
      _equipItem->InitByData(reward->ItemId);
    else
      _resItem->LoadResItem(reward->ItemId, reward->Count);
    _equipItem->SetVisible(isEquip);
    _resItem->SetVisible(!isEquip);
    RefreshData();
  }

 private:
  void RefreshData() {
    int reached = BattlePass().Level(), left = 0;
    for (int level = _level; level <= (isRepeated ? reached : std::min(_level, reached)); level++)
      left += !BattlePass().IsClaimed(level, _passType);
    bool isOpen = BattlePass().IsTrackOpen(_passType);
    m_goReady->SetActive(isOpen && left);
    m_goGot->SetActive(isOpen && !left && reached >= (isRepeated ? _level - 1 : _level));
    m_goLock->SetActive(!isOpen);
    m_tmpLeftLevel->GetNode().SetActive(isRepeated && left);
    m_tmpLeftLevel->SetText(FormatText("x{0}", left));
  }
  void OnClickClaimBtn() {
    std::vector<Config::RewardBean> rewards = BattlePass().CollectAllAvailableRewards();
    if (!rewards.empty()) ShowRewardPanel(Bag().GetRewards(rewards), "", true);
    OnBattlePassClaimed.Send();
  }
  void OnClickLockBtn() { Windows::Show("UIBattlePassPurchasePanel", _passType); }

  int _level = 0, _passType = 0;
  bool isRepeated = false;
  UIWidgetResItemTip* _resItem = nullptr;
  UIWidgetEquipItemTip* _equipItem = nullptr;
  Bound<Label> m_tmpName{this, "ground/m_tmpName"};
  Bound<Node> m_itemEquip{this, "m_itemEquip"};
  Bound<Node> m_itemRes{this, "m_itemRes"};
  Bound<Node> m_goReady{this, "m_goReady"};
  Bound<Button> m_btnClaim{this, "m_goReady/m_btnClaim", &UIWidgetPassItem::OnClickClaimBtn};
  Bound<Label> m_tmpLeftLevel{this, "m_goReady/m_tmpLeftLevel"};
  Bound<Node> m_goGot{this, "m_goGot"};
  Bound<Node> m_goLock{this, "m_goLock"};
  Bound<Button> m_btnLock{this, "m_goLock/m_btnLock", &UIWidgetPassItem::OnClickLockBtn};
};
REGISTER(Widget, UIWidgetPassItem);

// ---- A level

class UIWidgetBattlePassOneLevel : public Widget {
 public:
  void OnCreate() override {
    for (Node* node : {&*m_itemPass1, &*m_itemPass2, &*m_itemPass3})
      passItems.push_back(CreateWidget<UIWidgetPassItem>(node));
    OnBattlePassVipChange.Add<&UIWidgetBattlePassOneLevel::RefreshData>(this);
  }
  void InitSeasonItem(int level, bool repeats) {
    _level = level;
    isRepeated = repeats;
    for (int i = 0; i < 3; i++) passItems[static_cast<size_t>(i)]->LoadItem(level, i + 1, repeats);
    RefreshData();
  }

 private:
  void RefreshData() {
    int reached = BattlePass().Level();
    m_textLevel->SetText(std::to_string(isRepeated ? std::max(_level, reached) : _level));
    m_imgProgress->fill = reached >= _level ? 1 : 0;
    m_imgMask->GetNode().SetActive(reached < _level);
  }
  int _level = 0;
  bool isRepeated = false;  // the last row: all levels from this one on
  std::vector<UIWidgetPassItem*> passItems;
  Bound<Node> m_itemPass1{this, "m_itemPass1"};
  Bound<Image> m_imgProgress{this, "m_imgProgress"};
  Bound<Node> m_itemPass2{this, "m_itemPass2"};
  Bound<Node> m_itemPass3{this, "m_itemPass3"};
  Bound<Label> m_textLevel{this, "level/bg/m_textLevel"};
  Bound<Image> m_imgMask{this, "m_imgMask"};
};
REGISTER(Widget, UIWidgetBattlePassOneLevel);

class UIWidgetBattlePassMaxLevel : public UIWidgetBattlePassOneLevel {};
REGISTER(Widget, UIWidgetBattlePassMaxLevel);

// ---- The names of the tracks, and what the paid ones cost

class UIWidgetBattlePassTitle : public Widget {
 public:
  void OnCreate() override {
    const Config::BattlePassInfo& season = Tables::TbBattlePassInfo.Get(BattlePass().CurrentSeason);
    m_tmpPricePass2->SetText(PurchaseData::GetProductPrice(season.ProductIdVip1));
    m_tmpPricePass3->SetText(PurchaseData::GetProductPrice(season.ProductIdVip2));
    RefreshData();
    OnBattlePassVipChange.Add<&UIWidgetBattlePassTitle::RefreshData>(this);
  }

 private:
  void RefreshData() {
    m_goPass2Title->SetActive(BattlePass().IsTrackOpen(2));
    m_btnPass2Purchase->GetNode().SetActive(!BattlePass().IsTrackOpen(2));
    m_goPass3Title->SetActive(BattlePass().IsTrackOpen(3));
    m_btnPass3Purchase->GetNode().SetActive(!BattlePass().IsTrackOpen(3));
  }
  void OnClickPass2PurchaseBtn() { Windows::Show("UIBattlePassPurchasePanel", 2); }
  void OnClickPass3PurchaseBtn() { Windows::Show("UIBattlePassPurchasePanel", 3); }
  Bound<Node> m_goPass2Title{this, "m_goPass2Title"};
  Bound<Node> m_goPass3Title{this, "m_goPass3Title"};
  Bound<Button> m_btnPass2Purchase{this, "m_btnPass2Purchase", &UIWidgetBattlePassTitle::OnClickPass2PurchaseBtn};
  Bound<Label> m_tmpPricePass2{this, "m_btnPass2Purchase/m_tmpPricePass2"};
  Bound<Button> m_btnPass3Purchase{this, "m_btnPass3Purchase", &UIWidgetBattlePassTitle::OnClickPass3PurchaseBtn};
  Bound<Label> m_tmpPricePass3{this, "m_btnPass3Purchase/m_tmpPricePass3"};
};
REGISTER(Widget, UIWidgetBattlePassTitle);

// ---- The window

class UIBattlePassPanel : public Window {
 public:
  void OnCreate() override {
    bool isRunning = Tables::TbBattlePassInfo.GetOrDefault(BattlePass().CurrentSeason);
    m_goLevelExp->SetActive(isRunning);
    if (!isRunning) {
      m_tmpRefreshTip->SetText(Localization::GetString("UIBattlePassPanel:None"));
      return Log::Error("赛季数据出错:{}", BattlePass().CurrentSeason);
    }
    CalculateLeftSeasonTime();
    CalculateExp();
    OnBattlePassVipChange.Add(this, [this] {
      CalculateExp();
      Audio::PlayInterface("sfx_ui_PopUpLevels");
    });
    CreateWidgetUnder<UIWidgetBattlePassTitle>(m_goHeads);
    InitByBattlePassSeason();
  }

 private:
  void CalculateLeftSeasonTime() {
    int64_t left = BattlePass().GetSeasonLeftTime();
    m_tmpRefreshTip->GetNode().SetActive(left > 0);
    m_tmpRefreshTip->SetText(
        FormatText(Localization::GetString("距离赛季结束还剩:{0:0}天{1:0}时 "), left / 86400, left % 86400 / 3600));
  }
  void CalculateExp() {
    // 0 in the tables: the player stays at level 0
    const int perLevel = std::max(Tables::TbBattlePassInfo.Get(BattlePass().CurrentSeason).ExpPerLevel, 1);
    int exp = Resources().GetRes(ResType::ExpBattlePass);
    m_textCurLevel->SetText(std::to_string(BattlePass().Level()));
    m_textNextLevel->SetText(std::to_string(BattlePass().Level() + 1));
    m_imgExp->fill = static_cast<float>(exp % perLevel) / static_cast<float>(perLevel);
    expText->SetText(FormatText("{0}/{1}", exp % perLevel, perLevel));
  }

  // Adds a few rows per frame while the window is open, and scrolls to the highest level reached.
  Task<> InitByBattlePassSeason() {
    constexpr size_t PerFrame = 3;
    int last = Tables::TbBattlePassInfo.Get(BattlePass().CurrentSeason).MaxLevel, reached = BattlePass().Level();
    co_await levels.Adjust(m_itemContent, static_cast<size_t>(last), PerFrame,
                           [this, reached](UIWidgetBattlePassOneLevel& row, size_t i) {
                             int level = static_cast<int>(i) + 1;
                             row.InitSeasonItem(level, false);
                             if (level <= reached) ScrollToCurrentLevel(level);
                           });
    CreateWidgetUnder<UIWidgetBattlePassMaxLevel>(m_itemContent)->InitSeasonItem(last + 1, true);
    ScrollToCurrentLevel(reached);
  }
  // Scrolls to the level, with the one before it at the top.
  void ScrollToCurrentLevel(int level) {
    float above = static_cast<float>(std::max(level - 2, 0)) * levels[0]->GetRect().Size().y;
    m_scrollRectContent->SetOffset({0, std::min(above, m_scrollRectContent->Room().y)});
  }
  void OnClickCloseBtn() { Close(); }

  WidgetList<UIWidgetBattlePassOneLevel> levels{this};
  Bound<Label> m_tmpRefreshTip{this, "show/m_tmpRefreshTip"};
  Bound<Node> m_goLevelExp{this, "show/m_goLevelExp"};
  Bound<Image> m_imgExp{this, "show/m_goLevelExp/m_goExpProgress/m_imgExp"};
  Bound<Label> expText{this, "show/m_goLevelExp/m_goExpProgress/number"};
  Bound<Label> m_textCurLevel{this, "show/m_goLevelExp/m_goCurLevel/m_textCurLevel"};
  Bound<Label> m_textNextLevel{this, "show/m_goLevelExp/m_goNextLevel/m_textNextLevel"};
  Bound<Node> m_goHeads{this, "m_goItemRoot/m_goHeads"};  // they stay while the levels scroll
  Bound<ScrollView> m_scrollRectContent{this, "m_goItemRoot/m_scrollRectContent"};
  Bound<Node> m_itemContent{this, "m_goItemRoot/m_scrollRectContent/Viewport/m_itemContent"};
  Bound<Button> m_btnClose{this, "m_goCloseGrp/m_btnClose", &UIBattlePassPanel::OnClickCloseBtn};
};
REGISTER(Window, UIBattlePassPanel);
}  // namespace
