#include "framework/Bound.h"

#include "framework/Widget.h"

BoundNode::BoundNode(Widget* widget, const char* path) : path(path) { widget->bound.push_back(this); }

void BoundNode::FailMissing() const {
  throw std::runtime_error(fmt::format("the layout has no node '{}' of the expected kind", path));
}
