#pragma once
// The hero on the island, for windows that show its stats. The hub sets it; it is null elsewhere.
#include "base/Ref.h"

class EntityTargetable;
inline Ref<EntityTargetable> HubHero;
