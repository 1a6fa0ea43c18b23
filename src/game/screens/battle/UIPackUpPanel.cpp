// The last screen of every battle, won or lost: the hero, the stars of the stage, and the loot. That is in the bag
// before it is shown: pieces of equipment turn over one after the other, resources stand beside them.
#include "base/Format.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/battle/stage/BattleControl.h"
#include "game/common/FirstStage.h"
#include "game/common/GameEvents.h"
#include "game/common/GameUtil.h"
#include "game/common/Res.h"
#include "game/common/StorePlatform.h"
#include "game/common/Text.h"
#include "game/config/Task.h"
#include "game/player/BagData.h"
#include "game/player/SkinData.h"
#include "game/player/StageData.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/common/Tips.h"
#include "game/screens/common/UIParticle.h"
#include "game/screens/common/UIWidgetShareBtn.h"
#include "game/screens/common/UIWidgetSkinShowItem.h"

namespace {
// A goal of the stage below its star. Light() shows whether it was ever reached, and celebrates the first time.
class UIWidgetWonStar : public Widget {
 public:
  void InitByData(StageType stageType, const GameTaskStatus& status) {
    m_imgStar->SetColor(StageStarColor::GetStarColorByStageType(stageType));
    m_tmpGoal->SetText(Localization::GetString(Tables::TbStageTask.Get(status.taskId).TaskName));
    isNew = status.isNew;
    isLit = status.isFinished;
  }
  void Light() {
    if (isLit) Animator::PlayOn(&GetNode(), isNew ? "New" : "Lit");
    if (!isNew) return;
    Audio::PlayInterface("sfx_ui_PopUpLevels");
    CreateWidgetUnder<UIParticle>(&GetNode(), "fx_once_star");
  }

 private:
  bool isNew = false, isLit = false;
  Bound<Image> m_imgStar{this, "star/m_imgStar"};
  Bound<Label> m_tmpGoal{this, "m_tmpGoal"};
};
REGISTER(Widget, UIWidgetWonStar);

class UIWidgetLootItem : public Widget {
 public:
  // One of a few is large, and shown with its name and rays if it is rare.
  void InitByData(int id, bool isLarge) {
    itemId = id;
    const ItemData* item = Bag().GetItemBaseData(id);
    if (!item) return;
    ShowItem(*m_btnTireBg->GetNode().Get<Image>(), *m_imgItemIcon, item->GetItemBaseInfo());
    m_tmpRank->SetText(Util::RomanNumeralConverter::ToRoman(item->GetItemBaseInfo().Rank));
    m_tmpName->SetText(Localization::GetString(item->GetItemBaseTypeInfo().ItemShowName));
    m_tmpName->GetNode().SetActive(isLarge);
    rays->SetActive(isLarge && item->GetItemBaseInfo().Tire > Tire::Uncommon);
  }

 private:
  void OnClickTireBgBtn() { ShowMadeEquipPanel(itemId); }
  int itemId = 0;
  Bound<Node> m_goBack{this, "m_goBack"};
  Bound<Image> m_imgEquipType{this, "m_goBack/m_imgEquipType"};
  Bound<Node> m_goFront{this, "m_goFront"};
  Bound<Node> m_goSelected{this, "m_goFront/m_goSelected"};
  Bound<Button> m_btnTireBg{this, "m_goFront/m_btnTireBg", &UIWidgetLootItem::OnClickTireBgBtn};
  Bound<Image> m_imgItemIcon{this, "m_goFront/m_btnTireBg/m_imgItemIcon"};
  Bound<Node> m_goRank{this, "m_goFront/m_goRank"};
  Bound<Label> m_tmpRank{this, "m_goFront/m_goRank/m_tmpRank"};
  Bound<Label> m_tmpName{this, "m_goFront/m_tmpName"};
  Bound<Node> rays{this, "m_goFront/rays"};
};
REGISTER(Widget, UIWidgetLootItem);

class UIWidgetPickupRes : public Widget {
 public:
  void LoadResItem(int id, int amount) {
    resItemId = id;
    const Config::ItemBaseInfo* item = Tables::TbItemBaseInfo.GetOrDefault(id);
    m_goNotEmpty->SetActive(item);
    if (!item) return;
    ShowItem(*m_btnTireBg->GetNode().Get<Image>(), *m_imgResIcon, *item);
    m_tmpResName->SetText(Localization::GetString(item->ItemBaseType_Ref->ItemShowName));
    m_tmpResNumber->SetText(std::to_string(amount));
  }
  void LoadCoin() {  // for the purse: no item
    Util::Res::LoadSprite(*m_imgResIcon, "piggy-bank");
    m_tmpResName->SetText(Localization::GetString("UIPackUpPanel:Coin"));
    m_tmpResNumber->SetText("1");
  }

 private:
  void OnClickTireBgBtn() {
    if (resItemId) return UIWidgetResDetailTip::Show(resItemId, m_btnTireBg->GetRect());
    UIWidgetLinkTip::ShowNormalTip("UIPackUpPanel:CoinDesc", m_btnTireBg->GetRect(), 550);
  }
  int resItemId = 0;
  Bound<Button> m_btnTireBg{this, "m_btnTireBg", &UIWidgetPickupRes::OnClickTireBgBtn};
  Bound<Node> m_goNotEmpty{this, "m_btnTireBg/m_goNotEmpty"};
  Bound<Image> m_imgResIcon{this, "m_btnTireBg/m_goNotEmpty/m_imgResIcon"};
  Bound<Label> m_tmpResName{this, "m_btnTireBg/m_goNotEmpty/m_tmpResName"};
  Bound<Label> m_tmpResNumber{this, "m_btnTireBg/m_goNotEmpty/m_tmpResNumber"};
};
REGISTER(Widget, UIWidgetPickupRes);

class UIPackUpPanel : public Window {
 public:
  static constexpr WindowSettings Settings{.stopsGame = true};

  // What cannot be shown must not keep the player here.
  void OnCreate() override {
    Guarded(ClassName(), [&] { ShowFinds(); });
    Guarded(ClassName(), [&] { ShowResult(); });
  }

 private:
  void ShowResult() {
    const BattleRunData& run = Run();
    const char* result = run.IsGameWin ? "Won" : "Lost";
    Animator::PlayOn(evening, result);
    Animator::PlayOn(&m_imgSkin->GetNode(), result);
    if (!run.IsGameWin) return ShowHowFar(run);
    Util::Res::LoadSprite(*m_imgSkin, SkinData::GetSkinJoyPic(Skins().GetEquipSkinId(ItemType::Skin)));
    if (run.StageInfo.StageType == StageType::Normal && !StageData::GetNextNormalStageInfo(run.StageInfo).ChapterNo)
      m_tmpWon->SetText(Localization::GetString("UIPackUpPanel:WonLast"));
    ShowStars(run.StageInfo == GuideStage ? FirstStage : run.StageInfo);
  }
  // The share of enemies that sleep, unless it is too small to comfort. The stairs have no end: there the steps count.
  void ShowHowFar(const BattleRunData& run) {
    constexpr int Comfort = 10;
    const int steps = run.StageInfo == TowerStage ? run.CurrentWave - 1 : 0;
    const int percent = FloorToInt(run.totalProgress * 100);
    if (steps)
      m_tmpHowFar->SetText(FormatText(Localization::GetString("第{0}波"), steps));
    else if (percent >= Comfort)
      m_tmpHowFar->SetText(FormatText(Localization::GetString("UIPackUpPanel:HowFar"), percent));
  }
  Task<> ShowStars(StageInfo stage) {
    std::vector<Ref<UIWidgetWonStar>> stars;
    if (const StageStatus* status = Stages().GetStageStatus(stage))
      for (const GameTaskStatus& goal : status->StageTask)
        if (auto* star = CreateWidgetUnder<UIWidgetWonStar>(m_goStars)) {
          star->InitByData(stage.StageType, goal);
          stars.push_back(star);
        }
    m_goStars->SetActive(!stars.empty());
    for (const auto& star : stars) {
      co_await DelayReal(0.15);
      star->Light();
    }
  }
  void ShowFinds() {
    const BattleControl::Loot loot =
        BattleControl::Instance ? BattleControl::Instance->TakeLoot() : BattleControl::Loot{};
    const bool hasCoin = Store.CountCoins && BattleControl::Instance && BattleControl::Instance->CountsAsWon();
    if (hasCoin) CreateWidgetUnder<UIWidgetPickupRes>(m_itemResPickContent)->LoadCoin();
    for (const auto& [id, amount] : loot.resources)
      if (auto* cell = CreateWidgetUnder<UIWidgetPickupRes>(m_itemResPickContent)) cell->LoadResItem(id, amount);
    const bool hasMaterials = hasCoin || !loot.resources.empty();
    Animator::PlayOn(&GetNode(), !loot.equipment.empty() ? "Equipment" : hasMaterials ? "Materials" : "Nothing");
    m_tmpNoMaterials->SetActive(!hasMaterials);
    ShowEquipment(loot.equipment);
    ShowWorn(*m_imgSkinBg, ItemType::Bg);
    ShowWorn(*m_imgSkin, ItemType::Skin);
    ShowWorn(*m_imgTitle, ItemType::Title);
    if (auto* share = CreateWidget<UIWidgetShareBtn>(m_itemShare))
      share->SetShareType(UIWidgetShareBtn::ShareType::BattleWin);
  }

  Task<> ShowEquipment(std::vector<int> equipment) {
    m_btnContinue->GetNode().SetActive(false);
    const bool isFew = !equipment.empty() && equipment.size() <= 5;
    Animator::PlayOn(m_itemContent, isFew ? std::to_string(equipment.size()) : "Many");
    std::vector<Node*> cells;
    Tire best = Tire::None;
    for (const int id : equipment)
      Guarded("UIPackUpPanel", [&] {
        auto* cell = CreateWidgetUnder<UIWidgetLootItem>(m_itemContent);
        cell->InitByData(id, isFew);
        cells.push_back(&cell->GetNode());
        best = std::max(best, Bag().GetItemBaseData(id)->GetItemBaseInfo().Tire);
      });
    co_await DelayReal(0.4);
    if (!cells.empty()) PlayFind(best);
    for (Node* cell : cells) {
      Animator::PlayOn(cell, "OpenBagAni");
      co_await DelayReal(0.01);
    }
    m_btnContinue->GetNode().SetActive(true);
  }

  void OnClickContinueBtn() {
    if (Util::GameUtil::CanClick("OnClickContinueBtn")) IBattleLogicEvent::BackToMainMap.Send();
  }

  Bound<Node> m_itemResPickContent{this, "PickLayer/ResList/m_itemResPickContent"};
  Bound<Node> m_itemContent{this, "SpoilLayer/SpoilPanel/ItemList/ItemScrollView/Viewport/m_itemContent"};
  Bound<Node> m_tmpNoMaterials{this, "PickLayer/panel/m_tmpNoMaterials"};
  Bound<Button> m_btnContinue{this, "safeTop/ContinueRoot/m_btnContinue", &UIPackUpPanel::OnClickContinueBtn};
  Bound<Image> m_imgBattleBg{this, "safeTop/ContinueRoot/m_btnContinue/root/m_imgBattleBg"};
  Bound<Node> m_itemShare{this, "safeTop/m_itemShare"};
  Bound<Node> evening{this, "safeTop/evening"};
  Bound<Label> m_tmpWon{this, "safeTop/evening/won/title"};
  Bound<Node> m_goStars{this, "safeTop/evening/m_goStars"};
  Bound<Label> m_tmpHowFar{this, "safeTop/evening/m_tmpHowFar"};
  Bound<Image> m_imgSkinBg{this, "safeTop/evening/look/inside/m_imgSkinBg"};
  Bound<Image> m_imgSkin{this, "safeTop/evening/look/figure/m_imgSkin"};
  Bound<Image> m_imgTitle{this, "safeTop/evening/look/m_imgTitle"};
};
REGISTER(Window, UIPackUpPanel);
}  // namespace
