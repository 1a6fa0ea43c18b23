#include "game/player/CheckProfile.h"

#include <set>

#include "base/File.h"
#include "base/Json.h"
#include "game/config/Affix.h"
#include "game/config/Gacha.h"
#include "game/config/Growth.h"
#include "game/config/Item.h"
#include "game/config/Pass.h"
#include "game/config/Shop.h"
#include "game/config/Stage.h"
#include "game/player/DataObjects.h"
#include "game/save/SaveFile.h"

namespace {
class Checker {
 public:
  std::vector<std::string> faults;

  void Run(const std::string& folder, const std::string& userId) {
    Json document = Json::Parse(SaveFile::Decode(File::Read(FindFile(folder)), userId));
    if (!document.As<Json::Object>()) throw std::runtime_error("the save is not a JSON object");
    data.EachObject([&](auto& object, const char* key) { ReadObject(object, key, document[std::string_view(key)]); });
    CheckItems();
    CheckNests();
    CheckCollections();
    CheckStages();
  }

  template <class... A>
  void Report(fmt::format_string<A...> text, A&&... a) {
    faults.push_back(fmt::format(text, std::forward<A>(a)...));
  }

 private:
  static std::string FindFile(const std::string& folder) {
    // A game that was killed while it saved may have left only the last two.
    for (const char* name : {"/GameSave.dat", "/GameSave.json", "/GameSave.next", "/GameSave.old"})
      if (File::Exists(folder + name)) return folder + name;
    throw std::runtime_error("there is no save in " + folder);
  }

  template <class T>
  void ReadObject(T& object, const char* key, const Json& json) {
    if (json.IsNull()) return;  // added to the game after this profile was written
    if (json.Get("DataKey", "") != key) Report("{}: its DataKey is '{}'", key, json.Get("DataKey", ""));
    try {
      object = FromJson<T>(json);
    } catch (const std::exception& e) {
      Report("{}: {}", key, e.what());
    }
  }

  template <class Table, class Key>
  void Need(Table& table, const Key& key, std::string_view where) {
    if (!table.GetOrDefault(key)) Report("{}: {} is not in {}", where, WriteText(key), table.File());
  }

  void CheckItem(const ItemData& item, const char* where) {
    Need(Tables::TbItemBaseInfo, item.refItemId, where);
    if (!ids.insert(item.itemId).second) Report("{}: two items have the id {}", where, item.itemId);
  }
  void CheckEquip(const BaseEquipData& item, const char* where) {
    CheckItem(item, where);
    if (item.itemId <= 0 || item.itemId > data.bagData.itemGenerateId)
      Report("{}: the id {} is not between 1 and the last one given, {}", where, item.itemId,
             data.bagData.itemGenerateId);
    for (const auto* list : {&item.fixedAffixes, &item.randomAffixes})
      for (const AffixEntry& affix : *list) Need(Tables::TbAffixBaseInfo, affix.name, where);
    if (item.randomAffixes.size() != item.randomPools.size())
      Report("{}: item {} has {} random affixes from {} pools", where, item.itemId, item.randomAffixes.size(),
             item.randomPools.size());
  }
  void CheckItems() {
    for (const EquipData& item : data.bagData.equipDataList) CheckEquip(item, "bag: equipment");
    for (const PetData& pet : data.bagData.petDataList) CheckEquip(pet, "bag: pets");
    for (auto& [slot, id] : data.bagData.EquippedItems)
      if (id != 0 && !ids.contains(id)) Report("bag: {} is worn as {} but not owned", id, EnumName(slot));
    ids.clear();
    for (const ItemData& item : data.resData.resDataList) CheckItem(item, "res");
  }
  void CheckNests() {
    for (auto& [number, nest] : data.bagData.nestDataDict) {
      const int egg = nest.eggId;
      bool isThere = egg == 0 || data.bagData.petDataList.FindIf([&](const PetData& pet) { return pet.itemId == egg; });
      if (!isThere) Report("bag: nest {} holds the egg {}, which is not owned", number, egg);
    }
  }

  void CheckCollections() {
    for (int id : data.skinData.unlockSkinList) Need(Tables::TbItemBaseInfo, id, "skin");
    for (int id : data.talentData.boughtTalentList) Need(Tables::TbTalentBaseInfo, id, "talent");
    for (auto& [key, pool] : data.gachaData.gachaPool) Need(Tables::TbGachaPoolBase, key, "gacha");
    for (auto& [key, type] : data.gachaData.gachaPoolType) Need(Tables::TbGachaPoolType, key, "gacha");
    for (auto& [key, pool] : data.gachaData.exchangePoolData) Need(Tables::TbGachaExchangeBase, key, "gacha");
    for (const auto& card : data.monthlyCardData.ActiveCards)
      Need(Tables::TbMonthlyCardTemplate, card.CardTemplateId, "monthly");
    for (auto& [feature, source] : data.playerFeatureData.ActiveFeatures)
      Need(Tables::TbVipFeature, feature, "vipFeature");
  }
  void CheckStages() {
    std::set<int> known;
    for (const Config::StageData& row : Tables::TbStageData.DataList())
      known.insert(StageInfo{row.Chapter, row.Id, row.StageType}.GetHashCode());
    for (auto& [key, status] : data.stageData.stageStatusDict)
      if (!known.contains(key)) Report("stage: there is no stage {}", key);
  }

  DataObjects data;
  std::set<int> ids;
};
}  // namespace

std::vector<std::string> CheckProfile(const std::string& folder, const std::string& userId) {
  Checker checker;
  try {
    checker.Run(folder, userId);
  } catch (const std::exception& e) {
    checker.Report("{}", e.what());
  }
  return checker.faults;
}
