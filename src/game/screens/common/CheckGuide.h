#pragma once
// The tutorial's highlight on a control of a window.
#include <string>
#include <vector>

class Node;
class VirtualList;

// Shows it when this small step is the next one. The window itself handles the control and finishes the step.
void CheckGuide(const std::string& bigStep, const std::string& smallStep, Node* control, float delay = 0);
// The same on the first of the listed items, known by their running ids, that is of this kind.
void CheckGuideToItem(const std::string& bigStep, const std::string& smallStep, VirtualList& list,
                      const std::vector<int>& itemIds, int refItemId, float delay = 0);
