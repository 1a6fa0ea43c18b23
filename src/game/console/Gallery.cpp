// The moving parts of the gallery, a scene that shows the engine at work: a hero who follows the stick, and a crowd
// that walks to it and is sent home. It is no part of the game; new work can be tried here first.
#include <algorithm>
#include <chrono>
#include <cstdio>

#include "base/Random.h"
#include "base/Time.h"
#include "engine/Content.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "engine/navigation/Walkers.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Colliders.h"
#include "framework/Bench.h"
#include "framework/FrameLoop.h"
#include "framework/Script.h"
#include "game/common/JoystickControl.h"
#include "ui/WorldText.h"

namespace {
class GalleryHero : public Component {
 public:
  float speed = 4.2f;  // metres a second
  RECORD(GalleryHero, speed)

  void Enabled() override {
    CharacterController::Settings settings{.radius = 0.45f, .height = 1, .layer = static_cast<int>(Layer::targetable)};
    settings.solidLayers = MaskOf(static_cast<int>(Layer::wall)) | MaskOf(static_cast<int>(Layer::ground));
    body = std::make_unique<CharacterController>(Physics::World(), settings, GetNode().WorldPosition() + Middle);
  }
  void Disabled() override { body.reset(); }

  void FixedUpdate() override {
    JoystickControl* stick = JoystickControl::Instance();
    Vec2 way = stick ? stick->mDirection : Vec2{};
    body->SimpleMove(Vec3{way.x, 0, way.y} * speed, Time.FixedStep);
    GetNode().SetWorldPosition(body->Position() - Middle);
    if (way != Vec2{}) GetNode().SetWorldRotation(Quat::LookRotation({way.x, 0, way.y}));
    if (auto* animator = GetNode().Get<Animator>()) animator->SetBool("IsMove", way != Vec2{});
  }

 private:
  static constexpr Vec3 Middle{0, 0.5f, 0};
  std::unique_ptr<CharacterController> body;
};
REGISTER(Component, GalleryHero);

// Keeps `count` visitors on their way. One that reaches the hero is hit, falls asleep, and restarts at the edge.
class GalleryCrowd : public Component {
 public:
  int count = 40;
  float radius = 12;  // metres from this node to where they come from
  std::vector<std::string> templates;
  Ref<Node> hero;
  RECORD(GalleryCrowd, count, radius, templates, hero)

  void Started() override {
    for (int i = 0; i < count; i++) Come(i);
  }

  void Update() override {
    for (size_t i = 0; i < visitors.size(); i++) {
      Ref<Node> visitor = visitors[i];
      if (!visitor || !hero) continue;
      visitor->Get<Walker>()->Agent().SetDestination(hero->WorldPosition());
      if (Distance(visitor->WorldPosition(), hero->WorldPosition()) < 1.2f) Send(visitor, static_cast<int>(i));
    }
  }

 private:
  void Come(int place) {
    visitors.resize(static_cast<size_t>(count));
    Node* visitor = Content::Spawn(templates[static_cast<size_t>(place) % templates.size()], &GetNode());
    Vec3 edge = Quat::AngleAxis(Util::Random.Range(0.f, 360.f), {0, 1, 0}) * Vec3{0, 0, radius};
    visitor->SetWorldPosition(GetNode().WorldPosition() + edge);
    visitor->SetActive(false);  // its walker starts where it is enabled
    visitor->SetActive(true);
    visitor->Get<Animator>()->SetBool("Move", true);
    visitors[static_cast<size_t>(place)] = visitor;
  }

  Task<> Send(Ref<Node> visitor, int place) {
    visitors[static_cast<size_t>(place)] = nullptr;
    Vec3 at = visitor->WorldPosition();
    if (Node* sparks = Content::Spawn("fx_once_hit", &GetNode())) sparks->SetWorldPosition(at + Vec3{0, 0.6f, 0});
    ShowNumber(at, Util::Random.Range(20, 60));
    visitor->Get<Walker>()->SetEnabled(false);
    Animator::PlayOn(visitor.Get(), "Die");
    co_await Delay(0.5);
    if (visitor) visitor->Destroy();
    Come(place);
  }

  void ShowNumber(Vec3 at, int number) {
    Ref<Node> node = World::Create("number", &GetNode());
    node->SetWorldPosition(at + Vec3{0, 1.2f, 0});
    node->Add<WorldText>()->text = std::to_string(number);
    Tween::By({*node, "at"}, Vec3{0, 1.2f, 0}, 0.6f).SetEase(Ease::OutQuad).OnDone([node] {
      if (node) node->Destroy();
    });
  }

  std::vector<Ref<Node>> visitors;
};
REGISTER(Component, GalleryCrowd);
}  // namespace

// A minute of the gallery with its crowd: how long the steps take, nothing drawn.
BENCH(gallery, options) {
  Content::LoadScene("Gallery");
  std::vector<double> milliseconds;
  for (int i = 0; i < 3600; i++) {
    auto start = std::chrono::steady_clock::now();
    FrameLoop::Run(1 / 60.0);
    FrameLoop::End();
    milliseconds.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
  }
  std::ranges::sort(milliseconds);
  std::printf("gallery step_p50_ms=%.3f step_p99_ms=%.3f step_max_ms=%.3f hash=%016lx\n", milliseconds[1800],
              milliseconds[3564], milliseconds.back(), StateHash());
  return 0;
}
