#include "game/config/SecretRealm.h"

#include "game/config/Item.h"
#include "game/config/Wave.h"

namespace Config {
RECORD_DEFINE(SecretStageInfo, Chapter, ItemDropPool, UpItems, StageName, StageIco, StageTrapName)
REFERENCE(SecretStageInfo, ItemDropPool, TbItemDropPool)
REFERENCE(SecretStageInfo, UpItems, TbItemBaseTypeInfo)
RECORD_DEFINE(SecretStageDifficulty, Chapter, Id, WaveInfo, WaveDetail, StageSceneName, DefaultGold, ItemDropRankList,
              MaxCampLevel, HpTimes, DmgRatioTimes)
REFERENCE(SecretStageDifficulty, WaveInfo, TbWaveInfo)
REFERENCE(SecretStageDifficulty, WaveDetail, TbWaveDetailData)
RECORD_DEFINE(SecretStageStar, Chapter, Id, NormalDropPool, UpDropPool, UpItems, UpRate, NormalDropTime, BossDropCount,
              BossDropRule, ResDropTimes, BossResDropCount, DropNumberTimes, ShowDropRate, ShowRareRate)
REFERENCE(SecretStageStar, NormalDropPool, TbItemDropPool)
REFERENCE(SecretStageStar, UpDropPool, TbItemDropPool)
REFERENCE(SecretStageStar, UpItems, TbItemBaseTypeInfo)
}  // namespace Config

namespace Tables {
decltype(TbSecretStageInfo) TbSecretStageInfo{"battle_stage_secret_tbsecretstageinfo"};
decltype(TbSecretStageDifficulty) TbSecretStageDifficulty{"battle_stage_secret_tbsecretstagedifficulty"};
decltype(TbSecretStageStar) TbSecretStageStar{"battle_stage_secret_tbsecretstagestar"};
}  // namespace Tables
