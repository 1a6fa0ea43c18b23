#pragma once
// The tutorial's highlight on a control of a window.
#include <string>
#include <vector>

class Node;
class VirtualList;

// Highlights the control if this small step is the next one. The window handles the control and finishes the step.
void CheckGuide(const std::string& bigStep, const std::string& smallStep, Node* control, float delay = 0);
// The same for the first item of `itemIds` (running ids) with this id in the tables. Scrolls to its cell.
void CheckGuideToItem(const std::string& bigStep, const std::string& smallStep, VirtualList& list,
                      const std::vector<int>& itemIds, int refItemId, float delay = 0);
