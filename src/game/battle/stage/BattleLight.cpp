#include "game/battle/stage/BattleLight.h"

#include "base/Time.h"
#include "engine/World.h"
#include "engine/visual/SaturationController.h"
#include "game/battle/entity/Neighbours.h"
#include "game/battle/stage/BattleRunData.h"
#include "game/common/GameEvents.h"

REGISTER(Component, BattleLight);

void BattleLight::Started() {
  const auto& lights = World::Running<Daylight>();
  if (lights.empty()) return;
  light = static_cast<Daylight*>(lights.front());
  sun = light->sun, sky = light->sky, bounce = light->bounce;
  ::BattleWaveStart.Add<&BattleLight::FadeWithWave>(this);
}

void BattleLight::GoOut(Vec3 lamp) {
  for (Component* c : World::Running<BattleLight>()) static_cast<BattleLight*>(c)->FallDark(lamp);
}

// The crowd must stand out from the ground: light that is dim already stays.
void BattleLight::FadeWithWave() {
  constexpr float Seconds = 4, Least = 0.95f;
  constexpr Vec3 LastSun{.74f, .58f, .5f}, LastSky{.84f, .88f, 1.08f}, LastBounce{.55f, .55f, .7f},
      Seen{.3f, .59f, .11f};
  const BattleRunData& run = Run();
  if (!light || run.TotalWave < 2 || Dot(sun + sky, Seen) < Least) return;
  const float part = std::min(1.f, static_cast<float>(run.CurrentWave - 1) / static_cast<float>(run.TotalWave - 1));
  const auto fade = [&](const char* field, Vec3 from, Vec3 last) {
    Tween::To({*light, field}, from * Lerp(Vec3{1, 1, 1}, last, part), Seconds);
  };
  fade("sun", sun, LastSun);
  fade("sky", sky, LastSky);
  fade("bounce", bounce, LastBounce);
  if (part >= .5f && !light->areLampsLit) LightLamps();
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
