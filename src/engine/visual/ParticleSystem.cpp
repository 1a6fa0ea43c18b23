#include "engine/visual/ParticleSystem.h"

#include <fmt/format.h>

#include "base/Time.h"
#include "engine/Node.h"
#include "engine/animation/Animator.h"
#include "engine/visual/Figures.h"
#include "engine/visual/Paint.h"

REGISTER(Component, ParticleSystem);

bool Range::FromText(std::string_view text, Range& range) {
  if (text.starts_with('(')) text = Inside(text, '(', ')');
  range.min = range.max = ReadText<float>(NextPart(text, ','));
  if (!text.empty()) range.max = ReadText<float>(text);
  return true;
}
std::string Range::ToText() const { return fmt::format("({},{})", min, max); }

std::string ParticleSystem::Missing() const {
  return EnumFrom<Shape>(shape) || Figures::Find(shape) ? "" : "shape or figure '" + shape + "'";
}

void ParticleSystem::Created() {
  seed = static_cast<uint32_t>(InstanceId());
  for (Node* above = GetNode().Parent(); above; above = above->Parent())
    if (auto* system = above->Get<ParticleSystem>()) leader = system;
  if (leader) leader->led.emplace_back(this);
}

void ParticleSystem::Enabled() {
  if (leader ? leader->isPlaying : playOnStart) Play();
}

void ParticleSystem::Disabled() {
  particles.clear();
  isPlaying = isEndAwaited = false;
}

void ParticleSystem::Play() {
  Begin();
  for (auto& system : led)
    if (system) system->Begin();
  isEndAwaited = !leader;
}

void ParticleSystem::Stop() {
  isPlaying = false;
  for (auto& system : led)
    if (system) system->isPlaying = false;
}

void ParticleSystem::Begin() {
  isPlaying = isRoundDue = IsRunning();
  time = -delay;
  owed = 0;
}

void ParticleSystem::Update() {
  float seconds = unscaled ? std::min(Time.realDelta, Time.LongestDelta) : Time.delta;
  Move(seconds);
  if (isPlaying) Emit(seconds);
  if (!isEndAwaited || !IsOver()) return;
  for (auto& system : led)
    if (system && !system->IsOver()) return;
  isEndAwaited = false;
  if (stopped) stopped();
}

void ParticleSystem::Emit(float seconds) {
  time += seconds;
  if (time < 0) return;
  if (isRoundDue)
    for (int i = 0; i < burst; i++) Add(isEven ? (static_cast<float>(i) + 0.5f) / static_cast<float>(burst) : Random());
  isRoundDue = false;
  for (owed += rate * seconds; owed >= 1; owed--) Add(Random());
  if (time < duration) return;
  isPlaying = isRoundDue = loop;
  time = 0;
}

namespace {
struct Start {
  Vec3 place, way;
};
// `around` and `inside` are anywhere from 0 to 1.
Start StartOf(const ParticleSystem& s, float around, float inside) {
  float angle = (around - 0.5f) * s.arc * DegreesToRadians;
  Vec3 outwards{std::sin(angle), 0, std::cos(angle)};
  switch (s.emitter) {
    case Emitter::Ring:
      return {outwards * s.radius, outwards};
    case Emitter::Disc:
      return {outwards * (s.radius * std::sqrt(inside)), {0, 1, 0}};
    case Emitter::Sphere: {
      float height = 2 * inside - 1;
      Vec3 way = outwards * std::sqrt(1 - height * height) + Vec3{0, height, 0};
      return {way * s.radius, way};
    }
    case Emitter::Cone: {
      float off = s.spread * inside * DegreesToRadians;
      return {outwards * s.radius, outwards * std::sin(off) + Vec3{0, std::cos(off), 0}};
    }
    default:
      return {{}, {0, 1, 0}};
  }
}
}  // namespace

void ParticleSystem::Add(float around) {
  if (particles.size() >= static_cast<size_t>(std::max(limit, 0))) return;
  if (particles.empty()) {
    particles.reserve(16);  // nearly all have fewer
    lastPlace = GetNode().WorldPosition();
  }
  float scale = GetNode().WorldScale().y;
  Start start = StartOf(*this, around, Random());
  Quat turned = Quat::FromEuler(turn);
  Vec3 way = GetNode().WorldRotation() * (turned * start.way);
  Particle p;
  p.position = GetNode().ToWorld(offset + turned * start.place);
  p.velocity = (way * Pick(speed) + push) * scale;
  p.life = std::max(Pick(life), 0.001f);
  p.startSize = Pick(size) * scale;
  p.startAngle = Pick(angle) - lean * way.x;
  p.spin = Pick(spin);
  if (!colors.empty()) p.startColor = colors[given % colors.size()];
  given++;
  p.size = p.startSize * sizeOverLife.At(0);
  p.angle = p.startAngle;
  p.color = p.startColor * colorOverLife.At(0);
  particles.push_back(p);
}

void ParticleSystem::Move(float seconds) {
  for (Particle& p : particles) p.age += seconds;
  FollowNode();
  if (Animator::hasRenderer) Show(seconds);
  std::erase_if(particles, [](const Particle& p) { return p.age >= p.life; });
}

// Also without a renderer: a script may want a picture at any moment.
void ParticleSystem::FollowNode() {
  if (!follows || particles.empty()) return;
  const Vec3 place = GetNode().WorldPosition(), moved = place - lastPlace;
  lastPlace = place;
  for (Particle& p : particles) p.position += moved;
}

void ParticleSystem::Show(float seconds) {
  if (particles.empty()) return;
  Vec3 fall{0, -gravity * GetNode().WorldScale().y * seconds, 0};
  float kept = 1 / (1 + drag * seconds);
  for (Particle& p : particles) {
    p.velocity = (p.velocity + fall) * kept;
    p.position += p.velocity * seconds;
    float part = p.age / p.life;
    p.size = p.startSize * sizeOverLife.At(part);
    p.angle = p.startAngle + p.spin * p.age;
    p.color = p.startColor * colorOverLife.At(part);
  }
}

float ParticleSystem::Random() {
  seed = seed * 1664525 + 1013904223;
  return static_cast<float>(seed >> 8) / (1 << 24);
}
