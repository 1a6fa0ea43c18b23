#include "game/battle/skills/EnhanceSkillWind.h"

REGISTER(Component, EnhanceSkillWind);
