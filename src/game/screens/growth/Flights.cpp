#include "game/screens/growth/Flights.h"

#include "engine/animation/Tween.h"
#include "game/common/Res.h"
#include "game/player/AffixUtil.h"

// Moves `rect` to `from`, and returns `to` as a position in its parent.
static Vec2 PlaceForFlight(RectTransform& rect, Vec2 from, Vec2 to) {
  rect.PlaceAt(to);
  Vec2 end = rect.At();
  rect.PlaceAt(from);
  return end;
}

Task<> UIWidgetEggFly::StartAni(Vec2 from, Vec2 to, std::string icon) {
  constexpr float Seconds = 0.4f, SizeInNest = 0.67f;
  Util::Res::LoadSprite(*m_imgItemIcon, icon);
  Vec2 end = PlaceForFlight(GetRect(), from, to);
  Tween::To({GetNode(), "scale"}, SizeInNest, Seconds).SetEase(Ease::InOutSine);
  Tween::By({GetNode(), "turn"}, Vec3{0, 0, 360}, Seconds).SetEase(Ease::InOutSine);
  co_await Tween::To({GetRect(), "at"}, end, Seconds).SetEase(Ease::InOutSine).Over();
  Destroy();
}
REGISTER(Widget, UIWidgetEggFly);

Task<> UIWidgetPetFly::StartAni(Vec2 from, Vec2 to, std::string icon) {
  Util::Res::LoadSprite(*m_imgItemIcon, icon);
  Vec2 end = PlaceForFlight(GetRect(), from, to);
  co_await Tween::Jump({GetRect(), "at"}, end, Vec2{0, -180}, 0.6f).SetEase(Ease::InOutSine).Over();
  Destroy();
}
REGISTER(Widget, UIWidgetPetFly);

void UIWidgetPetAffixFly::LoadAffixData(const std::string& affixName, const std::vector<float>& values) {
  m_tmpAffixDesc->SetText(AffixUtil::GetAffixDescWithName(affixName, values, true));
}
Task<> UIWidgetPetAffixFly::StartAni(Vec2 from, Vec2 to) {
  Vec2 end = PlaceForFlight(GetRect(), from, to);
  co_await Tween::Jump({GetRect(), "at"}, end, Vec2{0, -20}, 0.3f).Over();
  Destroy();
}
REGISTER(Widget, UIWidgetPetAffixFly);
