#pragma once
// Waves and their enemies.
#include "game/config/Table.h"

namespace Config {
struct ActorBaseInfo;

struct WaveBean {
  int Waveid = 0;
  int WaveExp = 0;  // for the hero, shared among its enemies
  Unread<float> WaveDropRatioTimes;
  float WaveDropNumberTimes = 0;  // raises amounts of resources; 0: not at all
  float WaveHpTimes = 0;          // 0.5 adds half of the health in the enemy's own row
  float WaveDmgRatioTimes = 0;    // the same for their attack
  std::string WaveAnimation;      // a state that the scene plays before the wave starts; "" for none
  RECORD_DECLARE()
};

struct WaveInfo {
  std::string Id;
  std::vector<WaveBean> Wave;
  RECORD_DECLARE()
};

struct EnemySpawnerBean {
  std::string Id;  // an actor
  int Num = 0;
  const ActorBaseInfo* Id_Ref = nullptr;
  RECORD_DECLARE()
};

struct SpawnOnceBean {
  float SpawnTime = 0;    // from the beginning of the wave
  std::string BornPoint;  // a place of the scene's LevelDesign
  float BornRadius = 0;   // metres
  std::vector<EnemySpawnerBean> Enemys;
  RECORD_DECLARE()
};

struct WaveDetail {
  int Waveid = 0;
  std::vector<SpawnOnceBean> WaveData;
  RECORD_DECLARE()
};

struct WaveDetailData {
  std::string Id;
  std::vector<WaveDetail> Wave;
  RECORD_DECLARE()
};
}  // namespace Config

namespace Tables {
extern MapTable<&Config::WaveInfo::Id> TbWaveInfo;
extern MapTable<&Config::WaveDetailData::Id> TbWaveDetailData;
}  // namespace Tables
