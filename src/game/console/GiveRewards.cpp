// Script steps that give the player items and progress without playing for them.
#include "framework/Script.h"
#include "game/common/GameEvents.h"
#include "game/common/ShowRewards.h"
#include "game/config/AttributeType.h"
#include "game/config/GlobalConfig.h"
#include "game/config/Item.h"
#include "game/config/ResType.h"
#include "game/console/OpenProfile.h"
#include "game/player/BagData.h"
#include "game/player/GameUnlockData.h"
#include "game/player/ResData.h"
#include "game/player/SkinData.h"
#include "game/player/TowerUpgradeData.h"

// give 1000018 20 21300410 1: items and how many of each, shown in the reward window
SCRIPT_VERB(give, args) {
  OpenProfile();
  std::vector<ItemReward> rewards;
  while (!args.IsEmpty()) {
    int item = args.Next<int>();
    if (!Tables::TbItemBaseInfo.GetOrDefault(item)) FailStep("there is no item {}", item);
    rewards.push_back({item, args.Next<int>()});
  }
  ShowRewardPanel(Bag().GetRewards(rewards), "");
  co_return;
}

// owns 1000003 390: exactly so many of a resource
SCRIPT_CONDITION(owns, args) {
  const int item = args.Next<int>(), owned = Resources().GetRes(item), wanted = args.Next<int>();
  args.found = fmt::format("the player has {}", owned);
  return owned == wanted;
}

// empty: sets all resources to 0
SCRIPT_VERB(empty, ) {
  OpenProfile();
  for (int type = 1; type < static_cast<int>(ResType::All); type++) Resources().ClearRes(static_cast<ResType>(type));
  co_return;
}

// unlock remakeSystem petSystem: features, as if their stage had been won
SCRIPT_VERB(unlock, args) {
  OpenProfile();
  while (!args.IsEmpty()) {
    const auto* config = GameUnlockData::GetUnlockConfig(args.Next(), FeatureLockPhaseType::Usability);
    if (config) Unlocks().unlockedPhaseIDs.push_back(config->PhaseID);
  }
  co_return;
}

// wear 21500340 24200110 1300003: creates and puts on equipment, and skins of the hero
SCRIPT_VERB(wear, args) {
  OpenProfile();
  while (!args.IsEmpty()) {
    int item = args.Next<int>();
    const Config::ItemBaseTypeInfo* look = Tables::TbItemBaseTypeInfo.GetOrDefault(item);
    if (look && look->ItemType == ItemType::Skin) {
      Skins().UnlockSkin(item, false);
      Skins().SaveSkin(ItemType::Skin, item);
      OnSkinChange.Send();
    } else {
      Bag().EquipItem(Bag().CreateEquipByItemId(item, ItemSource::Default));
    }
  }
  co_return;
}

// train 20 12: raises everything worn to level 20, and the upgrades of all towers to 12
SCRIPT_VERB(train, args) {
  OpenProfile();
  const int level = args.Next<int>(), nails = args.Next<int>();
  for (ItemData* item : Bag().GetAllEquippedItems())
    if (auto* equip = dynamic_cast<EquipData*>(item)) {
      equip->lv = std::min(level, equip->GetMaxLevel());
      equip->breakLv = (equip->lv - 1) / 10;
    }
  for (const AttributeType attribute : {AttributeType::atk, AttributeType::hp})
    while (TowerUpgrades().GetAttrLevel(attribute) < nails) TowerUpgrades().UpgradeAttrLevel(attribute);
  co_return;
}

// expect owned 14: pieces of equipment, whichever slot they are for
SCRIPT_CONDITION(owned, args) { return std::ssize(Bag().equipDataList) == args.Next<int>(); }
