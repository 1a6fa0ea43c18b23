#pragma once
// Waves and their enemies.
#include "game/config/Enums.h"
#include "game/config/Table.h"

namespace Config {
struct ActorBaseInfo;

struct WaveBean {
  int Waveid = 0;   // wave number
  int WaveExp = 0;  // hero experience that the whole wave gives
  float WaveDropRatioTimes = 0;
  float WaveDropNumberTimes = 0;  // raises the amount of every resource drop during this wave
  float WaveHpTimes = 0;          // enemy hit-point factor of this wave
  float WaveDmgRatioTimes = 0;
  std::string WaveAnimation;
  RECORD_HERE()
};

struct WaveInfo {
  std::string Id;              // key of the wave list
  std::vector<WaveBean> Wave;  // one entry per wave, in wave order
  RECORD_HERE()
};

struct EnemySpawnerBean {
  std::string Id;  // actor name of the enemy
  int Num = 0;     // number of enemies of this kind
  const ActorBaseInfo* Id_Ref = nullptr;
  RECORD_HERE()
};

struct SpawnOnceBean {
  float SpawnTime = 0;  // seconds after the wave's start at which the group is spawned
  std::string BornPoint;
  float BornRadius = 0;
  std::vector<EnemySpawnerBean> Enemys;  // the group's enemies, spawned entry by entry with one frame between entries
  RECORD_HERE()
};

struct WaveDetail {
  int Waveid = 0;                       // wave number
  std::vector<SpawnOnceBean> WaveData;  // the wave's spawn groups
  RECORD_HERE()
};

struct WaveDetailData {
  std::string Id;                // key of the spawn schedule
  std::vector<WaveDetail> Wave;  // one entry per wave, in wave order
  RECORD_HERE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::WaveInfo::Id> TbWaveInfo;
extern MapTable<&Config::WaveDetailData::Id> TbWaveDetailData;
}  // namespace Tables
