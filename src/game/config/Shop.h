#pragma once
// Everything the shop sells or gives.
#include "game/config/Enums.h"
#include "game/config/Item.h"
#include "game/config/Table.h"

namespace Config {
struct RewardVideoInfo;
struct VipFeature;

struct IapProduct {
  std::string ProductId;  // product id
  float Price = 0;        // price of the product in yuan
  std::string Title;
  std::string Description;
  ::ProductType ProductType{};  // whether the product can be taken more than once (Consume) or only once (NonConsume)
  std::string MiniGameProductId;
  float MiniGamePrice = 0;
  RECORD_HERE()
};

struct OpeningPackageTemplate {
  int Id = 0;                            // opening package id
  std::optional<std::string> ProductId;  // product that buys the package
  std::vector<RewardBean> Day1;          // rewards of the first day after buying
  std::vector<RewardBean> Day2;          // rewards of the second day
  std::vector<RewardBean> Day3;          // rewards of the third day
  std::string ItemColor;                 // HTML colour text of the background of the package's day items
  std::string PackageName;
  const IapProduct* ProductId_Ref = nullptr;
  RECORD_HERE()
};

struct OtherPurchase {
  std::string ProductId;                  // product of the offer
  std::vector<RewardBean> RewardResList;  // rewards granted when the product is delivered
  const IapProduct* ProductId_Ref = nullptr;
  RECORD_HERE()
};

struct PackageActivity {
  std::string Mode;
  int Id = 0;
  std::optional<std::string>
      RewardVideoKey;  // rewarded-video slot (TbRewardVideoInfo) that takes the gift when the gift has no product
  std::optional<std::string> ProductId;  // product that buys the gift
  std::string SuperValue;
  std::vector<RewardBean> FeatureRewards;  // rewards of the gift, shown in the gift view
  std::vector<std::string> VipFeature;
  int Limit = 0;     // how often the gift can be taken
  std::string Name;  // localisation key of the gift's title
  std::string Source;
  const RewardVideoInfo* RewardVideoKey_Ref = nullptr;
  const IapProduct* ProductId_Ref = nullptr;
  std::vector<const Config::VipFeature*> VipFeature_Ref;
  RECORD_HERE()
};

struct PackageBreakthough {
  int Id = 0;                             // package id
  std::string ProductId;                  // product that buys the package
  std::string SuperValue;                 // value text shown on the package unchanged (not a localisation key)
  std::vector<RewardBean> RewardResList;  // rewards shown on the package and granted when the product is delivered
  std::string StageStart;                 // JSON config text naming a stage
  int Limit = 0;                          // how often the package can be bought
  std::string PackageName;                // localisation key of the package's name
  std::string Icon;
  std::string BgColor;  // HTML colour text of the package background
  std::string IconBgColor;
  std::string DownBgColor;      // HTML colour text of the lower background band
  std::string DownFigureColor;  // HTML colour text of the figure on the lower band
  std::string BubbleImgColor;   // HTML colour text of the bubble image
  std::string ButtonColor;      // HTML colour text of the buy button
  const IapProduct* ProductId_Ref = nullptr;
  RECORD_HERE()
};

struct PackageChapter {
  int Id = 0;                               // package id
  std::string ProductId;                    // product that buys the package
  std::string SuperValue;                   // value text shown on the package unchanged
  std::string StageStart;                   // JSON config text naming a stage, as in PackageBreakthough
  std::vector<RewardBean> RewardResList;    // resource rewards shown on the package
  std::vector<RewardBean> RewardEquipList;  // equipment rewards shown on the package
  int RewardEquipRank = 0;                  // rank shown in the equipment tip of the package's equipment rewards
  std::string PackageName;                  // localisation key of the package's name
  std::string Icon;
  std::string BgColor;  // HTML colour text of the package background
  std::string IconBgColor;
  std::string DownBgColor;      // HTML colour text of the lower background band
  std::string DownFigureColor;  // HTML colour text of the figure on the lower band
  std::string BubbleImgColor;   // HTML colour text of the bubble image
  std::string ButtonColor;      // HTML colour text of the buy button
  const IapProduct* ProductId_Ref = nullptr;
  RECORD_HERE()
};

struct PackageReformRes {
  int Id = 0;
  std::string ProductId;
  std::string SuperValue;
  std::vector<RewardBean> RewardResList;
  std::string StageStart;
  int Limit = 0;
  std::string PackageName;
  std::string Icon;
  std::string BgColor;
  std::string IconBgColor;
  std::string DownBgColor;
  std::string DownFigureColor;
  std::string BubbleImgColor;
  std::string ButtonColor;
  const IapProduct* ProductId_Ref = nullptr;
  RECORD_HERE()
};

struct PackageStarter {
  int Id = 0;                          // package id
  std::string ProductId;               // product that buys the starter package
  std::string SuperValue;              // value text shown on the widget unchanged
  std::vector<RewardBean> RewardList;  // rewards shown by the widget and granted when the product is delivered
  const IapProduct* ProductId_Ref = nullptr;
  RECORD_HERE()
};

struct ResDailyDeal {
  int Id = 0;                                // deal id
  std::string RewardVideoKey;                // rewarded-video slot (TbRewardVideoInfo) whose video takes the deal
  bool IsSimple = false;                     // one reward; otherwise a basket
  std::optional<RewardBean> SimpleExchange;  // reward of a simple deal, granted when its video is watched
  std::vector<RewardBean> MultiExchange;  // rewards of a multiple deal, with the same 1.5 bonus for remove-ads players
  std::string ExchangeName;               // localisation key of the deal's name (simple deal widget)
  std::string Icon;                       // sprite location of the deal's reward icon (simple deal widget)
  std::string BgImg;                      // sprite location of the deal's background (simple deal widget)
  const RewardVideoInfo* RewardVideoKey_Ref = nullptr;
  RECORD_HERE()
};

struct ResExchange {
  int Id = 0;                          // exchange id
  RewardBean ExchangeFrom;             // what the player pays
  RewardBean ExchangeTo;               // what the player gets
  std::string ExchangeName;            // localisation key of the exchange's name
  std::string Icon;                    // sprite location of the icon of what the player gets
  std::string BgImg;                   // sprite location of the exchange's background
  std::optional<int> RequireRemoveAd;  // 1: for who has bought the videos away, 2: for the others
  RECORD_HERE()
};

struct ResPurchase {
  int Id = 0;               // offer id
  std::string ProductId;    // product that buys the resources
  RewardBean BaseItem;      // resources bought
  RewardBean ExtraItem;     // bonus resources
  std::string PackageName;  // localisation key of the offer's name
  std::string Icon;         // sprite location of the offer's icon
  const IapProduct* ProductId_Ref = nullptr;
  RECORD_HERE()
};

struct RewardVideoInfo {
  std::string RewardVideoKey;  // slot key
  std::string BtnTextKey;      // localisation key of the label of the reward-video button
  int IntervalHour = 0;        // hours after the last use before the slot can be used again
  int DayCount = 0;            // uses per day
  RECORD_HERE()
};

struct VipFeature {
  std::string Id;    // feature key
  std::string Desc;  // localisation key of the feature's description, shown by the activity gift view
  float Param = 0;   // value of the feature
  RECORD_HERE()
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
