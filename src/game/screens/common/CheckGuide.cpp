#include "game/screens/common/CheckGuide.h"

#include "game/player/BagData.h"
#include "game/player/GameTutorialData.h"
#include "ui/VirtualList.h"

void CheckGuideToItem(const std::string& bigStep, const std::string& smallStep, VirtualList& list,
                      const std::vector<int>& itemIds, int refItemId, float delay) {
  if (!Tutorial().IsRunningTutorial(bigStep, smallStep)) return;
  for (int i = 0; i < static_cast<int>(itemIds.size()); i++) {
    const ItemData* item = Bag().GetItemBaseData(itemIds[static_cast<size_t>(i)]);
    if (!item || item->refItemId != refItemId) continue;
    list.ScrollTo(i);
    return Tutorial().CheckShow(bigStep, smallStep, list.CellOf(i), delay);
  }
}
