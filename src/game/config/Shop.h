#pragma once
// Everything the shop sells or gives.
#include "game/config/Item.h"
#include "game/config/Table.h"

ENUM(ProductType, Consume = 1, NonConsume = 2)

namespace Config {
struct RewardVideoInfo;
struct VipFeature;

struct IapProduct {
  std::string ProductId;
  float Price = 0;  // yuan
  Unread<std::string> Title;
  Unread<std::string> Description;
  Unread<::ProductType> ProductType;  // PurchaseData tells what can be bought again
  Unread<std::string> MiniGameProductId;
  Unread<float> MiniGamePrice;
  RECORD_DECLARE()
};

struct OpeningPackageTemplate {
  int Id = 0;
  std::optional<std::string> ProductId;
  std::vector<RewardBean> Day1;  // counted from PlayerFirstInitTime, not from the purchase
  std::vector<RewardBean> Day2;
  std::vector<RewardBean> Day3;
  std::string ItemColor;
  std::string PackageName;  // as it is shown
  const IapProduct* ProductId_Ref = nullptr;
  RECORD_DECLARE()
};

struct OtherPurchase {
  std::string ProductId;
  std::vector<RewardBean> RewardResList;
  const IapProduct* ProductId_Ref = nullptr;
  RECORD_DECLARE()
};

struct PackageActivity {
  std::string Mode;  // "endless" or "tower"
  int Id = 0;
  std::optional<std::string> RewardVideoKey;  // watched instead of paying; a gift with neither is free
  std::optional<std::string> ProductId;
  Unread<std::string> SuperValue;
  std::vector<RewardBean> FeatureRewards;
  std::vector<std::string> VipFeature;  // for the rest of the season
  int Limit = 0;                        // times; 0 for no limit
  std::string Name;
  Unread<std::string> Source;
  const RewardVideoInfo* RewardVideoKey_Ref = nullptr;
  const IapProduct* ProductId_Ref = nullptr;
  std::vector<const Config::VipFeature*> VipFeature_Ref;
  RECORD_DECLARE()
};

struct PackageBreakthough {
  int Id = 0;
  std::string ProductId;
  std::string SuperValue;  // as it is shown
  std::vector<RewardBean> RewardResList;
  std::string StageStart;  // offered when this one is won
  int Limit = 0;           // times; -1 for no limit
  std::string PackageName;
  Unread<std::string> Icon;
  std::string BgColor;
  Unread<std::string> IconBgColor;
  std::string DownBgColor;
  std::string DownFigureColor;
  std::string BubbleImgColor;
  std::string ButtonColor;
  const IapProduct* ProductId_Ref = nullptr;
  RECORD_DECLARE()
};

struct PackageChapter {
  int Id = 0;
  std::string ProductId;
  std::string SuperValue;  // as it is shown
  std::string StageStart;  // offered when this one is won
  std::vector<RewardBean> RewardResList;
  std::vector<RewardBean> RewardEquipList;
  int RewardEquipRank = 0;  // shown beside the equipment
  std::string PackageName;
  Unread<std::string> Icon;
  std::string BgColor;
  Unread<std::string> IconBgColor;
  std::string DownBgColor;
  std::string DownFigureColor;
  std::string BubbleImgColor;
  std::string ButtonColor;
  const IapProduct* ProductId_Ref = nullptr;
  RECORD_DECLARE()
};

// As PackageBreakthough, but it waits for no stage.
struct PackageReformRes {
  int Id = 0;
  std::string ProductId;
  std::string SuperValue;
  std::vector<RewardBean> RewardResList;
  Unread<std::string> StageStart;
  int Limit = 0;
  std::string PackageName;
  Unread<std::string> Icon;
  std::string BgColor;
  Unread<std::string> IconBgColor;
  std::string DownBgColor;
  std::string DownFigureColor;
  std::string BubbleImgColor;
  std::string ButtonColor;
  const IapProduct* ProductId_Ref = nullptr;
  RECORD_DECLARE()
};

struct PackageStarter {
  int Id = 0;
  std::string ProductId;
  std::string SuperValue;  // as it is shown
  std::vector<RewardBean> RewardList;
  const IapProduct* ProductId_Ref = nullptr;
  RECORD_DECLARE()
};

struct ResDailyDeal {
  int Id = 0;
  std::string RewardVideoKey;
  bool IsSimple = false;  // one reward; otherwise a basket of five
  std::optional<RewardBean> SimpleExchange;
  std::vector<RewardBean> MultiExchange;
  std::string ExchangeName;
  std::string Icon;
  std::string BgImg;
  const RewardVideoInfo* RewardVideoKey_Ref = nullptr;
  RECORD_DECLARE()
};

struct ResExchange {
  int Id = 0;
  RewardBean ExchangeFrom;
  RewardBean ExchangeTo;
  std::string ExchangeName;
  std::string Icon;
  std::string BgImg;
  std::optional<int> RequireRemoveAd;  // 1: only with ad removal bought, 2: only without
  RECORD_DECLARE()
};

struct ResPurchase {
  int Id = 0;
  std::string ProductId;
  RewardBean BaseItem;
  RewardBean ExtraItem;  // on top
  std::string PackageName;
  std::string Icon;
  const IapProduct* ProductId_Ref = nullptr;
  RECORD_DECLARE()
};

struct RewardVideoInfo {
  std::string RewardVideoKey;
  std::string BtnTextKey;
  int IntervalHour = 0;  // until the next one
  int DayCount = 0;      // a day; 0 for no limit
  RECORD_DECLARE()
};

struct VipFeature {
  std::string Id;
  std::string Desc;
  float Param = 0;  // how much of it, where that is a number
  RECORD_DECLARE()
};
}  // namespace Config

namespace Tables {
extern MultiKeyTable<&Config::PackageActivity::Mode, &Config::PackageActivity::Id> TbPackageActivity;
extern MapTable<&Config::IapProduct::ProductId> TbIapProduct;
extern MapTable<&Config::OpeningPackageTemplate::Id> TbOpeningPackageTemplate;
extern MapTable<&Config::OtherPurchase::ProductId> TbOtherPurchase;
extern MapTable<&Config::PackageBreakthough::Id> TbPackageBreakthough;
extern MapTable<&Config::PackageChapter::Id> TbPackageChapter;
extern MapTable<&Config::PackageReformRes::Id> TbPackageReformRes;
extern MapTable<&Config::PackageStarter::Id> TbPackageStarter;
extern MapTable<&Config::ResDailyDeal::Id> TbResDailyDeal;
extern MapTable<&Config::ResExchange::Id> TbResExchange;
extern MapTable<&Config::ResPurchase::Id> TbResPurchase;
extern MapTable<&Config::RewardVideoInfo::RewardVideoKey> TbRewardVideoInfo;
extern MapTable<&Config::VipFeature::Id> TbVipFeature;
}  // namespace Tables
