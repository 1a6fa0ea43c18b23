#include "ui/ScreenEffect.h"

#include "engine/Content.h"
#include "engine/Layer.h"
#include "engine/Node.h"

namespace {
void SetLayer(Node& node) {
  node.layer = static_cast<int>(Layer::ui);
  for (auto& child : node.Children()) SetLayer(*child);
}
}  // namespace

Node* ShowOnScreen(std::string_view effect, Vec2 at) {
  Node* node = Content::Spawn(effect);
  if (!node) return nullptr;
  SetLayer(*node);
  node->SetPosition({at.x, -at.y, 0});
  return node;
}
