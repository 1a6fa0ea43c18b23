// Fades a part of the battle's upper left, all of them together, while a boss stands behind any of them.
#include <algorithm>

#include "base/Time.h"
#include "engine/visual/Camera.h"
#include "game/battle/stage/BattleControl.h"
#include "ui/Graphics.h"

namespace {
class FadesBeforeBosses : public CanvasGroup {
 public:
  void Update() override {
    constexpr float Faded = 0.35f, Seconds = 0.3f;
    constexpr Vec2 Group{620, 376};  // layout units: hero, gold and goals, from the corner of the safe area
    const Camera* camera = Camera::Main();
    RectTransform* area = GetRect().Parent();
    if (!camera || !area) return;
    const Rect screen = area->ScreenRect(), group{screen.x, screen.y, Group.x, Group.y};
    const auto isBehind = [&](const auto& enemy) {
      const EntityTargetable* boss = enemy.second.Get();
      if (!boss || boss->IsDead || !boss->logicTag.HasSubTag(SubEntityTypeTag::Boss)) return false;
      const Vec3 feet = camera->ToScreen(boss->FootPos()), head = camera->ToScreen(boss->TopPos());
      const float size = feet.y - head.y;
      const Rect common = group.Intersection({head.x - size / 2, head.y, size, size});
      return common.w > 0 && common.h > 0;
    };
    const bool isCovering =
        BattleControl::Instance && std::ranges::any_of(BattleControl::Instance->EnemyDicts(), isBehind);
    const float step = Time.realDelta / Seconds;
    alpha = isCovering ? std::max(Faded, alpha - step) : std::min(1.f, alpha + step);
  }
};
REGISTER(Component, FadesBeforeBosses);
}  // namespace
