#pragma once
// The helper who turns up in the last wave of the very first battle: the player chooses one of two, fights on with his
// looks and equipment, and gets his towers. When the wave is over he says good-bye, and the battle is won.
#include "base/Task.h"

namespace GuideHelper {
inline bool HasTriggered = false;  // the choice is on its way, or was made
inline bool IsActive = false;      // a helper is here
inline int SelectedNpcId = 0;      // his row in TbStageGuideConfig

void Initialize();  // at the beginning of a battle
void ApplyGuideConfig(int id);
void BuildGuideTowers();
void OnGuideFinishConfirmed();
}  // namespace GuideHelper
