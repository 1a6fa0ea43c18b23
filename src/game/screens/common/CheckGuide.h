#pragma once
#include <string>
#include <vector>

class VirtualList;

// GameTutorialData::CheckShow for the first item of `itemIds` (running ids) with this id in the tables. Scrolls to its
// cell.
void CheckGuideToItem(const std::string& bigStep, const std::string& smallStep, VirtualList& list,
                      const std::vector<int>& itemIds, int refItemId, float delay = 0);
