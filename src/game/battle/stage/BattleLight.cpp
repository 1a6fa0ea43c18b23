#include "game/battle/stage/BattleLight.h"

#include "base/Time.h"
#include "engine/World.h"
#include "engine/visual/SaturationController.h"
#include "game/battle/entity/Neighbours.h"
#include "game/battle/stage/BattleRunData.h"
#include "game/common/GameEvents.h"
#include "game/config/StageType.h"

REGISTER(Component, BattleLight);

void BattleLight::Started() {
  const auto& lights = World::Running<Daylight>();
  if (lights.empty()) return;
  light = static_cast<Daylight*>(lights.front());
  sun = light->sun, sky = light->sky, bounce = light->bounce;
  ::BattleWaveStart.Add<&BattleLight::FadeWithWave>(this);
  FadeWithWave();
}

void BattleLight::GoOut(Vec3 lamp) {
  for (Component* c : World::Running<BattleLight>()) static_cast<BattleLight*>(c)->FallDark(lamp);
}

// What is left of a stage's own light, at hours from 0, the day, to 2, the night.
struct Hour {
  Vec3 sun, sky, bounce;
};
static Hour LightAt(float hour) {
  constexpr Hour Hours[] = {{{1, 1, 1}, {1, 1, 1}, {1, 1, 1}},
                            {{.74f, .58f, .5f}, {.84f, .88f, 1.08f}, {.55f, .55f, .7f}},
                            {{.4f, .42f, .62f}, {.62f, .74f, 1.15f}, {.35f, .4f, .65f}}};
  const int begun = hour < 1 ? 0 : 1;
  const Hour &from = Hours[begun], &to = Hours[begun + 1];
  const float part = hour - static_cast<float>(begun);
  return {Lerp(from.sun, to.sun, part), Lerp(from.sky, to.sky, part), Lerp(from.bounce, to.bounce, part)};
}

// In which the first and the last wave come: in harder difficulties later.
static std::pair<float, float> HoursOf(StageType type) {
  if (type == StageType::Hard) return {1.4f, 2};
  if (type == StageType::Middle) return {0.7f, 1.3f};
  return {0, 1};
}

// The crowd must stand out from the ground: light that is dim already stays.
void BattleLight::FadeWithWave() {
  constexpr float Seconds = 4, Least = 0.95f;
  constexpr Vec3 Seen{.3f, .59f, .11f};
  const BattleRunData& run = Run();
  if (!light || run.TotalWave < 2 || Dot(sun + sky, Seen) < Least) return;
  const float waves = static_cast<float>(run.CurrentWave - 1) / static_cast<float>(run.TotalWave - 1);
  const auto [first, last] = HoursOf(run.StageInfo.StageType);
  const float hour = Lerp(first, last, std::clamp(waves, 0.f, 1.f));
  const Hour left = LightAt(hour);
  Tween::To({*light, "sun"}, sun * left.sun, Seconds);
  Tween::To({*light, "sky"}, sky * left.sky, Seconds);
  Tween::To({*light, "bounce"}, bounce * left.bounce, Seconds);
  if (hour >= .5f && !light->areLampsLit) LightLamps();
}

void BattleLight::LightLamps() {
  light->areLampsLit = true;
  Tween::To({*light, "lamplight"}, 1, 4);
  for (const auto& root : World::Roots())
    for (Lamplight* lamp : root->GetAllInChildren<Lamplight>()) lamp->GetNode().SetActive(true);
}

// The dark spreads from the lamp. Only the hero still glows.
void BattleLight::FallDark(Vec3 lamp) {
  constexpr float Seconds = 0.8f, Reach = 24;  // metres
  const Daylight* dark = light && night ? night->Get<Daylight>() : nullptr;
  if (!dark) return;
  Tween::KillAllOf(*light);
  const auto fade = [&](const char* field, const AnyValue& to) {
    Tween::To({*light, field}, to, Seconds).SetClock(Tween::Real);
  };
  fade("sun", dark->sun);
  fade("sky", dark->sky);
  fade("bounce", dark->bounce);
  fade("rim", dark->rim);
  fade("fog", dark->fog);
  fade("cornerDarkness", dark->cornerDarkness);
  const auto putOut = [&](const auto& lights) {
    for (const Component* one : lights)
      if (!one->GetNode().GetInParents<IHero>())
        PutOut(&one->GetNode(), Seconds * std::min(1.f, Distance(one->GetNode().WorldPosition(), lamp) / Reach));
  };
  putOut(World::FindAll<LightPool>());
  putOut(World::FindAll<Lamplight>());
  for (SaturationController* colors : World::FindAll<SaturationController>()) colors->FadeTo(.8f, Seconds);
}

Task<> BattleLight::PutOut(Ref<Node> lamp, float seconds) {
  co_await DelayReal(seconds);
  if (lamp) lamp->SetActive(false);
}
