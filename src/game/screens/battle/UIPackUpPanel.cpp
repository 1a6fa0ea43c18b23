// The last screen of every battle, won or lost: the hero and the loot. That is in the bag before it is shown: pieces of
// equipment turn over one after the other, resources stand beside them.
#include "base/Format.h"
#include "engine/animation/Animator.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/battle/stage/BattleControl.h"
#include "game/common/GameEvents.h"
#include "game/common/GameUtil.h"
#include "game/common/Res.h"
#include "game/player/BagData.h"
#include "game/player/SkinData.h"
#include "game/player/StageData.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/common/Tips.h"
#include "game/screens/common/UIWidgetShareBtn.h"
#include "game/screens/common/UIWidgetSkinShowItem.h"

namespace {
class UIWidgetLootItem : public Widget {
 public:
  // One of a few is large, and shown with its name and rays if it is rare.
  void InitByData(int id, bool isLarge) {
    itemId = id;
    const ItemData* item = Bag().GetItemBaseData(id);
    if (!item) return;
    ShowItem(*m_btnTireBg->GetNode().Get<Image>(), *m_imgItemIcon, item->GetItemBaseInfo());
    m_tmpRank->SetText(FormatText(Localization::GetString("UIEquipPackPanel:Rank"), item->GetItemBaseInfo().Rank));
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

 private:
  void OnClickTireBgBtn() {
    if (resItemId) UIWidgetResDetailTip::Show(resItemId, m_btnTireBg->GetRect());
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
    if (!run.IsGameWin) return;
    Util::Res::LoadSprite(*m_imgSkin, SkinData::GetSkinJoyPic(Skins().GetEquipSkinId(ItemType::Skin)));
    if (run.StageInfo.StageType == StageType::Normal && !StageData::GetNextNormalStageInfo(run.StageInfo).ChapterNo)
      m_tmpWon->SetText(Localization::GetString("UIPackUpPanel:WonLast"));
  }

  void ShowFinds() {
    const BattleControl::Loot loot =
        BattleControl::Instance ? BattleControl::Instance->TakeLoot() : BattleControl::Loot{};
    for (const auto& [id, amount] : loot.resources)
      if (auto* cell = CreateWidgetUnder<UIWidgetPickupRes>(m_itemResPickContent)) cell->LoadResItem(id, amount);
    const char* kind = !loot.equipment.empty() ? "Equipment" : !loot.resources.empty() ? "Materials" : "Nothing";
    Animator::PlayOn(&GetNode(), kind);
    m_tmpNoMaterials->SetActive(loot.resources.empty());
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
  Bound<Image> m_imgSkinBg{this, "safeTop/evening/look/inside/m_imgSkinBg"};
  Bound<Image> m_imgSkin{this, "safeTop/evening/look/figure/m_imgSkin"};
  Bound<Image> m_imgTitle{this, "safeTop/evening/look/m_imgTitle"};
};
REGISTER(Window, UIPackUpPanel);
}  // namespace
