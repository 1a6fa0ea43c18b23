#include "game/app/BattleMeter.h"

#include <algorithm>
#include <cstdio>

#include "base/Contains.h"
#include "base/Time.h"
#include "engine/World.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/common/GameEvents.h"

BattleMeter::BattleMeter(StageFigures& stage) : stage(stage) {
  OnHurtEvent.Add(this, [this](DamageInfo* hit) { Count(*hit); });
  OnDeadEvent.Add(this, [this](DamageInfo* hit) { Count(*hit); });
}

void BattleMeter::Count(const DamageInfo& hit) {
  const BattleControl& battle = *BattleControl::Instance;
  if (!hit.Attacker) return;
  const int wasted = -std::min(hit.Targetter->hp, 0);  // beyond the target's health
  if (hit.Attacker == battle.playerHero && Contains(hit.DamageTags, DamageTag::Action))
    result.damage += hit.Damage - wasted;
  if (hit.Targetter == battle.baseCamp) CountBlow(hit);
}

void BattleMeter::CountBlow(const DamageInfo& hit) {
  constexpr double AtOnce = 2;  // seconds
  if (std::exchange(blowWave, Run().CurrentWave) != blowWave) firstBlow = Time.game;
  lastBlow = blows[hit.Attacker.Get()] = Time.game;
  stage.foes[hit.Attacker->actorBaseInfo->ActorName] += hit.Damage;
  const auto crowd = std::ranges::count_if(blows, [&](const auto& blow) { return blow.second > lastBlow - AtOnce; });
  result.crowd = std::max(result.crowd, static_cast<double>(crowd));
}

// Near enough to fight, or to reach in a moment.
static bool IsEnemyNear(const BattleControl& battle) {
  constexpr float Near = 11;  // metres
  return battle.playerHero && battle.GetClosetEnemy(battle.playerHero->TargetPos(), Near);
}

void BattleMeter::EndFrame() {
  const BattleControl* battle = BattleControl::Instance.Get();
  if (!battle || battle->BattleStatusType != BattleStatusType::InBattle) {
    pause = 0;
    return;
  }
  const bool isNear = IsEnemyNear(*battle);
  (isNear ? busy : calm) += Time.delta;
  pause = isNear ? 0 : pause + Time.delta;
  result.pause = std::max(result.pause, pause);
  double& low = lowest.try_emplace(Run().CurrentWave, 1).first->second;
  low = std::min<double>(low, battle->baseCamp ? battle->baseCamp->HpRatio() : 0);
}

BattleFigures BattleMeter::EndBattle() {
  BattleControl& battle = *BattleControl::Instance;
  const BattleControl::Loot& loot = battle.TakeLoot();
  const BattleRunData& run = Run();
  result.wins = run.IsGameWin;
  result.minutes = Time.game / 60;
  result.lamp = battle.baseCamp ? battle.baseCamp->HpRatio() : 0;
  result.gold = run.Gold;
  result.cards = run.CurrentHeroLevel - 1;
  result.falls = run.HeroDeadCount;
  result.pieces = static_cast<double>(loot.equipment.size());
  for (const auto& [item, amount] : loot.resources) result.resources += amount;
  result.damage /= std::max(battle.totalTime, 1.f);
  result.calm = calm / std::max(busy + calm, 1.0);
  if (!run.IsGameWin) result.holds = lastBlow - firstBlow;
  constexpr double Danger = 2 / 3.0;
  result.danger = std::ranges::any_of(lowest, [](const auto& wave) { return wave.second < Danger; });
  AddToStage();
  return result;
}

void BattleMeter::AddToStage() {
  stage.battles++;
  for (const Field& field : TypeOf<BattleFigures>().fields)
    *static_cast<double*>(field.In(&stage.sum)) += *static_cast<const double*>(field.In(&result));
  if (!result.wins) stage.losses[Run().CurrentWave]++;
  for (const auto& [wave, share] : lowest) {
    stage.lowest[wave].first += share;
    stage.lowest[wave].second++;
  }
  for (const auto* slot : World::FindAll<BattleEntityPlaceHolder>()) {
    if (!slot->isOpen) continue;
    StageFigures::Places& places = stage.places[slot->placeHolderType];
    places.open++;
    places.built += slot->ActorLevel > 0;
    places.glints += slot->TotalCoinUse;
  }
}

void StageFigures::Print(const std::string& stage) const {
  const double count = battles;
  std::printf(
      "%-10s won %2.0f of %d  %4.1f min  lamp health %3.0f %%  glints left %3.0f  cards %4.1f  hero deaths %4.1f",
      stage.c_str(), sum.wins, battles, sum.minutes / count, 100 * sum.lamp / count, sum.gold / count,
      sum.cards / count, sum.falls / count);
  std::printf("  found %4.1f equipment, %5.1f resources", sum.pieces / count, sum.resources / count);
  std::printf("  no enemy near the hero %2.0f %% of the time, at most %.0f s", 100 * sum.calm / count,
              sum.pause / count);
  for (const auto& [wave, lost] : losses) std::printf("  %d lost in wave %d", lost, wave);
  std::printf("\n           lamp in danger in %.0f battles, enemies at it: up to %.1f at once", sum.danger,
              sum.crowd / count);
  if (!losses.empty())
    std::printf("; in lost battles it goes out %.0f s after the first hit of the wave", sum.holds / (count - sum.wins));
  double all = 0;
  for (const auto& [name, damage] : foes) all += damage;
  for (const auto& [name, damage] : foes)
    if (damage > all / 10) std::printf("  %s %.0f %% of the damage", name.c_str(), 100 * damage / all);
  std::printf("\n           lowest lamp health in each wave, in %%:");
  for (const auto& [wave, low] : lowest) std::printf(" %.0f", 100 * low.first / low.second);
  std::printf("\n           glints spent:");
  for (const auto& [type, place] : places)
    std::printf(" %.0f on %s (%.1f of %.1f places)", place.glints / count, WriteText(type).c_str(), place.built / count,
                place.open / count);
  std::puts("");
  std::fflush(stdout);
}
