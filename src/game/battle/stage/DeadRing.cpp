// The light of an endless floor: it appears after a while and shrinks, and outside of it the hero loses health.
#include <limits>

#include "engine/physics/Colliders.h"
#include "engine/visual/ParticleSystem.h"
#include "game/battle/stage/BattleControl.h"
#include "game/config/Endless.h"
#include "game/player/LeaderboardData.h"
#include "game/player/StageData.h"

namespace {
class DeadRing : public EntityLogic {
 public:
  Ref<Node> m_miniMapGo, m_circleGo;
  float hpSubRatio = 0.01f;  // of the hero's full health, ten times a second
  RECORD(DeadRing, m_miniMapGo, m_circleGo, hpSubRatio)

  void OnShow(Recyclable*) override {
    LoadConfig();
    m_isShown = isEnterRing = false;
    timePass = 0;
    SetVisible(false);
  }

  void OnUpdate(float elapsed, float) override {
    const BattleControl* battle = BattleControl::Instance.Get();
    EntityTargetable* hero = battle ? battle->playerHero.Get() : nullptr;
    if (!hero || battle->totalTime < m_deadRingStartTime) return;
    if (!std::exchange(m_isShown, true)) {
      m_showStartBattleTime = battle->totalTime;
      SetVisible(true);
    }
    Shrink(battle->totalTime - m_showStartBattleTime);
    if (!isEnterRing) Burn(*hero, elapsed);
  }

  void TriggerEntered(Collider& other) override { isEnterRing |= BattleControl::IsHero(other); }
  void TriggerExited(Collider& other) override { isEnterRing &= !BattleControl::IsHero(other); }

 private:
  // On any other stage it never appears.
  void LoadConfig() {
    const StageInfo& stage = Stages().CurrentStageInfo;
    const Config::EndlessStageInfo* floor =
        stage.StageType == StageType::Endless
            ? Tables::TbEndlessStageInfo.Get(LeaderboardData::GetStageConfigSeasonId("endless"), stage.ChapterNo)
            : nullptr;
    m_deadRingStartTime = floor ? floor->DeadRingStartTime : std::numeric_limits<float>::max();
    m_scaleDuration = floor ? floor->DeaRingScaleTime : 0;
    const float a = floor ? std::max(0.f, floor->DeadRingMaxRadius) : 0;
    const float b = floor ? std::max(0.f, floor->DeadRingMinRadius) : 0;
    m_maxRadius = std::max(a, b);
    m_minRadius = std::min(a, b);
  }

  void SetVisible(bool isVisible) {
    for (ParticleSystem* particles : GetNode().GetAllInChildren<ParticleSystem>())
      if (particles->IsPlaying() != isVisible) isVisible ? particles->Play() : particles->Stop();
    if (auto* collider = GetNode().Get<SphereCollider>()) collider->SetEnabled(isVisible);
    for (const Ref<Node>& view : {m_miniMapGo, m_circleGo})
      if (view) view->SetActive(isVisible);
  }

  // The ring is modelled with a radius of 2 m.
  void Shrink(float seconds) {
    const float progress = m_scaleDuration > 0 ? Clamp01(seconds / m_scaleDuration) : 1;
    const float scale = Lerp(m_maxRadius, m_minRadius, progress) * 0.5f;
    GetNode().SetScale({scale, scale, scale});
  }

  void Burn(EntityTargetable& hero, float elapsed) {
    timePass += elapsed;
    if (timePass <= Interval) return;
    timePass -= Interval;
    auto hit = DamageInfo::Create(nullptr, &hero);
    hit->Damage = CeilToInt(hpSubRatio * static_cast<float>(hero.maxHp));
    hero.TakeDamage(std::move(hit));
  }

  static constexpr float Interval = 0.1f;  // seconds
  bool m_isShown = false, isEnterRing = false;
  float m_showStartBattleTime = 0, timePass = 0;
  float m_deadRingStartTime = 0, m_scaleDuration = 0, m_maxRadius = 0, m_minRadius = 0;
};
REGISTER(Component, DeadRing);
}  // namespace
