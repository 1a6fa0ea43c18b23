#include "framework/Bound.h"

#include "framework/Widget.h"

BoundNode::BoundNode(Widget* widget, const char* path) : path(path) { widget->bound.push_back(this); }

const char* BoundNode::KindName() const { return Kind() ? Kind()->name.c_str() : "node"; }

void BoundNode::FailMissing() const { throw std::runtime_error(fmt::format("there is no '{}' in the layout", path)); }
