#include "game/battle/skills/EnhanceSkillThunder.h"

REGISTER(Component, EnhanceSkillThunder);
