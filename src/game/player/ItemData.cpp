#include "game/player/ItemData.h"

#include "game/player/PetData.h"

std::unique_ptr<ItemData> ItemData::CreateItemData(int id, int refItemId, ItemSource source) {
  const Config::ItemBaseInfo* row = Tables::TbItemBaseInfo.GetOrDefault(refItemId);
  if (!row) return nullptr;
  bool isPet = row->ItemBaseType_Ref && row->ItemBaseType_Ref->EquipType == EquipType::Pet;
  if (isPet) return PetData::CreatePetData(id, *row, source);
  return EquipData::CreateEquipData(id, *row, source);
}

bool ItemData::IsKnown() const { return Tables::TbItemBaseInfo.GetOrDefault(refItemId); }
const Config::ItemBaseInfo& ItemData::GetItemBaseInfo() const {
  static const Config::ItemBaseInfo Blank;
  const Config::ItemBaseInfo* row = Tables::TbItemBaseInfo.GetOrDefault(refItemId);
  return row ? *row : Blank;
}
const Config::ItemBaseTypeInfo& ItemData::GetItemBaseTypeInfo() const {
  static const Config::ItemBaseTypeInfo Blank;
  const Config::ItemBaseTypeInfo* row = GetItemBaseInfo().ItemBaseType_Ref;
  return row ? *row : Blank;
}
