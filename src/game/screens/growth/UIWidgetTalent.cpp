#include "game/screens/growth/UIWidgetTalent.h"

#include "base/Format.h"
#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "framework/Localization.h"
#include "game/battle/effects/EntityParticle.h"
#include "game/common/GameEvents.h"
#include "game/common/Res.h"
#include "game/common/ShowQuickTip.h"
#include "game/config/Growth.h"
#include "game/config/ResType.h"
#include "game/player/AffixUtil.h"
#include "game/player/GameTutorialData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/ResData.h"
#include "game/player/TalentData.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/common/Tips.h"
#include "game/screens/common/UIWidgetResItem.h"

// ---- A grid to choose

class UIWidgetSmallTalentGrid : public Widget {
 public:
  void LoadDataByGridNo(int gridNo) {
    _talentGridNo = gridNo;
    _featureName = FormatText("talentGrid_{0}", gridNo);
    m_textGridName->SetText(Localization::GetString(Tables::TbTalentGridInfo.Get(gridNo).TalentGridName));
    RefreshData();
  }
  void RefreshData() {
    ShowLock();
    const TalentData& talents = Talents();
    bool isComplete = talents.IsCompleteGrid(_talentGridNo);
    m_textComplete->GetNode().SetActive(isComplete);
    m_textStep->GetNode().SetActive(!isComplete);
    m_textStep->SetText(FormatText("{0}/{1}", talents.GetUnlockCountByGrid(_talentGridNo),
                                   Tables::TbTalentGridInfo.Get(_talentGridNo).Step));
    m_goCurrentGrid->SetActive(FindOwner<UIWidgetTalent>()->CurTalentGridNo == _talentGridNo);
  }

 private:
  // The last talent of a grid opens the next one while the tab is shown.
  void ShowLock() {
    GameUnlockData& unlocks = Unlocks();
    const bool isOpen = unlocks.IsUseUnlock(_featureName);
    m_goLock->SetActive(!isOpen);
    m_goUnlock->SetActive(isOpen);
    Util::Res::LoadSprite(*m_imgTalentIcon, Tables::TbTalentGridInfo.Get(_talentGridNo).TalentGridIcon);
    m_goNew->SetActive(unlocks.IsNewFeature(_featureName));
  }
  void OnClickBgBtn() {
    GameUnlockData& unlocks = Unlocks();
    if (m_goLock->IsActive()) return ShowQuickTipText(unlocks.GetLockString(_featureName));
    FindOwner<UIWidgetTalent>()->SetTalentByGridId(_talentGridNo);
    unlocks.SetFeatureOld(_featureName);
    m_goNew->SetActive(false);
  }
  int _talentGridNo = 0;
  std::string _featureName;
  Bound<Node> m_goCurrentGrid{this, "m_goCurrentGrid"};
  Bound<Button> m_btnBg{this, "m_btnBg", &UIWidgetSmallTalentGrid::OnClickBgBtn};
  Bound<Image> m_imgTalentIcon{this, "m_imgTalentIcon"};
  Bound<Node> m_goUnlock{this, "m_goUnlock"};
  Bound<Label> m_textGridName{this, "m_goUnlock/m_textGridName"};
  Bound<Label> m_textComplete{this, "m_goUnlock/m_textComplete"};
  Bound<Label> m_textStep{this, "m_goUnlock/m_textStep"};
  Bound<Node> m_goNew{this, "m_goUnlock/m_goNew"};
  Bound<Node> m_goLock{this, "m_goLock"};
};
REGISTER(Widget, UIWidgetSmallTalentGrid);

// ---- A talent of the board

class UIWidgetTalentItem : public Widget {
 public:
  void LoadTalentItem(int talentNo) {
    _talentInfo = &Tables::TbTalentBaseInfo.Get(talentNo);
    Util::Res::LoadSprite(*m_imgTalentIcon, _talentInfo->TalentIcon);
    const std::string affix = _talentInfo->AffixResName.value_or("");
    const Config::AffixBean* bean = IsBlock() ? nullptr : AffixUtil::GetAffixBean(affix);
    m_tmpTalentName->SetText(bean ? NameOf(*bean) : Localization::GetString("UITalentPanel:Block"));
    tipText =
        bean ? AffixUtil::GetAffixDescWithName(affix, {}, false) : Localization::GetString("UITalentPanel:BlockDesc");
    m_tmpResNumber->SetText(std::to_string(_talentInfo->Price));
    RefreshTalentItemStatus();
  }

  void RefreshTalentItemStatus() {
    TalentData& talents = Talents();
    bool isOpen = _talentInfo->IsStart || (talents.IsTalentUnlock(_talentInfo->Id) && !IsBlock());
    bool isBought = isOpen && talents.IsTalentBought(_talentInfo->Id) && !IsBlock();
    state = isBought ? Bought : isOpen && Tab().LeftStep > 0 ? Available : Locked;
    m_goLocked->SetActive(state == Locked);
    m_goUsed->SetActive(state == Bought);
    m_goUnLock->SetActive(state == Available);
    m_goUnlockImg->SetActive(state == Available);
    Util::Res::LoadSprite(*m_btnTireBg->GetNode().Get<Image>(),
                          FormatText(isBought ? "talentItemBg_{0}_unlock" : "talentItemBg_{0}_locked",
                                     static_cast<int>(_talentInfo->Tire)));
    static constexpr uint32_t Names[][2] = {{0xD9CAF2, 0xFFD766}, {0xFFFFFF, 0xFFD766}, {0x5C290D, 0x5C290D}};
    m_tmpTalentName->SetColor(Color::FromRgb(Names[state][_talentInfo->Tire > Talent::Tire::Common]));
    m_tmpResNumber->SetColor(PriceColor(CanPay()));
  }

  void RefreshSelectStatus() {
    bool isChosen = Tab().ChooseIndex == Index();
    if (isChosen) UIWidgetLinkTip::ShowNormalTipText(tipText, GetRect());
    m_btnUnLock->GetNode().SetActive(isChosen && state == Available && CanPay());
    m_btnNotEnough->GetNode().SetActive(isChosen && state == Available && !CanPay());
    if (state == Available) CheckTutorial();
  }

 private:
  enum State { Locked, Available, Bought };
  UIWidgetTalent& Tab() const { return *FindOwner<UIWidgetTalent>(); }
  int Index() const { return _talentInfo->Id - 1; }
  // May hold its numbers: "Attack +1%".
  static std::string NameOf(const Config::AffixBean& bean) {
    return FormatTextWith(Localization::GetString(bean.ShowName.value_or("")),
                          std::vector<FormatArgument>(bean.DescValue.begin(), bean.DescValue.end()));
  }
  bool IsBlock() const { return _talentInfo->TalentType == TalentType::Block; }
  bool CanPay() const { return Resources().GetRes(ResType::Gene) >= _talentInfo->Price; }

  void OnClickTireBgBtn() {
    if (Tab().ChooseIndex == Index()) return;
    Tutorial().FinishSmallStep("talent", "clickFirstTalent");
    Tab().Choose(Index());
  }
  void OnClickUnLockBtn() {
    if (!Talents().PayAndBuy(_talentInfo->Id)) return;
    Audio::PlayInterface("sfx_ui_upgrade");
    Tab().RefreshAll();
    Animator::PlayOn(&GetNode(), "Talentshow");
    EntityParticleOnce::CreateUIParticle("fx_once_ui_talent_unlock", GetRect().ScreenRect().Center());
    Tutorial().FinishSmallStep("talent", "buyFirstTalent");
  }
  void OnClickNotEnoughBtn() { ShowQuickTip("UIQuickTips:NotEnoughGene"); }
  Task<> CheckTutorial() {
    co_await NextFrame();
    Tutorial().CheckShow("talent", "clickFirstTalent", &m_btnTireBg->GetNode());
    Tutorial().CheckShow("talent", "buyFirstTalent", &m_btnUnLock->GetNode());
  }

  const Config::TalentBaseInfo* _talentInfo = nullptr;
  std::string tipText;
  State state = Locked;
  Bound<Node> m_goUnlockImg{this, "stateLayer/m_goUnlockImg"};
  Bound<Button> m_btnTireBg{this, "stateLayer/m_btnTireBg", &UIWidgetTalentItem::OnClickTireBgBtn};
  Bound<Image> m_imgTalentIcon{this, "stateLayer/m_btnTireBg/m_imgTalentIcon"};
  Bound<Node> m_goUnLock{this, "stateLayer/m_goUnLock"};
  Bound<Label> m_tmpResNumber{this, "stateLayer/m_goUnLock/resBg/m_tmpResNumber"};
  Bound<Node> m_goLocked{this, "stateLayer/m_goLocked"};
  Bound<Label> m_tmpTalentName{this, "stateLayer/m_tmpTalentName"};
  Bound<Node> m_goUsed{this, "stateLayer/m_goUsed"};
  Bound<Button> m_btnUnLock{this, "btnLayer/m_btnUnLock", &UIWidgetTalentItem::OnClickUnLockBtn};
  Bound<Button> m_btnNotEnough{this, "btnLayer/m_btnNotEnough", &UIWidgetTalentItem::OnClickNotEnoughBtn};
};
REGISTER(Widget, UIWidgetTalentItem);

// ---- The tab

static constexpr int CellsOfGrid = 25;

void UIWidgetTalent::OnCreate() {
  UIWidgetResItem::CreateResItem(*this, *m_itemResPanel, ResType::Gene);
  for (int grid = 1; grid <= static_cast<int>(Tables::TbTalentGridInfo.DataList().size()); grid++) {
    smallTalentGridList.push_back(CreateWidgetUnder<UIWidgetSmallTalentGrid>(m_itemTalentGridContent));
    smallTalentGridList.back()->LoadDataByGridNo(grid);
  }
  for (int cell = 0; cell < CellsOfGrid; cell++)
    talentItems.push_back(CreateWidgetUnder<UIWidgetTalentItem>(m_itemContent));
  GameResChangeEventByType.Add(this, [this](ResType changed) {
    if (changed != ResType::Gene) return;
    for (UIWidgetTalentItem* item : talentItems) item->RefreshTalentItemStatus();
  });
  SetTalentByGridId(1);
}

void UIWidgetTalent::SetTalentByGridId(int gridNo) {
  if (gridNo == CurTalentGridNo) return;
  CurTalentGridNo = gridNo;
  LoadTalentGrid();
  for (int cell = 0; cell < CellsOfGrid; cell++)
    talentItems[static_cast<size_t>(cell)]->LoadTalentItem(gridNo * 100 + cell + 1);
  for (UIWidgetSmallTalentGrid* grid : smallTalentGridList) grid->RefreshData();
  Choose(None);
}

void UIWidgetTalent::LoadTalentGrid() {
  const Config::TalentGridInfo& grid = Tables::TbTalentGridInfo.Get(CurTalentGridNo);
  int bought = Talents().GetUnlockCountByGrid(CurTalentGridNo);
  LeftStep = grid.Step - bought;
  m_imgTalentProgress->fill = static_cast<float>(bought) / static_cast<float>(grid.Step);
  m_tmpTalentStepLeft->SetText(FormatText(Localization::GetString("UITalentPanel:StepLeft"), LeftStep, grid.Step));
  m_tmpTitle->SetText(Localization::GetString(grid.TalentGridName));
}

void UIWidgetTalent::Choose(int index) {
  ChooseIndex = index;
  for (UIWidgetTalentItem* item : talentItems) item->RefreshSelectStatus();
}

void UIWidgetTalent::RefreshAll() {
  LoadTalentGrid();
  for (UIWidgetTalentItem* item : talentItems) item->RefreshTalentItemStatus();
  for (UIWidgetSmallTalentGrid* grid : smallTalentGridList) grid->RefreshData();
  Choose(None);
}

void UIWidgetTalent::OnClickResetBtn() {
  Talents().ResetTalentGrid(CurTalentGridNo);
  RefreshAll();
}
REGISTER(Widget, UIWidgetTalent);
