// Under the Bed: a page for each chapter with the benefits of its stars, the difficulty, and the start button.
#include "base/Contains.h"
#include "base/Format.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/battle/stage/SweepDrops.h"
#include "game/common/GameEvents.h"
#include "game/common/Res.h"
#include "game/common/ShowDialog.h"
#include "game/common/ShowQuickTip.h"
#include "game/common/Text.h"
#include "game/config/GlobalConfig.h"
#include "game/config/Item.h"
#include "game/config/ResType.h"
#include "game/config/SecretRealm.h"
#include "game/config/Stage.h"
#include "game/player/EnergyData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/ResData.h"
#include "game/player/StageData.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/common/UIWidgetResItem.h"
#include "game/screens/stages/PaidRun.h"
#include "ui/PageScrollRect.h"

namespace {
constexpr int maxDifficulty = 8, maxChapter = StageData::maxChapterNo, MaxStarLevel = 27;
constexpr size_t StarsInRow = 9, UpItemSlots = 10;

std::string KeyOf(int difficulty) { return FormatText("secret{0}", difficulty); }

class UIWidgetStar : public Widget {
 public:
  void ShowStar(StageType stageType, bool isFull) {
    const Color color = StageStarColor::GetStarColorByStageType(stageType);
    m_imgStarEmpty->SetColor(color * 0.7f);
    m_imgStarFull->SetColor(color);
    m_imgStarFull->GetNode().SetActive(isFull);
  }

 private:
  Bound<Image> m_imgStarEmpty{this, "m_imgStarEmpty"};
  Bound<Image> m_imgStarFull{this, "m_imgStarFull"};
};
REGISTER(Widget, UIWidgetStar);

// A kind of equipment that is found here more often, once the chapter has the stars for it.
class UIWidgetSecretUpEquipItem : public Widget {
 public:
  void LoadItemBaseTypeInfo(int itemBaseTypeId, bool isUnlock) {
    _itemBaseTypeId = itemBaseTypeId;
    _isUnlock = isUnlock;
    const Config::ItemBaseTypeInfo& type = Tables::TbItemBaseTypeInfo.Get(itemBaseTypeId);
    Util::Res::LoadSprite(*m_imgItemIcon, type.ItemIcon);
    m_textItemName->SetText(Localization::GetString(type.ItemShowName));
    m_goLight->SetActive(isUnlock);
    m_goLock->SetActive(!isUnlock);
  }

 private:
  void OnClickTireBgBtn() {
    if (_isUnlock)
      Windows::Show("UIMysteryEquipTypePanel", _itemBaseTypeId);
    else
      ShowQuickTip("UIQuickTips:NeedMoreStar");
  }

  int _itemBaseTypeId = 0;
  bool _isUnlock = false;
  Bound<Button> m_btnTireBg{this, "m_btnTireBg", &UIWidgetSecretUpEquipItem::OnClickTireBgBtn};
  Bound<Node> m_goLight{this, "m_btnTireBg/m_goLight"};
  Bound<Image> m_imgItemIcon{this, "m_btnTireBg/m_imgItemIcon"};
  Bound<Label> m_textItemName{this, "m_btnTireBg/m_textItemName"};
  Bound<Node> m_goLock{this, "m_goLock"};
};
REGISTER(Widget, UIWidgetSecretUpEquipItem);

class UIWidgetSecretLevel : public Widget {
 public:
  int TotalStar = 0;

  void InitByChapterNo(int chapterNo) {
    const Config::ChapterInfo& chapter = Tables::TbChapterInfo.Get(chapterNo);
    for (auto [image, text] : {std::pair{&m_imgBg, &chapter.ImgBgColor},
                               {&m_imgChapterBg, &chapter.ImgChapterBgColor},
                               {&m_imgBonusBg, &chapter.ImgBonusBgColor},
                               {&m_imgBg2, &chapter.ImgBonusBgColor}})
      if (auto color = ParseColor(*text)) (*image)->SetColor(*color);
    const Config::SecretStageInfo& info = Tables::TbSecretStageInfo.Get(chapterNo);
    m_textTitle->SetText(Localization::GetString(info.StageName));
    Util::Res::LoadSprite(*m_imgStageImg, info.StageIco);

    TotalStar = 0;
    for (auto [row, type] : {std::pair{&*m_itemNormalStar, StageType::Normal},
                             {&*m_itemMiddleStar, StageType::Middle},
                             {&*m_itemHardStar, StageType::Hard}}) {
      const int stars = Stages().GetStageTaskFinishCount(chapterNo, type);
      TotalStar += stars;
      for (size_t i = 0; i < StarsInRow; i++)
        CreateWidget<UIWidgetStar>(row->Children().at(i).get())->ShowStar(type, static_cast<int>(i) < stars);
    }
    TotalStar = std::min(TotalStar, MaxStarLevel);
    m_textStarLevel->SetText(FormatText("Lv.{0}", TotalStar));
    const auto* star = Tables::TbSecretStageStar.Get(chapterNo, TotalStar);
    auto asPercent = [](float rate) { return Util::Text::FormatNumberString(ShowFormat::P0, rate); };
    m_textDropProb->SetText(asPercent(star ? star->ShowDropRate : 0));
    m_textRarityProb->SetText(asPercent(star ? star->ShowRareRate : 0));
    InitUpItems(info.UpItems, star ? star->UpItems : std::vector<int>{});
  }

 private:
  void InitUpItems(const std::vector<int>& featured, const std::vector<int>& unlocked) {
    for (size_t slot = 0; slot < UpItemSlots; slot++) {
      auto* item = CreateWidget<UIWidgetSecretUpEquipItem>(m_itemUpEquipContent->Children().at(slot).get());
      item->SetVisible(slot < featured.size());
      if (slot < featured.size()) item->LoadItemBaseTypeInfo(featured[slot], Contains(unlocked, featured[slot]));
    }
  }

  Bound<Image> m_imgBg{this, "m_imgBg"};
  Bound<Image> m_imgBg2{this, "m_imgBg/m_imgBg2"};
  Bound<Image> m_imgChapterBg{this, "m_imgBg/m_imgChapterBg"};
  Bound<Image> m_imgStageImg{this, "m_imgBg/m_imgChapterBg/m_imgStageImg"};
  Bound<Image> m_imgBonusBg{this, "m_imgBg/m_goBonus/m_imgBonusBg"};
  Bound<Node> m_itemNormalStar{this, "m_imgBg/m_goBonus/m_itemNormalStar"};
  Bound<Node> m_itemMiddleStar{this, "m_imgBg/m_goBonus/m_itemMiddleStar"};
  Bound<Node> m_itemHardStar{this, "m_imgBg/m_goBonus/m_itemHardStar"};
  Bound<Label> m_textTitle{this, "m_imgBg/m_goNormal/m_textTitle"};
  Bound<Label> m_textStarLevel{this, "m_imgBg/m_goNormal/m_textStarLevel"};
  Bound<Label> m_textDropProb{this, "m_imgBg/m_goNormal/m_textDropProb"};
  Bound<Label> m_textRarityProb{this, "m_imgBg/m_goNormal/m_textRarityProb"};
  Bound<Node> m_itemUpEquipContent{this, "m_itemUpEquipContent"};
};
REGISTER(Widget, UIWidgetSecretLevel);

class UISecretLevelChoose : public Window {
 public:
  void OnCreate() override {
    _enterSecretEnergy = Tables::TbGameConfig->EnterSecretEnergy;
    for (Label* price : {&*m_textResNumber, &*m_textSweepEnergyNumber})
      price->SetText(std::to_string(_enterSecretEnergy));
    m_textSweepTicketNumber->SetText("1");
    UIWidgetResItem::CreateResItem(*this, *m_itemResPanel, ResType::SweepTicket);
    UIWidgetResItemEnergy::CreateResItem(*this, *m_itemResPanel);
    FindWhatIsOpen();
    LoadChapterItems();
    m_goPageScroll->OnPageChanged.Add(this, [this] { RefreshChapterInfo(); });
    RefreshChapterInfo();
    GameResChangeEventByType.Add<&UISecretLevelChoose::ResChangeByType>(this);
  }

 private:
  void FindWhatIsOpen() {
    for (int i = 1; i <= maxDifficulty; i++)
      if (Unlocks().IsUseUnlock(KeyOf(i))) maxUnlockDifficulty = i;
    for (int chapter = 1; chapter <= maxChapter; chapter++)
      if (Stages().IsChapterFinished(chapter)) maxUnlockChapter = chapter;
    difficulty = maxUnlockDifficulty;
  }

  Task<> LoadChapterItems() {
    for (int chapter = 1; chapter <= maxUnlockChapter; chapter++) {
      auto* page = CreateWidgetUnder<UIWidgetSecretLevel>(m_itemContent);
      page->InitByChapterNo(chapter);
      chapterItems.push_back(page);
    }
    co_await m_goPageScroll->InitializePages();
    m_goPageScroll->SetToPage(Stages().CurrentSecretChapter - 1);
  }

  int ChapterNo() const { return m_goPageScroll->CurrentPage + 1; }
  int Star() const { return chapterItems.at(static_cast<size_t>(ChapterNo() - 1))->TotalStar; }

  void RefreshChapterInfo() {
    const int chapterNo = ChapterNo();
    m_textDifficulty->SetText(FormatText(Localization::GetString("难度：{0}"), difficulty));
    m_btnDifficultyAdd->GetNode().SetActive(difficulty < maxDifficulty);
    m_btnDifficultyMinus->GetNode().SetActive(difficulty > 1);
    m_goDifficultyAddLock->SetActive(difficulty >= maxUnlockDifficulty);
    m_btnRightArrow->GetNode().SetActive(chapterNo != maxChapter);
    m_goChapterLock->SetActive(chapterNo == maxUnlockChapter);
    m_btnLeftArrow->GetNode().SetActive(chapterNo != 1);
    m_btnSweep->GetNode().SetActive(Stages().IsFinishSecretStage(chapterNo, difficulty));
    const auto* row = Tables::TbSecretStageDifficulty.Get(chapterNo, difficulty);
    if (row && !row->ItemDropRankList.empty()) {
      const int lowest = row->ItemDropRankList.front(), highest = row->ItemDropRankList.back();
      const char* text = lowest == highest ? "UISecretLevelChoose:OneRank" : "UIGachaSystemPanel:poolRank";
      m_textRank->SetText(FormatText(Localization::GetString(text), lowest, highest));
    }
    RefreshEnergy();
  }
  void RefreshEnergy() {
    const bool hasEnergy = EnergyData::GetCurrentEnergy() >= _enterSecretEnergy;
    const bool hasTicket = Resources().GetRes(ResType::SweepTicket) > 0;
    m_textResNumber->SetColor(PriceColor(hasEnergy));
    m_textSweepEnergyNumber->SetColor(PriceColor(hasEnergy));
    m_textSweepTicketNumber->SetColor(PriceColor(hasTicket));
  }
  void ResChangeByType(ResType resType) {
    if (resType == ResType::SweepTicket || resType == ResType::Energy) RefreshEnergy();
  }

  void ChangeDifficulty(int changeValue) {
    const int changed = difficulty + changeValue;
    if (changed < 1 || changed > maxUnlockDifficulty) return;
    difficulty = changed;
    RefreshChapterInfo();
  }
  void OnClickDifficultyAddBtn() {
    if (difficulty >= maxUnlockDifficulty)
      ShowQuickTipText(Unlocks().GetLockString(KeyOf(maxUnlockDifficulty + 1)));
    else
      ChangeDifficulty(1);
  }
  void OnClickDifficultyMinusBtn() { ChangeDifficulty(-1); }
  void OnClickLeftArrowBtn() { m_goPageScroll->ScrollToPreviousPage(); }
  void OnClickRightArrowBtn() {
    if (ChapterNo() >= maxUnlockChapter)
      ShowQuickTipText(FormatText(Localization::GetString("UIQuickTips:ChapterLockTip"), ChapterNo() + 1));
    else
      m_goPageScroll->ScrollToNextPage();
  }

  void OnClickEnterSecretBtn() {
    const StageInfo stage{ChapterNo(), 0, StageType::Bonus};
    const int star = Star();
    const RunPrices price{{ResType::Energy, _enterSecretEnergy}};
    if (!CanPay(price) || !HasGround(StageRow(stage))) return;
    if (!Tables::TbSecretStageStar.Get(stage.ChapterNo, star)) return;
    Pay(price);
    Stages().CurrentSecretChapter = stage.ChapterNo;
    Stages().SaveData();
    IMainMapLogicEvent::GotoSecretBattle.Send(stage, difficulty, star);
  }
  void OnClickSweepBtn() {
    Sweep(
        {{ResType::Energy, _enterSecretEnergy}, {ResType::SweepTicket}},
        [chapter = ChapterNo(), level = difficulty, star = Star()] {
          return SecretRealmSweepDropLogic::SweepDrop(chapter, level, star);
        },
        &CountClearedStage);
  }
  void OnClickEnterTipsBtn() { ShowAlertDialog("", "UIQuickTips:SecretLevelTip"); }
  void OnClickCloseBtn() { Close(); }

  int _enterSecretEnergy = 0;
  int maxUnlockDifficulty = 1, maxUnlockChapter = 1, difficulty = 1;
  std::vector<UIWidgetSecretLevel*> chapterItems;
  Bound<Button> m_btnSweep{this, "btnSweep/m_btnSweep", &UISecretLevelChoose::OnClickSweepBtn};
  Bound<Label> m_textSweepEnergyNumber{this, "btnSweep/m_btnSweep/m_textSweepEnergyNumber"};
  Bound<Label> m_textSweepTicketNumber{this, "btnSweep/m_btnSweep/m_textSweepTicketNumber"};
  Bound<Button> m_btnEnterTips{this, "btnGrp/m_btnEnterTips", &UISecretLevelChoose::OnClickEnterTipsBtn};
  Bound<Button> m_btnEnterSecret{this, "btnGrp/btnEnterGrp/m_btnEnterSecret",
                                 &UISecretLevelChoose::OnClickEnterSecretBtn};
  Bound<Label> m_textResNumber{this, "btnGrp/btnEnterGrp/m_btnEnterSecret/m_textResNumber"};
  Bound<Label> m_textDifficulty{this, "btnGrp/btnEnterGrp/m_btnEnterSecret/bg/m_textDifficulty"};
  Bound<Button> m_btnDifficultyAdd{this, "btnGrp/btnEnterGrp/difficultyChoose/m_btnDifficultyAdd",
                                   &UISecretLevelChoose::OnClickDifficultyAddBtn};
  Bound<Node> m_goDifficultyAddLock{this,
                                    "btnGrp/btnEnterGrp/difficultyChoose/m_btnDifficultyAdd/m_goDifficultyAddLock"};
  Bound<Button> m_btnDifficultyMinus{this, "btnGrp/btnEnterGrp/difficultyChoose/m_btnDifficultyMinus",
                                     &UISecretLevelChoose::OnClickDifficultyMinusBtn};
  Bound<Label> m_textRank{this, "btnGrp/m_textRank"};
  Bound<Button> m_btnClose{this, "btnGrp/m_btnClose", &UISecretLevelChoose::OnClickCloseBtn};
  Bound<Button> m_btnLeftArrow{this, "middle/m_btnLeftArrow", &UISecretLevelChoose::OnClickLeftArrowBtn};
  Bound<PageScrollRect> m_goPageScroll{this, "middle/m_goPageScroll"};
  Bound<Node> m_itemContent{this, "middle/m_goPageScroll/Viewport/m_itemContent"};
  Bound<Button> m_btnRightArrow{this, "middle/m_btnRightArrow", &UISecretLevelChoose::OnClickRightArrowBtn};
  Bound<Node> m_goChapterLock{this, "middle/m_btnRightArrow/m_goChapterLock"};
  Bound<Node> m_itemResPanel{this, "m_itemResPanel"};
};
REGISTER(Window, UISecretLevelChoose);
}  // namespace
