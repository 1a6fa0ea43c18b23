#include "game/player/GameUnlockData.h"

#include "base/Contains.h"
#include "base/Format.h"
#include "base/Json.h"
#include "framework/Localization.h"
#include "game/config/GlobalConfig.h"
#include "game/config/Growth.h"
#include "game/player/IsKnown.h"
#include "game/player/PlayerFeatureData.h"
#include "game/player/StageData.h"
#include "game/player/TalentData.h"

namespace {
// What `LockParam` holds, by type of lock; stages are read by ReadStage.
struct TalentUnlockData {
  int talentGridId = 0;
  RECORD(TalentUnlockData, talentGridId)
};
struct StarUnlockData {
  int star = 0;
  RECORD(StarUnlockData, star)
};
struct VipFeatureUnlockData {
  std::string VipFeatureKey;
  std::string PackageName;  // localisation key of what grants the feature
  RECORD(VipFeatureUnlockData, VipFeatureKey, PackageName)

  bool IsOwned() const { return !VipFeatureKey.empty() && PlayerFeatures().HasFeature(VipFeatureKey); }
};

template <class T>
T ParamOf(const Config::UnlockConfig& config) {  // throws when it cannot be read
  return FromJson<T>(Json::Parse(config.UnlockData.LockParam));
}
StageInfo StageOf(const Config::UnlockConfig& config) { return ReadStage(config.UnlockData.LockParam); }

void LogUnreadable(const Config::UnlockConfig& config, const std::exception& error) {
  if (config.UnlockData.LockType == FeatureLockType::VipFeature)
    Log::Error("VipFeature LockParam解析失败: {}, {}", config.UnlockData.LockParam, error.what());
  else
    Log::Error("{}{}", error.what(), config.UnlockData.LockParam);
}

bool HasVipFeature(const Config::UnlockConfig& config) try {
  return config.UnlockData.LockType == FeatureLockType::VipFeature && ParamOf<VipFeatureUnlockData>(config).IsOwned();
} catch (const std::exception&) {  // windows ask all the time: GetLockString logs it
  return false;
}

std::string LockTextOf(const Config::UnlockConfig& config) {
  switch (config.UnlockData.LockType) {
    case FeatureLockType::StageUnlock:
    case FeatureLockType::EnterStage: {
      StageInfo stage = StageOf(config);
      std::string stageNo = std::to_string(stage.StageNo);
      if (stage.StageType != StageType::Normal)  // else it would name a stage that may be won already
        stageNo += " " + Localization::GetString("StageType:" + std::string(EnumName(stage.StageType)));
      return FormatText(Localization::GetString("UIQuickTips:StageLockTip"), stage.ChapterNo, stageNo);
    }
    case FeatureLockType::TalentUnlock: {
      const auto& grid = Tables::TbTalentGridInfo.Get(ParamOf<TalentUnlockData>(config).talentGridId);
      return FormatText(Localization::GetString("UIQuickTips:TalentLockTip"),
                        Localization::GetString(grid.TalentGridName));
    }
    case FeatureLockType::VipFeature: {
      auto feature = ParamOf<VipFeatureUnlockData>(config);
      if (feature.VipFeatureKey.empty() || feature.IsOwned()) return "";
      return FormatText(Localization::GetString("UIQuickTips:VipLockTip"),
                        Localization::GetString(feature.PackageName));
    }
    default:
      return "";
  }
}
}  // namespace

// ---- Questions

const Config::UnlockConfig* GameUnlockData::GetUnlockConfig(std::string_view featureKey,
                                                            FeatureLockPhaseType phaseType) {
  bool isForUse = phaseType == FeatureLockPhaseType::Usability;
  for (const auto& config : Tables::TbUnlockConfig.DataList())
    if (config.FeatureKey == featureKey && (config.PhaseType == FeatureLockPhaseType::Usability) == isForUse)
      return &config;
  return nullptr;
}

bool GameUnlockData::IsMetCondition(const Config::UnlockConfig& config) try {
  switch (config.UnlockData.LockType) {
    case FeatureLockType::DefaultUnlock:
      return true;
    case FeatureLockType::StageUnlock:
      return Stages().IsWon(StageOf(config));
    case FeatureLockType::TalentUnlock:
      return Talents().IsCompleteGrid(ParamOf<TalentUnlockData>(config).talentGridId);
    case FeatureLockType::VipFeature:
      return ParamOf<VipFeatureUnlockData>(config).IsOwned();
    case FeatureLockType::StarUnlock:
      return Stages().GetTotalStageStarCount() >= ParamOf<StarUnlockData>(config).star;
    default:
      return false;
  }
} catch (const std::exception& e) {
  LogUnreadable(config, e);
  return false;
}

bool GameUnlockData::IsUseUnlock(std::string_view featureKey) {
  InitUnlockData();
  const auto* config = GetUnlockConfig(featureKey, FeatureLockPhaseType::Usability);
  if (!config || IsUnlocked(*config)) return true;
  if (config->UnlockData.LockType != FeatureLockType::DefaultUnlock) return HasVipFeature(*config);
  Unlock(*config);
  return true;
}

bool GameUnlockData::IsVisibleUnlock(std::string_view featureKey) {
  InitUnlockData();
  const auto* config = GetUnlockConfig(featureKey, FeatureLockPhaseType::Visibility);
  return !config || IsUnlocked(*config) || HasVipFeature(*config);
}

FeatureState GameUnlockData::GetFeatureState(std::string_view featureKey) {
  if (IsUseUnlock(featureKey)) return FeatureState::Available;
  return IsVisibleUnlock(featureKey) ? FeatureState::VisibleLocked : FeatureState::Hidden;
}

std::string GameUnlockData::GetLockString(std::string_view featureKey) {
  InitUnlockData();
  const auto* config = GetUnlockConfig(featureKey, FeatureLockPhaseType::Usability);
  if (!config) return "";
  try {
    return LockTextOf(*config);
  } catch (const std::exception& e) {
    LogUnreadable(*config, e);
    return "";
  }
}

std::pair<int, int> GameUnlockData::GetLeftStageCountForUnlock(std::string_view featureKey) try {
  if (GetFeatureState(featureKey) != FeatureState::VisibleLocked) return {0, 0};
  const auto* visible = GetUnlockConfig(featureKey, FeatureLockPhaseType::Visibility);
  const auto* usable = GetUnlockConfig(featureKey, FeatureLockPhaseType::Usability);
  for (const auto* config : {visible, usable})
    if (!config || config->UnlockData.LockType != FeatureLockType::StageUnlock) return {0, 0};
  return {StageData::GetNormalStageCount(Stages().LastFinishNormalStageInfo, StageOf(*usable)),
          StageData::GetNormalStageCount(StageOf(*visible), StageOf(*usable)) + 1};
} catch (const std::exception&) {
  return {0, 0};
}
std::pair<int, int> GameUnlockData::GetStarForUnlock(std::string_view featureKey) try {
  const auto* config = GetUnlockConfig(featureKey, FeatureLockPhaseType::Usability);
  if (!config) return {0, 0};
  return {Stages().GetTotalStageStarCount(), ParamOf<StarUnlockData>(*config).star};
} catch (const std::exception&) {
  return {0, 0};
}

// ---- Unlocking

void GameUnlockData::InitUnlockData() {
  if (std::exchange(isInit, true)) return;
  for (const std::string& phase : unlockedPhaseIDs) IsKnown(Tables::TbUnlockConfig, phase);
  CheckUnlockByStage();
  CheckUnlockByTalent();
  CheckUnlockByStageStar();
  // Daily tasks ask for salvaging and re-rolls, which an older game opened after them.
  if (IsUseUnlock("taskSystem")) Open("remakeSystem");
}

void GameUnlockData::CheckUnlockByStage() { UnlockAll(FeatureLockType::StageUnlock, IsMetCondition); }
void GameUnlockData::CheckUnlockByTalent() { UnlockAll(FeatureLockType::TalentUnlock, IsMetCondition); }
void GameUnlockData::CheckUnlockByStageStar() { UnlockAll(FeatureLockType::StarUnlock, IsMetCondition); }
void GameUnlockData::CheckUnlockByEnterStage(const StageInfo& stage) {
  UnlockAll(FeatureLockType::EnterStage, [&](const Config::UnlockConfig& config) {
    bool isIt = false;
    Guarded(config.PhaseID, [&] { isIt = StageOf(config) == stage; });
    return isIt;
  });
}

void GameUnlockData::Open(std::string_view featureKey) {
  const auto* config = GetUnlockConfig(featureKey, FeatureLockPhaseType::Usability);
  if (!config || IsUnlocked(*config)) return;
  Unlock(*config);
  SaveData();
}

void GameUnlockData::UnlockAll(FeatureLockType type, const Condition& isMet) {
  bool hasUnlocked = false;
  for (const auto& config : Tables::TbUnlockConfig.DataList()) {
    if (config.UnlockData.LockType != type || IsUnlocked(config) || !isMet(config)) continue;
    Unlock(config);
    hasUnlocked = true;
  }
  if (hasUnlocked) SaveData();
}

void GameUnlockData::Unlock(const Config::UnlockConfig& config) {
  unlockedPhaseIDs.push_back(config.PhaseID);
  if (config.PhaseType != FeatureLockPhaseType::Usability) return;
  auto addTo = [&](std::vector<std::string>& features) {
    if (!Contains(features, config.FeatureKey)) features.push_back(config.FeatureKey);
  };
  addTo(newFeatureList);
  if (config.IsShowUnlockInfo) addTo(_featuresToShowUnlockPopup);
}

bool GameUnlockData::IsUnlocked(const Config::UnlockConfig& config) const {
  return Contains(unlockedPhaseIDs, config.PhaseID);
}

// ---- What the player has seen

bool GameUnlockData::IsNewFeature(std::string_view featureKey) const { return Contains(newFeatureList, featureKey); }
void GameUnlockData::SetFeatureOld(std::string_view featureKey) {
  if (std::erase(newFeatureList, featureKey)) SaveData();
}

// Not saved by itself: when the game ends before the next save, the player is shown them again.
std::optional<std::vector<std::string>> GameUnlockData::GetAndClearFeaturesForPopup() {
  auto features = std::exchange(_featuresToShowUnlockPopup, {});
  // An older game may have listed features that have nothing to show now, and would block the others.
  std::erase_if(features, [](const auto& key) {
    const auto* config = GetUnlockConfig(key, FeatureLockPhaseType::Usability);
    return !config || !config->IsShowUnlockInfo;
  });
  return features.empty() ? std::nullopt : std::optional(features);
}
