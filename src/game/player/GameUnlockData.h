#pragma once
// Which features of the game are open, which of them the player has not seen yet, and which wait for their pop-up.
//
// A feature is known by its key ("petSystem", "chapter_2") and has up to two phases in TbUnlockConfig: one from which
// it can be seen and one from which it can be used. Where the table has none, it always can. What is unlocked stays so,
// except with a lock of type VipFeature: that closes again when the player loses the VIP feature.
#include <functional>
#include <optional>

#include "game/common/StageInfo.h"
#include "game/save/GameDataBase.h"

enum class FeatureLockPhaseType;
enum class FeatureLockType;

ENUM(FeatureState, Hidden = 0, VisibleLocked = 1, Available = 2)

namespace Config {
struct UnlockConfig;
}

class GameUnlockData : public GameDataBase {
 public:
  std::vector<std::string> unlockedPhaseIDs;  // in the order unlocked
  std::vector<std::string> newFeatureList;    // features with a marker
  std::vector<std::string> _featuresToShowUnlockPopup;

  void InitUnlockData();

  bool IsUseUnlock(std::string_view featureKey);
  bool IsVisibleUnlock(std::string_view featureKey);
  FeatureState GetFeatureState(std::string_view featureKey);
  // Why it cannot be used yet; "" when there is nothing to say. Only for locked features: others may have a text, too.
  std::string GetLockString(std::string_view featureKey);

  // The row that decides whether the feature can be used, or for any other type whether it can be seen; null for none.
  static const Config::UnlockConfig* GetUnlockConfig(std::string_view featureKey, FeatureLockPhaseType phaseType);
  static bool IsMetCondition(const Config::UnlockConfig& config);

  // Progress that may have unlocked something.
  void CheckUnlockByStage();
  void CheckUnlockByTalent();
  void CheckUnlockByStageStar();
  void CheckUnlockByEnterStage(const StageInfo& stage);
  void Open(std::string_view featureKey);  // before its time

  bool IsNewFeature(std::string_view featureKey) const;
  void SetFeatureOld(std::string_view featureKey);
  std::optional<std::vector<std::string>> GetAndClearFeaturesForPopup();  // none when nothing is pending

  // Of a feature that is visible after one stage and usable after another: stages still to win, and all in between.
  std::pair<int, int> GetLeftStageCountForUnlock(std::string_view featureKey);
  // Of a feature that waits for stars: those the player has, and those it needs.
  static std::pair<int, int> GetStarForUnlock(std::string_view featureKey);

  using RecordBase = GameDataBase;
  RECORD_DECLARE()

 private:
  using Condition = std::function<bool(const Config::UnlockConfig&)>;
  void UnlockAll(FeatureLockType type, const Condition& isMet);
  void Unlock(const Config::UnlockConfig& config);
  bool IsUnlocked(const Config::UnlockConfig& config) const;

  bool isInit = false;
};

GameUnlockData& Unlocks();  // of the current profile
