// A place of the island for something on top of a chapter's stages. The hero comes back to its return point.
#include "engine/Component.h"

namespace {
class MainMapBonusPoint : public Component {
 public:
  int chapter = 1;
  static constexpr int level = 0;  // it is no stage of the road
  Ref<Node> returnPointGo;
  RECORD(MainMapBonusPoint, chapter, returnPointGo)

  Node* GetBornPoint() const { return returnPointGo.Get(); }
};
REGISTER(Component, MainMapBonusPoint);
}  // namespace
