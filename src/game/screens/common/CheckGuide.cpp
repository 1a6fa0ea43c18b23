#include "game/screens/common/CheckGuide.h"

#include "game/common/ShowGuide.h"
#include "game/player/BagData.h"
#include "game/player/GameTutorialData.h"
#include "ui/Button.h"
#include "ui/VirtualList.h"

void CheckGuide(const std::string& bigStep, const std::string& smallStep, Node* control, float delay) {
  if (!control || !Tutorial().IsRunningTutorial(bigStep, smallStep)) return;
  if (const auto* button = control->GetInChildren<Button>(false)) control = &button->GetNode();  // of a cell
  auto [text, position] = GameTutorialData::GetTutorialTipText(bigStep, smallStep);
  ShowGuide(&RectTransform::Of(*control), position, {}, delay, text);
}

void CheckGuideToItem(const std::string& bigStep, const std::string& smallStep, VirtualList& list,
                      const std::vector<int>& itemIds, int refItemId, float delay) {
  if (!Tutorial().IsRunningTutorial(bigStep, smallStep)) return;
  for (int i = 0; i < static_cast<int>(itemIds.size()); i++) {
    const ItemData* item = Bag().GetItemBaseData(itemIds[static_cast<size_t>(i)]);
    if (!item || item->refItemId != refItemId) continue;
    list.ScrollTo(i);
    return CheckGuide(bigStep, smallStep, list.CellOf(i), delay);
  }
}
