#include "engine/animation/Tween.h"

#include <memory>

#include "base/Log.h"

namespace {
struct State {
  std::vector<std::unique_ptr<Tween>> running, spare;
  int depth = 0;  // nested calls of Step: only the outermost one recycles tweens
};
State& Now() {
  static State* state = new State;  // never freed: static objects may use tweens at exit
  return *state;
}
}  // namespace

// ---- Making

Tween& Tween::Begin(Way way, float seconds) {
  auto& [running, spare, depth] = Now();
  if (spare.empty()) {
    running.push_back(std::make_unique<Tween>());
  } else {
    static const Tween Fresh;
    running.push_back(std::move(spare.back()));
    spare.pop_back();
    *running.back() = Fresh;  // a copy, so that its lists keep their memory
  }
  Tween& tween = *running.back();
  tween.way = way;
  tween.length = seconds;
  return tween;
}

Tween& Tween::Begin(Way way, const Property& property, const AnyValue& end, float seconds) {
  Tween& tween = Begin(way, seconds);
  tween.property = property;
  tween.to = end;
  return tween;
}

Tween& Tween::To(const Property& property, const AnyValue& end, float seconds) {
  return Begin(Straight, property, end, seconds);
}

Tween& Tween::By(const Property& property, const AnyValue& way, float seconds) {
  Tween& tween = Begin(Straight, property, way, seconds);
  tween.isRelative = true;
  return tween;
}

Tween& Tween::Shake(const Property& property, const AnyValue& strength, float seconds, int swings) {
  Tween& tween = Begin(Swing, property, {}, seconds).SetEase(Ease::Linear);
  tween.height = strength;
  tween.swings = std::max(swings, 1);
  return tween;
}

Tween& Tween::Jump(const Property& property, const AnyValue& end, const AnyValue& height, float seconds) {
  Tween& tween = Begin(Arch, property, end, seconds);
  tween.height = height;
  return tween;
}

Tween& Tween::Along(const Property& property, std::vector<Vec3> points, float seconds) {
  Tween& tween = Begin(Path, property, {}, seconds);
  tween.points = std::move(points);
  return tween;
}

Tween& Tween::Count(Referable& owner, double from, double to, float seconds, std::function<void(double)> each) {
  Tween& tween = Begin(Number, seconds);
  tween.owner = &owner;
  tween.firstNumber = from;
  tween.lastNumber = to;
  tween.each = std::move(each);
  return tween;
}

// ---- Sequences

Tween& Tween::Sequence(Referable& owner) {
  Tween& tween = Begin(Items, 0);
  tween.owner = &owner;
  return tween.SetEase(Ease::Linear);
}

Tween& Tween::Append(Tween& next) { return Insert(length, next); }
Tween& Tween::Join(Tween& other) { return Insert(static_cast<float>(lastItemAt), other); }

Tween& Tween::Insert(float at, Tween& other) {
  other.isItem = true;
  items.push_back({at, &other});
  lastItemAt = at;
  length = std::max(length, static_cast<float>(at + other.Total()));
  return *this;
}

void Tween::PlaceItems(double to, int toPass) {
  if (toPass != itemPass && loop != BackAndForth) {
    MoveItems(length);
    MoveItems(0);
  }
  itemPass = toPass;
  MoveItems(to);
}

// Forwards later items override earlier ones, backwards the other way round.
void Tween::MoveItems(double to) {
  double before = std::exchange(itemTime, to);
  if (to >= before) {
    for (size_t i = 0; i < items.size(); i++) {  // a listener may end the sequence
      auto [at, tween] = items[i];
      if (tween->isRetired) continue;
      double end = at + tween->Total();
      if (to < at || before > end) continue;
      tween->Place(std::min(to, end) - at);
      if (before < end && to >= end && tween->done) Guarded("tween", tween->done);
    }
  } else {
    for (size_t i = items.size(); i-- > 0 && i < items.size();) {
      auto [at, tween] = items[i];
      if (!tween->isRetired && to <= at + tween->Total() && before >= at) tween->Place(std::max(to - at, 0.));
    }
  }
}

// ---- Moving

void Tween::Advance(float seconds) {
  if (IsTargetGone()) return Retire();
  time += seconds;
  Place(time);
  if (!isRetired && time >= Total()) Finish();
}

void Tween::Place(double at) {
  at -= delay;
  if (at < 0 && !isBegun) return;
  if (begun) Guarded("tween", std::exchange(begun, nullptr));
  int pass = loops - 1;
  if (length > 0) pass = static_cast<int>(std::clamp(at / length, 0., static_cast<double>(pass)));
  float part = length > 0 ? static_cast<float>(std::clamp(at / length - pass, 0., 1.)) : 1;
  if (loop == BackAndForth && pass % 2) part = 1 - part;
  Apply(curve.IsEmpty() ? Eased(ease, part) : curve.At(part), pass);
  if (stepped) Guarded("tween", stepped);
}

void Tween::Apply(float part, int pass) {
  if (way == Items) return PlaceItems(double{part} * length, pass);
  if (IsTargetGone()) return;
  bool isFirst = !std::exchange(isBegun, true);
  if (way == Number) {
    double ways = part + (loop == Incremental ? pass : 0);
    return Guarded("tween", [&] { each(firstNumber + (lastNumber - firstNumber) * ways); });
  }
  if (isFirst) {
    from = property.Get();
    if (way == Swing)
      to = from;
    else if (isRelative)
      to = from + to;
    else if (property.IsTurn())
      for (int i = 0; i < 3; i++) to.v[i] = from.v[i] + std::remainder(to.v[i] - from.v[i], 360.f);
    if (way == Path) {
      points.insert(points.begin(), from.ToVec3());
      to = points.back();
    }
  }
  property.Set(ValueAt(part) + (loop == Incremental ? (to - from) * static_cast<float>(pass) : AnyValue()));
}

namespace {
// Catmull-Rom spline from b to c.
Vec3 Between(Vec3 a, Vec3 b, Vec3 c, Vec3 d, float t) {
  return 0.5f * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * (t * t) + (3 * b - a - 3 * c + d) * (t * t * t));
}
Vec3 OnPath(const std::vector<Vec3>& p, float part) {
  int last = static_cast<int>(p.size()) - 1;
  int i = std::clamp(static_cast<int>(part * static_cast<float>(last)), 0, std::max(last - 1, 0));
  auto at = [&](int k) { return p[static_cast<size_t>(std::clamp(k, 0, last))]; };
  return Between(at(i - 1), at(i), at(i + 1), at(i + 2), part * static_cast<float>(last) - static_cast<float>(i));
}
}  // namespace

AnyValue Tween::ValueAt(float part) const {
  if (way == Path) return OnPath(points, part);
  AnyValue straight = from + (to - from) * part;
  if (way == Arch) return straight + height * (4 * part * (1 - part));
  if (way != Swing) return straight;
  const auto all = static_cast<float>(swings);
  const float beat = part * all;
  return straight + height * (std::sin(Pi * beat) * (1 - std::floor(beat) / all));
}

// ---- Ending

void Tween::Finish() {
  auto call = std::move(done);
  Retire();
  if (call) Guarded("tween", call);
}

void Tween::Retire() {
  isRetired = true;
  ExpireRefs();
  for (Item& item : items) {
    item.tween->isItem = false;  // it was kept until now, even if killed
    item.tween->Retire();
  }
  items.clear();
}

void Tween::Kill(bool complete) {
  if (isRetired) return;
  if (complete && !IsTargetGone()) {
    Place(loops == Endless ? delay + length : Total());
    Finish();
  } else {
    Retire();
  }
}

bool Tween::Moves(const Referable& target) const { return property.Owner() == &target || owner.Get() == &target; }

void Tween::KillAllOf(const Referable& target, bool complete) {
  auto& running = Now().running;
  for (size_t i = 0; i < running.size(); i++)
    if (running[i]->Moves(target)) running[i]->Kill(complete);
}

void Tween::Step(Clock clock, float seconds) {
  auto& [running, spare, depth] = Now();
  depth++;
  for (size_t i = 0, count = running.size(); i < count; i++) {
    Tween& tween = *running[i];  // keeps its address when the list grows
    if (!tween.isRetired && !tween.isItem && tween.clock == clock) tween.Advance(seconds);
  }
  if (--depth) return;
  size_t kept = 0;
  for (auto& tween : running)
    if (tween->isRetired && !tween->isItem)
      spare.push_back(std::move(tween));
    else
      running[kept++] = std::move(tween);
  running.resize(kept);
}

void Tween::Reset() { Now() = {}; }
