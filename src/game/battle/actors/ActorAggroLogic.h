#pragma once
// Chooses the target of an actor by the rules of its row in TbActorAggroData, the lowest `Priority` value first, and
// remembers the rule that chose the present one.
#include "game/battle/entity/EntityTargetable.h"
#include "game/config/BattleEnums.h"

class ActorAggroLogic : public IActorAggro {
 public:
  using Targets = std::vector<Ref<EntityTargetable>>;

  static Pooled<ActorAggroLogic> Create(const std::string& actorName);

  Aggro CurrentAggroType = Aggro::None;
  const Config::AggroBean* CurrentAggroBean() const { return GetAggroBean(CurrentAggroType); }
  const Config::AggroBean* GetAggroBean(Aggro aggro) const;  // the first rule of that type, or null
  void SetAggro(Aggro aggro) override { CurrentAggroType = aggro; }
  bool CheckNewAggro(Aggro aggro) override;
  EntityTargetable* GetAggroTarget(EntityTargetable& actor, Targets& candidates) override;

  // The first of equally good ones; null when none fits.
  static EntityTargetable* GetAggroTargetByAggroType(const EntityTargetable& actor, const Targets& candidates,
                                                     Aggro aggroType);
  static EntityTargetable* GetAggroTargetByDistanceNear(Vec3 from, const Targets& candidates);
  static EntityTargetable* GetAggroTargetByDistanceFar(Vec3 from, const Targets& candidates);
  // All of them or, if there are more than `count`, those nearest to the actor.
  static Targets GetTargetsByDistanceNear(const EntityTargetable& actor, const Targets& candidates, size_t count);

  void Clear() override { rules.clear(), CurrentAggroType = Aggro::None; }

 private:
  std::vector<Config::AggroBean> rules;  // the lowest `Priority` value first
};
