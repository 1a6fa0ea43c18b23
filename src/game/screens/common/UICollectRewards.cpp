// The rewards given to the player, one cell after the other. Those given while it is open are added.
#include "engine/animation/Tween.h"
#include "engine/audio/Audio.h"
#include "framework/Windows.h"
#include "game/player/BagData.h"
#include "game/screens/common/ItemCells.h"
#include "ui/Layouts.h"

namespace {
ItemType TypeOf(const ItemReward& reward) {
  if (reward.itemType != ItemType::None) return reward.itemType;
  const Config::ItemBaseTypeInfo* type = Tables::TbItemBaseTypeInfo.GetOrDefault(reward.itemId);
  return type ? type->ItemType : ItemType::None;
}

// Counted items come first, each one once with its total.
std::vector<ItemReward> Combined(const std::vector<ItemReward>& rewards) {
  OrderedMap<int, ItemReward> counted;
  std::vector<ItemReward> combined, equipment;
  for (const ItemReward& reward : rewards) {
    if (TypeOf(reward) == ItemType::Equip) equipment.push_back(reward);
    if (!IsCounted(TypeOf(reward))) continue;
    ItemReward& sum = counted[reward.itemId];
    int before = sum.count;
    if (!before) sum = reward;
    sum.count = AddCounts(before, reward.count);
  }
  for (const auto& [id, reward] : counted) combined.push_back(reward);
  combined.insert(combined.end(), equipment.begin(), equipment.end());
  return combined;
}

class UICollectRewards : public Window {
 public:
  void OnCreate() override { Audio::PlayInterface("sfx_ui_reward"); }
  // Arguments: the rewards, whether to combine them, a title.
  void OnRefresh() override {
    auto rewards = Argument<std::vector<ItemReward>>(0, {});
    if (Argument(1, false)) rewards = Combined(rewards);
    float delay = 0;
    for (const ItemReward& reward : rewards)
      if (Widget* cell = CreateCell(reward)) {
        cell->GetNode().SetScale({});
        Tween::To({cell->GetNode(), "scale"}, 1, 0.3f).SetEase(Ease::OutBack).SetDelay(delay).SetClock(Tween::Real);
        delay = std::min(delay + 0.06f, 1.f);
      }
    std::string title = Argument<std::string>(2, "");
    if (!title.empty()) m_tmpTitle->SetText(title);
  }
  // As large as the screen allows: up to seven in one row, more in two, which scroll beyond sixteen. Then half a cell
  // at the edge tells of the others.
  void OnUpdate() override {
    constexpr float Cell = 182, Margin = 200;  // Cell: with the space behind it
    constexpr Vec2 Frame{64, 78};
    constexpr int MostInOneRow = 7, MostColumns = 8;
    const int cells = std::max(static_cast<int>(m_itemContent->Children().size()), 1);
    const bool hasTwoRows = cells > MostInOneRow;
    const int columns = hasTwoRows ? (cells + 1) / 2 : cells;
    if (std::exchange(grid->columns, columns) != columns) grid->GetRect().MarkChanged();
    const float seen = columns > MostColumns ? MostColumns - 0.5f : static_cast<float>(columns);
    const Vec2 size = Vec2{seen, hasTwoRows ? 2.f : 1.f} * Cell + Frame;
    const float scale = std::min((Canvas::Size().x - Margin) / size.x, hasTwoRows ? 1.4f : 1.9f);
    bg->SetSize(size);
    bg->SetAt({0, hasTwoRows ? 75.f : 40.f});
    bg->GetNode().SetScale(Vec3{1, 1, 1} * scale);
  }

 private:
  Widget* CreateCell(const ItemReward& reward) {
    ItemType type = TypeOf(reward);
    if (IsCounted(type)) {
      auto* cell = CreateWidgetUnder<UIWidgetCollectResItem>(&*m_itemContent);
      cell->LoadResItem(reward.itemId, reward.count);
      return cell;
    }
    if (type != ItemType::Equip) return nullptr;
    auto* cell = CreateWidgetUnder<UIWidgetCollectEquipItem>(&*m_itemContent);
    if (const ItemData* item = Bag().GetItemBaseData(reward.itemId))
      cell->InitByData(*item);
    else
      Log::Error("装备显示错误{}", reward.itemId);
    return cell;
  }
  void OnClickMaskBtn() { Close(); }

  Bound<Button> m_btnMask{this, "m_btnMask", &UICollectRewards::OnClickMaskBtn};
  Bound<Button> frame{this, "bg", &UICollectRewards::OnClickMaskBtn};
  Bound<RectTransform> bg{this, "bg"};
  Bound<GridLayout> grid{this, "bg/ItemScrollView/Viewport/m_itemContent"};
  Bound<Node> m_itemContent{this, "bg/ItemScrollView/Viewport/m_itemContent"};
  Bound<Label> m_tmpTitle{this, "titleBg/m_tmpTitle"};
};
REGISTER(Window, UICollectRewards);
}  // namespace
