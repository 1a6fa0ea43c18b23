// Offers a paid track of the season's pass, with everything that it holds. Argument: the track, 2 or 3.
#include "framework/Windows.h"
#include "game/common/GameEvents.h"
#include "game/config/Pass.h"
#include "game/player/BattlePassData.h"
#include "game/screens/common/ItemCells.h"
#include "game/screens/common/ProductButton.h"

namespace {
class UIBattlePassPurchasePanel : public Window {
 public:
  void OnCreate() override {
    BattlePassData& pass = BattlePass();
    const Config::BattlePassInfo& season = Tables::TbBattlePassInfo.Get(pass.CurrentSeason);
    int passType = Argument(0, 2);
    m_goPass1->SetActive(passType == 2);
    m_goPass2->SetActive(passType != 2);
    m_btnPurchase->SetProductId(passType == 2 ? season.ProductIdVip1 : season.ProductIdVip2);
    OnBattlePassVipChange.Add(this, [this, passType] {
      if (BattlePass().IsTrackOpen(passType)) Close();
    });

    // Each kind of resource once with its total, then the equipment.
    OrderedMap<int, int> counted;
    std::vector<int> equipment;
    for (int level = 1; level <= season.MaxLevel; level++) {
      const Config::RewardBean* reward = pass.GetReward(level, passType);
      if (!reward) continue;
      if (reward->ItemId_Ref->ItemBaseType_Ref->ItemType == ItemType::Equip)
        equipment.push_back(reward->ItemId);
      else
        counted[reward->ItemId] += reward->Count;
    }
    for (const auto& [item, count] : counted)
      CreateWidgetUnder<UIWidgetResItemTip>(m_itemContentDetail)->LoadResItem(item, count);
    for (int item : equipment) CreateWidgetUnder<UIWidgetEquipItemTip>(m_itemContentDetail)->InitByData(item);
  }

 private:
  void OnClickCloseBtn() { Close(); }
  Bound<Button> m_btnClose{this, "PanelGrp/close/m_btnClose", &UIBattlePassPurchasePanel::OnClickCloseBtn};
  Bound<Node> m_goPass1{this, "PanelGrp/m_goGrp/m_goPass1"};
  Bound<Node> m_goPass2{this, "PanelGrp/m_goGrp/m_goPass2"};
  Bound<Node> m_itemContentDetail{this, "PanelGrp/m_goGrp/Scroll View/Viewport/m_itemContentDetail"};
  Bound<ProductButton> m_btnPurchase{this, "PanelGrp/m_goPurchase/m_btnPurchase"};
};
REGISTER(Window, UIBattlePassPurchasePanel);
}  // namespace
