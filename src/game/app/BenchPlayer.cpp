#include "game/app/BenchPlayer.h"

#include "game/config/Growth.h"
#include "game/player/GameUnlockData.h"
#include "game/player/TalentData.h"

const Config::TalentBaseInfo* NextTalent() {
  TalentData& talents = Talents();
  const Config::TalentBaseInfo* next = nullptr;
  for (const Config::TalentBaseInfo& talent : Tables::TbTalentBaseInfo.DataList()) {
    const int grid = talent.Id / 100;
    const bool isOpen = talent.TalentType != TalentType::Block &&
                        Unlocks().IsUseUnlock(fmt::format("talentGrid_{}", grid)) &&
                        talents.GetUnlockCountByGrid(grid) < Tables::TbTalentGridInfo.Get(grid).Step;
    if (isOpen && !talents.IsTalentBought(talent.Id) && (talent.IsStart || talents.IsTalentUnlock(talent.Id)) &&
        (!next || talent.Price < next->Price))
      next = &talent;
  }
  return next;
}
