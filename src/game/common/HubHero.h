#pragma once
// The hero who walks the island, for windows that show how strong he is. The hub sets it; it reads none elsewhere.
#include "base/Ref.h"

class EntityTargetable;
inline Ref<EntityTargetable> HubHero;
