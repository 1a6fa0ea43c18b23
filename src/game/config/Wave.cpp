#include "game/config/Wave.h"

#include "game/config/Actor.h"

namespace Config {
RECORD_THERE(WaveBean, Waveid, WaveExp, WaveDropRatioTimes, WaveDropNumberTimes, WaveHpTimes, WaveDmgRatioTimes,
             WaveAnimation)
RECORD_THERE(WaveInfo, Id, Wave)
RECORD_THERE(EnemySpawnerBean, Id, Num)
REFERENCE(EnemySpawnerBean, Id, TbActorBaseInfo)
RECORD_THERE(SpawnOnceBean, SpawnTime, BornPoint, BornRadius, Enemys)
RECORD_THERE(WaveDetail, Waveid, WaveData)
RECORD_THERE(WaveDetailData, Id, Wave)
}  // namespace Config

namespace Tables {
decltype(TbWaveInfo) TbWaveInfo{"battle_stage_tbwaveinfo"};
decltype(TbWaveDetailData) TbWaveDetailData{"battle_stage_tbwavedetaildata"};
}  // namespace Tables
