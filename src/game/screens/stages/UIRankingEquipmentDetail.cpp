// The equipment of a player in the ranking: the player, the worn items, and the details of the chosen one. All of it
// comes from another player's game and may name items unknown to this one.
#include "base/Format.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/Res.h"
#include "game/common/ShowWaiting.h"
#include "game/common/Text.h"
#include "game/online/LeaderboardManager.h"
#include "game/player/AffixUtil.h"
#include "game/player/ServerConfig.h"
#include "game/player/SkinData.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/common/UIWidgetSkinShowItem.h"
#include "game/screens/equipment/EquipDetail.h"

namespace {
constexpr char Unknown[] = "未知";

const Config::PetBaseInfo* PetOf(const EquipSubmitData& equip) {
  return Tables::TbPetBaseInfo.GetOrDefault(equip.equipName);
}
std::string NameOf(const EquipSubmitData& equip) {
  const Config::ItemBaseInfo* item = equip.GetItemBaseInfo();
  const Config::PetBaseInfo* pet = PetOf(equip);
  return Localization::GetString(!item ? Unknown : pet ? pet->PetName : item->ItemBaseType_Ref->ItemShowName);
}

class UIWidgetRankingItemSlot : public Widget {
 public:
  void LoadEquipData(EquipSubmitData equip) {
    m_equipData = std::move(equip);
    RefreshDisplay();
  }
  const EquipSubmitData& GetEquipData() const { return m_equipData; }
  void RefreshDisplay() {
    const EquipSubmitData& equip = m_equipData;
    const Config::ItemBaseInfo* item = equip.GetItemBaseInfo();
    m_imgItemIcon->GetNode().SetActive(item);
    m_tmpName->SetText(NameOf(equip));
    m_tmpLevel->SetText(equip.level > 1 ? FormatText("+{0}", equip.level) : "");
    m_tmpRank->SetText(item ? Util::RomanNumeralConverter::ToRoman(item->Rank) : "");
    if (!item) return;
    ShowItem(*m_btnTireBg->GetNode().Get<Image>(), *m_imgItemIcon, *item);
    if (const Config::PetBaseInfo* pet = PetOf(equip)) Util::Res::LoadSprite(*m_imgItemIcon, pet->PetIcon.value_or(""));
  }
  void SetSelected(bool isSelected) { m_goSelect->SetActive(isSelected); }

 private:
  void OnClickTireBgBtn();
  EquipSubmitData m_equipData;
  Bound<Button> m_btnTireBg{this, "m_btnTireBg", &UIWidgetRankingItemSlot::OnClickTireBgBtn};
  Bound<Image> m_imgItemIcon{this, "m_btnTireBg/m_imgItemIcon"};
  Bound<Label> m_tmpRank{this, "m_goRank/Image/m_tmpRank"};
  Bound<Label> m_tmpLevel{this, "m_goRank/m_tmpLevel"};
  Bound<Label> m_tmpName{this, "m_tmpName"};
  Bound<Node> m_goSelect{this, "m_goSelect"};
};
REGISTER(Widget, UIWidgetRankingItemSlot);

// Arguments: the id of a leaderboard record, its season, and whether it is one of Sleepwalk.
class UIRankingEquipmentDetail : public Window {
 public:
  void OnCreate() override {
    skinShowItem = CreateWidget<UIWidgetSkinShowItem>(m_itemSkinItem);
    mainValues = CreateWidget<MainValues>(m_goDetail);
    for (Node* node : {&*m_itemEquipItem1, &*m_itemEquipItem2, &*m_itemEquipItem3, &*m_itemEquipItem4})
      m_equipItems.push_back(CreateWidget<UIWidgetRankingItemSlot>(node, false));
    for (Node* node :
         {&*m_itemAffixItem1, &*m_itemAffixItem2, &*m_itemAffixItem3, &*m_itemAffixItem4, &*m_itemAffixItem5})
      m_affixItems.push_back(CreateWidget<UIWidgetAffixItem>(node, false));
    InitWithPlayerId(RequiredArgument<int64_t>(0), Argument(1, 0), Argument(2, true));
  }

  void OnEquipSlotSelected(const UIWidgetRankingItemSlot& slot) {
    for (UIWidgetRankingItemSlot* item : m_equipItems) item->SetSelected(item == &slot);
    LoadSelectedEquip(slot.GetEquipData());
  }

  Task<> InitWithPlayerId(int64_t recordId, int seasonId, bool isEndlessMode) {
    Waiting waiting;
    std::optional<LeaderboardRecord> record = co_await LeaderboardManager::Instance().GetLeaderboardDetailAsync(
        isEndlessMode ? GameMode::ENDLESS : GameMode::TOWER, recordId, seasonId);
    if (!record) co_return;
    LoadPlayerBasicInfo(record->entry);
    std::vector<EquipSubmitData>& worn = record->ParsedEquipData;
    for (size_t i = 0; i < m_equipItems.size(); i++) {
      m_equipItems[i]->SetVisible(i < worn.size());
      if (i < worn.size()) m_equipItems[i]->LoadEquipData(std::move(worn[i]));
    }
    if (!worn.empty()) OnEquipSlotSelected(*m_equipItems.front());
  }

 private:
  void LoadPlayerBasicInfo(const LeaderboardEntry& player) {
    m_textPlayerName->SetText(player.nickname.empty() ? Localization::GetString("匿名") : player.nickname);
    skinShowItem->InitDataByItemId(player.skinData.Get(ItemType::Skin));
    const int title = player.skinData.Get(ItemType::Title), card = player.skinData.Get(ItemType::Bg);
    m_goPlayerTitle->SetActive(title);
    if (title) Util::Res::LoadSprite(*m_imgPlayerTitle, SkinData::GetSkinShowPic(title));
    m_goPlayerBg->SetActive(card);
    m_imgPlayerBg->GetNode().SetActive(card);
    if (!card) return;
    Util::Res::LoadSprite(*m_imgPlayerBg, SkinData::GetSkinShowPic(card));
    m_tmpPlayerBgName->SetText(Localization::GetString(Tables::TbItemBaseTypeInfo.Get(card).ItemShowName));
  }

  void LoadSelectedEquip(const EquipSubmitData& equip) {
    selected = equip.GetItemBaseInfo();
    const EquipType type = selected ? selected->ItemBaseType_Ref->EquipType : EquipType::None;
    m_tmpItemName->SetText(NameOf(equip));
    m_tmpItemType->SetText(Localization::GetString(selected ? selected->ItemBaseType_Ref->ItemShowType : "未知 属性"));
    mainValues->Show(type, {equip.GetMainPropertyValue(), equip.GetMainPropertyValue2()});
    const bool hasMainAffix = type == EquipType::Pet && !equip.mainAffix.empty();
    m_goMainAffix->SetActive(hasMainAffix);
    if (hasMainAffix) m_tmpMainAffixDesc->SetText(AffixUtil::GetAffixDescWithName(equip.mainAffix, {}, true));

    const size_t fixed = equip.fixedAffixData.size(), all = selected ? fixed + equip.randomAffixData.size() : 0;
    for (size_t i = 0; i < m_affixItems.size(); i++) {
      m_affixItems[i]->SetVisible(i < all);
      if (i < std::min(fixed, all))
        m_affixItems[i]->LoadAffixData(equip.fixedAffixData[i], true, false, equip.fixedAffixValues[i], *selected);
      else if (i < all)
        m_affixItems[i]->LoadAffixData(equip.randomAffixData[i - fixed], false, false,
                                       equip.randomAffixValues[i - fixed], *selected);
    }
  }
  void OnItemTypeClick() {
    if (selected) ShowItemTypeDetail(*selected, RectTransform::Of(m_tmpItemType->GetNode()));
  }
  void OnClickCloseBtn() { Close(); }

  const Config::ItemBaseInfo* selected = nullptr;
  std::vector<UIWidgetRankingItemSlot*> m_equipItems;
  std::vector<UIWidgetAffixItem*> m_affixItems;
  UIWidgetSkinShowItem* skinShowItem = nullptr;
  MainValues* mainValues = nullptr;
  Bound<Node> m_itemEquipItem1{this, "bg/equipment/m_itemEquipItem1"};
  Bound<Node> m_itemEquipItem2{this, "bg/equipment/m_itemEquipItem2"};
  Bound<Node> m_itemEquipItem3{this, "bg/equipment/m_itemEquipItem3"};
  Bound<Node> m_itemEquipItem4{this, "bg/equipment/m_itemEquipItem4"};
  Bound<Node> m_itemAffixItem1{this, "bg/entry/m_itemAffixItem1"};
  Bound<Node> m_itemAffixItem2{this, "bg/entry/m_itemAffixItem2"};
  Bound<Node> m_itemAffixItem3{this, "bg/entry/m_itemAffixItem3"};
  Bound<Node> m_itemAffixItem4{this, "bg/entry/m_itemAffixItem4"};
  Bound<Node> m_itemAffixItem5{this, "bg/entry/m_itemAffixItem5"};
  Bound<Image> m_imgPlayerBg{this, "bg/playerInfo/businessCardGrp/mask/m_imgPlayerBg"};
  Bound<Node> m_goPlayerBg{this, "bg/playerInfo/businessCardGrp/m_goPlayerBg"};
  Bound<Label> m_tmpPlayerBgName{this, "bg/playerInfo/businessCardGrp/m_goPlayerBg/m_tmpPlayerBgName"};
  Bound<Node> m_itemSkinItem{this, "bg/playerInfo/m_itemSkinItem"};
  Bound<Label> m_textPlayerName{this, "bg/playerInfo/m_textPlayerName"};
  Bound<Node> m_goPlayerTitle{this, "bg/playerInfo/m_goPlayerTitle"};
  Bound<Image> m_imgPlayerTitle{this, "bg/playerInfo/m_goPlayerTitle/m_imgPlayerTitle"};
  Bound<Node> m_goDetail{this, "bg/m_goDetail"};
  Bound<Label> m_tmpItemName{this, "bg/m_goDetail/m_tmpItemName"};
  Bound<Label> m_tmpItemType{this, "bg/m_goDetail/m_tmpItemType"};
  Bound<Button> m_btnItemType{this, "bg/m_goDetail/m_tmpItemType", &UIRankingEquipmentDetail::OnItemTypeClick};
  Bound<Node> m_goMainAffix{this, "bg/m_goDetail/m_goMainAffix"};
  Bound<Label> m_tmpMainAffixDesc{this, "bg/m_goDetail/m_goMainAffix/m_tmpMainAffixDesc"};
  Bound<Button> m_btnClose{this, "btnGoBattleGrp/m_btnClose", &UIRankingEquipmentDetail::OnClickCloseBtn};
};
REGISTER(Window, UIRankingEquipmentDetail);

void UIWidgetRankingItemSlot::OnClickTireBgBtn() { FindOwner<UIRankingEquipmentDetail>()->OnEquipSlotSelected(*this); }
}  // namespace
