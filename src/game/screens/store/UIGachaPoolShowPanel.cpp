// The items of a pool with their chances, the best first. Guarantees come on top of them. Argument: the draw pool.
#include "base/Format.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/common/Text.h"
#include "game/common/WeightedList.h"
#include "game/config/BattleEnums.h"
#include "game/config/Gacha.h"
#include "game/screens/store/PoolCells.h"

namespace {
class UIWidgetDrawPoolInfo : public Widget {
 public:
  void InitData(const Config::GachaPoolDetail& subPool, float probability) {
    constexpr size_t PerFrame = 20;
    m_tmpPoolProbability->SetText(FormatText(Localization::GetString("GachaDraw.BaseProbability"),
                                             Util::Text::FormatNumberString(ShowFormat::P, probability)));
    std::string rank = FormatText(Localization::GetString("UIEquipPackPanel:Rank"), subPool.Rank);
    std::string tier = Localization::GetString("Item.Tire." + std::string(EnumName(subPool.Tire)));
    m_tmpPoolTireRank->SetText(FormatText(Localization::GetString("UIGachaPoolShowPanel:RankAndTier"), rank, tier));
    std::vector<const Config::ItemBaseInfo*> kinds;
    WeightedList<int> ids;
    for (const Config::ItemDropWeightBean& item : subPool.ItemWeightList) {
      kinds.push_back(item.ItemId_Ref);
      ids.Add({item.ItemWeight, item.ItemId});
    }
    items.Adjust(m_itemEquip, ids.size(), PerFrame, [ids, probability](UIWidgetDrawItemProb& cell, size_t i) {
      cell.InitData(ids[i].item, probability * ids.CalcItemProbability(ids[i]));
    });
    ShowAllAffix(affixes, m_itemAffixGrid, kinds, true);
  }

 private:
  WidgetList<UIWidgetDrawItemProb> items{this};
  AffixNames affixes{this};
  Bound<Label> m_tmpPoolTireRank{this, "titleBg/title/m_tmpPoolTireRank"};
  Bound<Label> m_tmpPoolProbability{this, "titleBg/m_tmpPoolProbability"};
  Bound<Node> m_itemEquip{this, "m_itemEquip"};
  Bound<Node> m_itemAffixGrid{this, "m_itemAffixGrid"};
};
REGISTER(Widget, UIWidgetDrawPoolInfo);

class UIGachaPoolShowPanel : public Window {
 public:
  void OnCreate() override {
    const std::string key = Argument<std::string>(0, "");
    if (key.empty()) {
      Log::Error("[UIGachaPoolShowPanel] Invalid UserData. Expected a non-empty string for gachaPoolKey. Got: {}", key);
      return Close();
    }
    try {
      InitData(key);
    } catch (const std::exception& e) {
      Log::Error("[UIGachaPoolShowPanel] An unexpected error occurred in InitData: {}", e.what());
      Close();
    }
  }

 private:
  void InitData(const std::string& gachaPoolKey) {
    const Config::GachaPoolBase& pool = Tables::TbGachaPoolBase.Get(gachaPoolKey);
    m_tmpPoolName->SetText(Localization::GetString(pool.PoolName));
    WeightedList<const Config::GachaPoolDetail*> subPools;
    for (size_t i = 0; i < std::min(pool.DrawPool_Ref.size(), pool.PoolWeight.size()); i++)
      subPools.Add({pool.PoolWeight[i], pool.DrawPool_Ref[i]});
    std::ranges::sort(subPools, std::greater(),
                      [](const auto& entry) { return std::pair(entry.item->Tire, entry.item->Rank); });
    size_t count = subPools.size();
    rows.Adjust(m_itemDrawPoolContent, count, 1, [subPools = std::move(subPools)](UIWidgetDrawPoolInfo& row, size_t i) {
      row.InitData(*subPools[i].item, subPools.CalcItemProbability(subPools[i]));
    });
  }
  void OnClickCloseBtn() { Close(); }
  WidgetList<UIWidgetDrawPoolInfo> rows{this};
  Bound<Label> m_tmpPoolName{this, "title/m_tmpPoolName"};
  Bound<Node> m_itemDrawPoolContent{this, "Scroll View/Viewport/m_itemDrawPoolContent"};
  Bound<Button> m_btnClose{this, "confirmButton/m_btnClose", &UIGachaPoolShowPanel::OnClickCloseBtn};
};
REGISTER(Window, UIGachaPoolShowPanel);
}  // namespace
