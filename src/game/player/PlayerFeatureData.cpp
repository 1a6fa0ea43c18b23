#include "game/player/PlayerFeatureData.h"

#include "game/config/Shop.h"
#include "game/player/MonthlyCardData.h"

float PlayerFeatureData::GetFeatureValue(const std::string& featureId) {
  const Config::VipFeature* row = Tables::TbVipFeature.GetOrDefault(featureId);
  return row ? row->Param : 0;
}
bool PlayerFeatureData::HasFreeMonthlyCard(const MonthlyCardData* monthlyCardData) {
  return monthlyCardData && monthlyCardData->IsCardActive(1);
}
void PlayerFeatureData::AddFeature(const std::string& featureId, const std::string& source) {
  ActiveFeatures[featureId] = source;
  SaveData();
}
void PlayerFeatureData::RemoveFeature(const std::string& featureId) {
  if (ActiveFeatures.Erase(featureId)) SaveData();
}
