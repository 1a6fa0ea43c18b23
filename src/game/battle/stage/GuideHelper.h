#pragma once
// The helper in the last wave of the very first battle: the player chooses one of two, fights on with its looks and
// equipment, and gets its towers. When the wave is over, the battle is won, and the helper says good-bye.

namespace GuideHelper {
inline bool HasTriggered = false;  // the choice is scheduled, or was made
inline bool IsActive = false;      // a helper is here
inline int SelectedNpcId = 0;      // its row in TbStageGuideConfig

void Initialize();  // at the beginning of a battle
void ApplyGuideConfig(int id);
void BuildGuideTowers();
void OnGuideFinishConfirmed();
}  // namespace GuideHelper
