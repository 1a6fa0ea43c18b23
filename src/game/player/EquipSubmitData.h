#pragma once
// A worn item as other players see it behind a leaderboard entry: names and numbers, looked up in the reader's own
// tables. Names from other players may have no row there, and show 0 then.
#include "base/Json.h"
#include "game/player/BagData.h"

struct EquipSubmitData {
  std::string equipName;  // the item's EquipName, which is its config item id as text
  int level = 0, breakLevel = 0;
  std::vector<std::string> fixedAffixData, randomAffixData;
  std::vector<std::vector<float>> fixedAffixValues, randomAffixValues;  // in the order of the names
  std::string mainAffix;                                                // of a pet

  static EquipSubmitData CreateFromEquipData(const BaseEquipData& equipData);
  // Reads data of another player, whose game may have been tampered with: clamps levels and lists to what a window can
  // show, and gives each affix name a list of values. Throws when it is no list of snapshots.
  static std::vector<EquipSubmitData> ReadOthers(const Json& equipData);
  static std::vector<EquipSubmitData> CreateFromEquippedItems(const OrderedMap<EquipType, int>& equippedItems,
                                                              BagData& bagData);

  const Config::ItemBaseInfo* GetItemBaseInfo() const;  // null when there is none
  int GetMainPropertyValue() const { return Stats().main; }
  float GetMainPropertyValue2() const { return Stats().second; }

  static constexpr SavedAs Saved[] = {{"equipName", "n"},          {"level", "l"},
                                      {"breakLevel", "b"},         {"fixedAffixData", "fa"},
                                      {"randomAffixData", "ra"},   {"fixedAffixValues", "fv"},
                                      {"randomAffixValues", "rv"}, {"mainAffix", "ma"}};
  RECORD_DECLARE()

 private:
  EquipStats Stats() const;
};
