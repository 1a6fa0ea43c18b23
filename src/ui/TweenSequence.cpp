#include "ui/TweenSequence.h"

#include <algorithm>
#include <stdexcept>

#include "base/Log.h"
#include "ui/Slider.h"
#include "ui/TransformExtension.h"

REGISTER(Component, SequenceAnimation);
REGISTER(Component, TweenSequence);

namespace {
template <class T>
T& On(Node& node) {
  T* found = node.Get<T>();
  return found ? *found : throw std::runtime_error(node.Path() + " has no component that this animation can move");
}
RectTransform& RectOf(Node& node) { return RectTransform::Of(node); }
Vec2 Flat(const AnyValue& v) { return {v.v[0], v.v[1]}; }
Vec3 AnchoredPosition3D(Node& node) { return {RectOf(node).At().x, RectOf(node).At().y, node.Position().z}; }

using namespace TransformExtension;
using namespace RectTransformExtension;
using N = Node&;
using V = AnyValue;

struct Kind {
  int numbers;  // how many numbers of the value it uses
  bool snaps;   // can keep to whole numbers
  V (*get)(N node);
  void (*set)(N node, V value);
};
// In the order of TweenType.
const Kind Kinds[] = {
    {3, true, [](N n) -> V { return n.WorldPosition(); }, [](N n, V v) { n.SetWorldPosition(v.ToVec3()); }},
    {1, true, [](N n) -> V { return n.WorldPosition().x; }, [](N n, V v) { SetPositionX(n, v.v[0]); }},
    {1, true, [](N n) -> V { return n.WorldPosition().y; }, [](N n, V v) { SetPositionY(n, v.v[0]); }},
    {1, true, [](N n) -> V { return n.WorldPosition().z; }, [](N n, V v) { SetPositionZ(n, v.v[0]); }},
    {3, true, [](N n) -> V { return n.Position(); }, [](N n, V v) { n.SetPosition(v.ToVec3()); }},
    {1, true, [](N n) -> V { return n.Position().x; }, [](N n, V v) { SetLocalPositionX(n, v.v[0]); }},
    {1, true, [](N n) -> V { return n.Position().y; }, [](N n, V v) { SetLocalPositionY(n, v.v[0]); }},
    {1, true, [](N n) -> V { return n.Position().z; }, [](N n, V v) { SetLocalPositionZ(n, v.v[0]); }},
    {3, false, [](N n) -> V { return n.Scale(); }, [](N n, V v) { n.SetScale(v.ToVec3()); }},
    {1, false, [](N n) -> V { return n.Scale().x; }, [](N n, V v) { SetLocalScaleX(n, v.v[0]); }},
    {1, false, [](N n) -> V { return n.Scale().y; }, [](N n, V v) { SetLocalScaleY(n, v.v[0]); }},
    {1, false, [](N n) -> V { return n.Scale().z; }, [](N n, V v) { SetLocalScaleZ(n, v.v[0]); }},
    {3, false, [](N n) -> V { return n.WorldRotation().Euler(); },
     [](N n, V v) { n.SetWorldRotation(Quat::FromEuler(v.ToVec3())); }},
    {3, false, [](N n) -> V { return n.Rotation().Euler(); },
     [](N n, V v) { n.SetRotation(Quat::FromEuler(v.ToVec3())); }},
    {2, true, [](N n) -> V { return RectOf(n).At(); }, [](N n, V v) { RectOf(n).SetAt(Flat(v)); }},
    {1, true, [](N n) -> V { return RectOf(n).At().x; }, [](N n, V v) { SetAnchoredPositionX(RectOf(n), v.v[0]); }},
    {1, true, [](N n) -> V { return RectOf(n).At().y; }, [](N n, V v) { SetAnchoredPositionY(RectOf(n), v.v[0]); }},
    {1, true, [](N n) -> V { return n.Position().z; }, [](N n, V v) { SetAnchoredPosition3DZ(RectOf(n), v.v[0]); }},
    {3, true, [](N n) -> V { return AnchoredPosition3D(n); },
     [](N n, V v) {
       RectOf(n).SetAt(Flat(v));
       SetAnchoredPosition3DZ(RectOf(n), v.v[2]);
     }},
    {4, false, [](N n) -> V { return On<Graphic>(n).color; },
     [](N n, V v) { On<Graphic>(n).SetColor({v.v[0], v.v[1], v.v[2], v.v[3]}); }},
    {1, false, [](N n) -> V { return On<Graphic>(n).color.a; },
     [](N n, V v) { SetColorAlpha(On<Graphic>(n), v.v[0]); }},
    {1, false, [](N n) -> V { return On<CanvasGroup>(n).alpha; }, [](N n, V v) { On<CanvasGroup>(n).alpha = v.v[0]; }},
    {1, false, [](N n) -> V { return On<Image>(n).fill; }, [](N n, V v) { On<Image>(n).fill = v.v[0]; }},
    {2, true, [](N n) -> V { return On<LayoutElement>(n).flexible; },
     [](N n, V v) { SetFlexibleSize(On<LayoutElement>(n), Flat(v)); }},
    {2, true, [](N n) -> V { return On<LayoutElement>(n).least; },
     [](N n, V v) { SetMinSize(On<LayoutElement>(n), Flat(v)); }},
    {2, true, [](N n) -> V { return On<LayoutElement>(n).preferred; },
     [](N n, V v) { SetPreferredSize(On<LayoutElement>(n), Flat(v)); }},
    {2, true, [](N n) -> V { return RectOf(n).SizeDelta(); }, [](N n, V v) { RectOf(n).SetSize(Flat(v)); }},
    {1, true, [](N n) -> V { return On<Slider>(n).Value(); }, [](N n, V v) { On<Slider>(n).SetValue(v.v[0]); }},
};
const Kind& KindOf(TweenType type) { return Kinds[static_cast<size_t>(type)]; }

float DistanceOf(TweenType type, const V& start, const V& end) {
  if (type == TweenType::Rotate || type == TweenType::LocalRotate)
    return SequenceAnimation::GetEulerAnglesAngle(start.ToVec3(), end.ToVec3());
  float sum = 0;
  for (int i = 0; i < KindOf(type).numbers; i++) sum += (end.v[i] - start.v[i]) * (end.v[i] - start.v[i]);
  return std::sqrt(sum);
}

// The tween may outlive the component that has its listeners.
template <class T>
std::function<void()> Calling(T& owner, CallbackList<> T::* list) {
  return [owner = Ref<T>(&owner), list] {
    if (owner) ((*owner).*list).Call();
  };
}
}  // namespace

float SequenceAnimation::GetEulerAnglesAngle(Vec3 start, Vec3 end) {
  auto shorter = [](float way) { return std::remainder(way, 360.f); };
  Vec3 way = end - start;
  return Vec3{shorter(way.x), shorter(way.y), shorter(way.z)}.Length();
}

void SequenceAnimation::PlaceAtFromValue() {
  if (Target && UseFromValue) KindOf(AnimationType).set(*Target, FromValue);
}

Tween* SequenceAnimation::CreateTween(bool reverse) {
  if (!Target) return nullptr;
  const Kind& kind = KindOf(AnimationType);
  AnyValue start = UseFromValue ? FromValue : kind.get(*Target);
  AnyValue end = UseToTarget && ToTarget ? kind.get(*ToTarget) : ToValue;
  if (reverse) std::swap(start, end);
  kind.set(*Target, start);
  float seconds = DurationOrSpeed;
  if (SpeedBased) seconds = DurationOrSpeed > 0 ? DistanceOf(AnimationType, start, end) / DurationOrSpeed : 0;
  bool isWhole = Snapping && kind.snaps;
  Tween& tween = Tween::Count(*Target, 0, 1, seconds, [=, target = Target, &kind](double part) {
    AnyValue value = start + (end - start) * static_cast<float>(part);
    if (isWhole) std::ranges::transform(value.v, value.v, [](float number) { return std::round(number); });
    kind.set(*target, value);
  });
  tween.SetLoops(Loops, LoopType).SetClock(UpdateType).SetDelay(std::max(Delay, 0.f)).SetEase(Ease);
  if (CustomEase) tween.SetEase(EaseCurve);
  tween.OnBegin(Calling(*this, &SequenceAnimation::OnPlay));
  tween.OnStep(Calling(*this, &SequenceAnimation::OnUpdate));
  tween.OnDone(Calling(*this, &SequenceAnimation::OnComplete));
  return &tween;
}

// ---- The sequence

std::vector<SequenceAnimation*> TweenSequence::Entries() const {
  std::vector<SequenceAnimation*> entries;
  for (auto& component : GetNode().Components())
    if (auto* entry = dynamic_cast<SequenceAnimation*>(component.get())) entries.push_back(entry);
  return entries;
}

void TweenSequence::InitTween() {
  for (SequenceAnimation* entry : Entries()) Guarded(GetNode().Path(), [&] { entry->PlaceAtFromValue(); });
}

Tween* TweenSequence::CreateTween(bool reverse) {
  auto entries = Entries();
  if (entries.empty()) return nullptr;
  Tween& sequence = Tween::Sequence(*this);
  for (size_t i = 0; i < entries.size(); i++) {
    const size_t index = reverse ? entries.size() - 1 - i : i;
    SequenceAnimation& entry = *entries[index];
    Tween* tween = nullptr;
    Guarded(GetNode().Path(), [&] { tween = entry.CreateTween(reverse); });
    if (!tween)
      Log::Error("Tweener is null. Index:{}, Animation Type:{}, Component Type:{}", index,
                 EnumName(entry.AnimationType), entry.Target ? entry.Target->name : "null");
    else if (entry.AddType == AddType::Join)
      sequence.Join(*tween);
    else
      sequence.Append(*tween);
  }
  sequence.SetEase(m_Ease).SetClock(m_IgnoreTimeScale ? Tween::Real : m_UpdateType);
  sequence.SetLoops(m_Loops, m_LoopType).SetDelay(m_Delay);
  sequence.OnBegin(Calling(*this, &TweenSequence::m_OnPlay));
  sequence.OnStep(Calling(*this, &TweenSequence::m_OnUpdate));
  return &sequence.OnDone(Calling(*this, &TweenSequence::m_OnComplete));
}

Tween* TweenSequence::PlayTween() {
  if (!m_Tween) m_Tween = CreateTween(false);
  return m_Tween.Get();
}
Tween* TweenSequence::RewindTween() {
  m_Tween = CreateTween(true);
  return m_Tween.Get();
}
void TweenSequence::CompleteTween(bool withCallbacks) {
  if (!m_Tween) return;
  if (!withCallbacks) m_Tween->OnDone({});
  m_Tween->Kill(true);
}
void TweenSequence::KillTween() {
  if (m_Tween) m_Tween->Kill();
}

void TweenSequence::Created() {
  InitTween();
  if (m_PlayOnCreate) Play();
}
void TweenSequence::Enabled() {
  if (m_PlayWhenEnabled) Play();
}
