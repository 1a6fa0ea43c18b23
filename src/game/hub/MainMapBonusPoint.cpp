// A place of the island for a chapter's bonus stage; no scene has one yet.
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
