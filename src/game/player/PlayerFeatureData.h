#pragma once
// Features that a monthly card grants while it is active: more energy, faster hatching.
#include "game/save/GameDataBase.h"

class MonthlyCardData;

class PlayerFeatureData : public GameDataBase {
 public:
  OrderedMap<std::string, std::string> ActiveFeatures;  // id of the card that granted it, by feature

  bool HasFeature(const std::string& featureId) const { return ActiveFeatures.Contains(featureId); }
  static float GetFeatureValue(const std::string& featureId);  // also of a feature that the player does not have
  static bool HasFreeMonthlyCard(const MonthlyCardData* monthlyCardData);  // false for null
  void AddFeature(const std::string& featureId, const std::string& source);
  void RemoveFeature(const std::string& featureId);

  using RecordBase = GameDataBase;
  RECORD_DECLARE()
};

PlayerFeatureData& PlayerFeatures();  // of the current profile
