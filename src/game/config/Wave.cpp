#include "game/config/Wave.h"

#include "game/config/Actor.h"

namespace Config {
RECORD_DEFINE(WaveBean, Waveid, WaveExp, WaveDropRatioTimes, WaveDropNumberTimes, WaveHpTimes, WaveDmgRatioTimes,
              WaveAnimation)
RECORD_DEFINE(WaveInfo, Id, Wave)
RECORD_DEFINE(EnemySpawnerBean, Id, Num)
REFERENCE(EnemySpawnerBean, Id, TbActorBaseInfo)
RECORD_DEFINE(SpawnOnceBean, SpawnTime, BornPoint, BornRadius, Enemys)
RECORD_DEFINE(WaveDetail, Waveid, WaveData)
RECORD_DEFINE(WaveDetailData, Id, Wave)
}  // namespace Config

namespace Tables {
decltype(TbWaveInfo) TbWaveInfo{"battle_stage_tbwaveinfo"};
decltype(TbWaveDetailData) TbWaveDetailData{"battle_stage_tbwavedetaildata"};
}  // namespace Tables
