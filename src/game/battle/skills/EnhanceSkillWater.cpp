#include "game/battle/skills/EnhanceSkillWater.h"

REGISTER(Component, EnhanceSkillWater);
