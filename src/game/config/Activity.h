#pragma once
// The evening games.
#include "game/config/Enums.h"
#include "game/config/Item.h"
#include "game/config/Table.h"

namespace Config {
struct WaveDetailData;
struct WaveInfo;

struct ActivityBaseInfo {
  ::StageType ActivityType{};      // the activity mode
  std::string ActivityName;        // localisation key of the activity's name (activity list item and detail panel)
  std::string ActivityTip;         // localisation key of the tip in the activity list item
  std::string ActivityDesc;        // localisation key of the description in the detail panel
  std::string ActivityIcon;        // sprite location of the activity's icon in the detail panel
  ::ResType TicketResType{};       // resource paid per challenge and per sweep
  int TicketPrice = 0;             // amount of TicketResType per challenge and per sweep
  ::ResType SweepTicketResType{};  // second resource paid per sweep
  int SweepTicketPrice = 0;        // amount of SweepTicketResType per sweep
  std::vector<RewardBean>
      RewardList;  // rewards shown in the detail panel and granted by a sweep, followed by the reward window
  bool IsEnabled = false;
  std::string HeroWeapon;
  std::string StageTrapName;  // actor name of the trap of this activity's battles
  float TrapDmgRatioTimes = 0;
  RECORD_HERE()
};

struct ActivityStageDetail {
  ::StageType ActivityType{};  // the activity mode
  int SubId = 0;               // number of the stage within its activity
  std::string WaveInfo;        // key of the stage's wave list in TbWaveInfo
  std::string WaveDetail;      // key of the stage's spawn schedule in TbWaveDetailData
  std::string StageSceneName;  // scene loaded for the battle (the hub procedure writes it into the procedure data)
  int DefaultGold = 0;         // gold at the start of the battle
  int MaxCampLevel = 0;        // highest level the base camp can be raised to in the battle
  float HpTimes = 0;           // added to the current wave's WaveHpTimes to give the enemy hit-point multiplier
  float DmgRatioTimes = 0;     // added to the current wave's WaveDmgRatioTimes to give the enemy damage multiplier
  const Config::WaveInfo* WaveInfo_Ref = nullptr;
  const WaveDetailData* WaveDetail_Ref = nullptr;
  RECORD_HERE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::ActivityBaseInfo::ActivityType> TbActivityBaseInfo;
extern MultiKeyTable<&Config::ActivityStageDetail::ActivityType, &Config::ActivityStageDetail::SubId>
    TbActivityStageDetail;
}  // namespace Tables
