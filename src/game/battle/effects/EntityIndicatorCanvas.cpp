// Marks on the screen over the places where the next wave will land: who comes, and how many. A place out of sight has
// its marks at the screen's edge.
#include <algorithm>

#include "base/Time.h"
#include "engine/Content.h"
#include "engine/Node.h"
#include "engine/visual/Camera.h"
#include "framework/EntityLogic.h"
#include "game/battle/entity/Neighbours.h"
#include "game/common/Res.h"
#include "ui/Graphics.h"
#include "ui/Label.h"
#include "ui/RectTransform.h"

namespace {
class EntityIndicator : public Component {
 public:
  Ref<Label> textNumber;
  Ref<Image> actorImage;
  Vec2 offset{1, 0};  // from one mark of a place to the next, in layout units
  RECORD(EntityIndicator, textNumber, actorImage, offset)
  Ref<Node> followTrans;
  int index = 0;

  void LateUpdate() override {
    const Camera* camera = Camera::Main();
    if (!followTrans || !camera) return;
    const Vec3 point = camera->ToScreen(followTrans->WorldPosition());
    Vec2 at{point.x, point.y};
    if (point.z < 0) at = Camera::Screen - at;  // behind the camera
    auto& rect = RectTransform::Of(GetNode());
    const Vec2 half = rect.SizeDelta() / 2, most = Camera::Screen - half;
    at = {std::clamp(at.x, half.x, most.x), std::clamp(at.y, half.y, most.y)};
    const Vec2 way = offset * (at.x > Camera::Screen.x / 2 ? -1.f : 1.f);  // towards the middle of the screen
    rect.PlaceAt(at + way * static_cast<float>(index));
  }
};
REGISTER(Component, EntityIndicator);

class EntityIndicatorCanvas : public EntityLogic, public IIndicatorCanvas {
 public:
  void ShowIndicator(Node& target, const std::string& actorName, int count, int index) override {
    Node* node = Content::Spawn("EntityIndicator", &GetNode());
    auto* mark = node ? node->Get<EntityIndicator>() : nullptr;
    if (!mark) return;
    mark->followTrans = &target;
    mark->index = index;
    if (mark->textNumber) mark->textNumber->SetText(std::to_string(count));
    if (mark->actorImage) Util::Res::LoadSprite(*mark->actorImage, "Indicator_" + actorName);
  }
  void HideIndicator() override {
    while (!GetNode().Children().empty()) GetNode().Children().back()->Destroy();
  }

  void OnUpdate(float, float) override {
    if (Visible() == Time.paused) SetVisible(!Time.paused);
  }
  void OnHide(bool isShutdown) override {
    EntityLogic::OnHide(isShutdown);
    HideIndicator();
  }
};
REGISTER(Component, EntityIndicatorCanvas);
}  // namespace
