#pragma once
// Whom an actor turns to: the rules of his row in TbActorAggroData, the lowest priority first, and the one that chose
// his present target. Bullets and skills use the choice by distance alone.
#include <span>

#include "game/battle/entity/EntityTargetable.h"

class ActorAggroLogic : public IActorAggro {
 public:
  using Targets = std::vector<Ref<EntityTargetable>>;

  static Pooled<ActorAggroLogic> Create(const std::string& actorName);

  Aggro CurrentAggroType = Aggro::None;
  void SetAggro(Aggro aggro) override { CurrentAggroType = aggro; }
  bool CheckNewAggro(Aggro aggro) override;
  EntityTargetable* GetAggroTarget(EntityTargetable& actor, Targets& candidates) override;

  // Of equally good ones the first. Null from an empty list.
  static EntityTargetable* GetAggroTargetByAggroType(const EntityTargetable& actor, const Targets& candidates,
                                                     Aggro aggroType);
  static EntityTargetable* GetAggroTargetByDistanceNear(Vec3 from, const Targets& candidates);
  static EntityTargetable* GetAggroTargetByDistanceFar(Vec3 from, const Targets& candidates);

  void Clear() override { rules.clear(), CurrentAggroType = Aggro::None; }

 private:
  const Config::AggroBean* GetAggroBean(Aggro aggro) const;
  std::vector<Config::AggroBean> rules;  // the lowest priority first
};
