#pragma once
// The tutorial's highlight on a control of a window.
#include <string>

class Node;

// Shows it when this small step is the next one. What the control does, and finishing the step, stays with its window.
void CheckGuide(const std::string& bigStep, const std::string& smallStep, Node* control, float delay = 0);
