#include "game/player/PlayerFeatureData.h"

#include "game/config/Shop.h"

float PlayerFeatureData::GetFeatureValue(const std::string& featureId) {
  const Config::VipFeature* row = Tables::TbVipFeature.GetOrDefault(featureId);
  return row ? row->Param : 0;
}
void PlayerFeatureData::AddFeature(const std::string& featureId, const std::string& source) {
  ActiveFeatures[featureId] = source;
  SaveData();
}
void PlayerFeatureData::RemoveFeature(const std::string& featureId) {
  if (ActiveFeatures.Erase(featureId)) SaveData();
}
