#pragma once
// Activity battles.
#include "game/config/Item.h"
#include "game/config/Table.h"

enum class ResType;
enum class StageType;

namespace Config {
struct WaveDetailData;
struct WaveInfo;

struct ActivityBaseInfo {
  ::StageType ActivityType{};
  std::string ActivityName;
  std::string ActivityTip;
  std::string ActivityDesc;
  std::string ActivityIcon;
  ::ResType TicketResType{};  // paid for each run, played or swept
  int TicketPrice = 0;
  ::ResType SweepTicketResType{};  // paid on top for a swept run
  int SweepTicketPrice = 0;
  std::vector<RewardBean> RewardList;  // of a win, and of each swept run
  Unread<bool> IsEnabled;
  std::string HeroWeapon;     // replaces the hero's own weapon
  std::string StageTrapName;  // an actor; "" for no trap
  Unread<float> TrapDmgRatioTimes;
  RECORD_DECLARE()
};

struct ActivityStageDetail {
  ::StageType ActivityType{};
  int SubId = 0;  // its number within the type
  std::string WaveInfo;
  std::string WaveDetail;
  std::string StageSceneName;
  int DefaultGold = 0;
  int MaxCampLevel = 0;     // that the player can build
  float HpTimes = 0;        // added to that of the wave
  float DmgRatioTimes = 0;  // added to that of the wave
  const Config::WaveInfo* WaveInfo_Ref = nullptr;
  const WaveDetailData* WaveDetail_Ref = nullptr;
  RECORD_DECLARE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::ActivityBaseInfo::ActivityType> TbActivityBaseInfo;
extern MultiKeyTable<&Config::ActivityStageDetail::ActivityType, &Config::ActivityStageDetail::SubId>
    TbActivityStageDetail;
}  // namespace Tables
