// The plain way to show a hit: its number rises for a second, white for enemies, red for the player's side.
#include "base/Random.h"
#include "engine/World.h"
#include "framework/Script.h"
#include "game/battle/entity/EntityTargetable.h"
#include "ui/WorldText.h"

namespace {
class EntityFloatingText : public EntityLogic {
 public:
  void OnShow(Recyclable* userData) override {
    constexpr Color ForEnemies{1, 1, 1, 1}, ForOthers{1, 0, 0, 1}, WhenCritical{1, 0.5f, 0, 1};
    const auto& hit = dynamic_cast<DamageInfo&>(*userData);
    const bool isEnemy = hit.Targetter && hit.Targetter->campType == CampType::Attacker;
    WorldText& label = *GetNode().GetOrAdd<WorldText>();
    label.text = hit.IsCritical ? fmt::format("<b>{}</b>", hit.Damage) : std::to_string(hit.Damage);
    label.color = hit.IsCritical ? WhenCritical : isEnemy ? ForEnemies : ForOthers;
    GetNode().SetWorldPosition(hit.hitPosition + Util::Looks.OnSphere() * 0.2f);
    currentTime = 0;
  }
  void OnUpdate(float elapsed, float) override {
    constexpr float lifeTime = 1;
    GetNode().SetPosition(GetNode().Position() + Vec3{0, elapsed, 0});
    currentTime += elapsed;
    if (currentTime > lifeTime) EntityModule::HideEntity(*this);
  }

 private:
  float currentTime = 0;
};
REGISTER(Component, EntityFloatingText);
}  // namespace

// number 12 Tower_1: as if something there had been hit
SCRIPT_VERB(number, args) {
  auto hit = DamageInfo::Create(nullptr, nullptr);
  hit->Damage = args.Next<int>();
  const Vec3 place = NodeAt(args.Next()).WorldPosition() + Vec3{0, 2, 0};
  const auto canvases = World::FindAll<IFloatingCanvas>();
  if (canvases.empty()) FailStep("no battle is running");
  canvases.front()->ShowFloatingText(place, *hit);
  co_return;
}
