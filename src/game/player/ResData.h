#pragma once
// The player's wallet: amounts of every resource, and how much of each was ever gained and spent. Every change that
// goes through here sends GameResChangeEvent, then GameResChangeEventByType.
//
// A resource has two names, its ResType and its item id; a type that has no row in TbResMap reads 0 and is never
// changed.
#include "base/DateTime.h"
#include "game/common/ItemReward.h"
#include "game/player/ItemData.h"
#include "game/save/GameDataBase.h"

enum class ResType;

class ResData : public GameDataBase {
 public:
  OwnedList<ItemData> resDataList;                      // in the order in which each was first gained
  OrderedMap<ResType, int> resConsumeDict, resGetDict;  // since the profile began
  bool isInit = false;                                  // the starting amounts were given
  DateTime lastAutoFillDate;                            // of the last daily refill, in the game's fixed zone

  void CheckInitRes();
  void CheckResAutoFill();

  int GetRes(ResType resType) const { return GetRes(GetItemId(resType)); }
  int GetRes(int resId) const;
  void AddRes(ResType resType, int count);
  void UseRes(ResType resType, int count);  // leaves a debt when there is less: ask GetRes first
  bool Pay(ResType resType, int count);     // false, and takes nothing, when there is less
  void ClearRes(ResType resType) { UseRes(resType, GetRes(resType)); }
  void SaveResToBag(const OrderedMap<int, int>& counts);  // by item id
  void SaveResToBag(const std::vector<ItemReward>& rewards);

  ItemData* GetItemData(ResType resType);  // null when it was never gained
  std::vector<ItemData*> GetResInBag();    // what the resource bag shows

  static int GetItemId(ResType resType);  // 0 when there is none
  static ResType GetResType(int itemId);  // None when it is no resource
  static std::string GetResIcon(ResType resType);

  using RecordBase = GameDataBase;
  static constexpr SavedAs Saved[] = {{"lastAutoFillDate", "ladV2"}};
  RECORD_DECLARE()

 private:
  ItemData* Find(int itemId);
  void Add(int itemId, int count, ResType resType);
  void SaveAndNotify(ResType resType);
};

ResData& Resources();  // of the current profile
