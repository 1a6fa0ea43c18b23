#include "game/config/Shop.h"

namespace Config {
RECORD_DEFINE(IapProduct, ProductId, Price, Title, Description, ProductType, MiniGameProductId, MiniGamePrice)
RECORD_DEFINE(OpeningPackageTemplate, Id, ProductId, Day1, Day2, Day3, ItemColor, PackageName)
REFERENCE(OpeningPackageTemplate, ProductId, TbIapProduct)
RECORD_DEFINE(OtherPurchase, ProductId, RewardResList)
REFERENCE(OtherPurchase, ProductId, TbIapProduct)
RECORD_DEFINE(PackageActivity, Mode, Id, RewardVideoKey, ProductId, SuperValue, FeatureRewards, VipFeature, Limit, Name,
              Source)
REFERENCE(PackageActivity, RewardVideoKey, TbRewardVideoInfo)
REFERENCE(PackageActivity, ProductId, TbIapProduct)
REFERENCE(PackageActivity, VipFeature, TbVipFeature)
RECORD_DEFINE(PackageBreakthough, Id, ProductId, SuperValue, RewardResList, StageStart, Limit, PackageName, Icon,
              BgColor, IconBgColor, DownBgColor, DownFigureColor, BubbleImgColor, ButtonColor)
REFERENCE(PackageBreakthough, ProductId, TbIapProduct)
RECORD_DEFINE(PackageChapter, Id, ProductId, SuperValue, StageStart, RewardResList, RewardEquipList, RewardEquipRank,
              PackageName, Icon, BgColor, IconBgColor, DownBgColor, DownFigureColor, BubbleImgColor, ButtonColor)
REFERENCE(PackageChapter, ProductId, TbIapProduct)
RECORD_DEFINE(PackageReformRes, Id, ProductId, SuperValue, RewardResList, StageStart, Limit, PackageName, Icon, BgColor,
              IconBgColor, DownBgColor, DownFigureColor, BubbleImgColor, ButtonColor)
REFERENCE(PackageReformRes, ProductId, TbIapProduct)
RECORD_DEFINE(PackageStarter, Id, ProductId, SuperValue, RewardList)
REFERENCE(PackageStarter, ProductId, TbIapProduct)
RECORD_DEFINE(ResDailyDeal, Id, RewardVideoKey, IsSimple, SimpleExchange, MultiExchange, ExchangeName, Icon, BgImg)
REFERENCE(ResDailyDeal, RewardVideoKey, TbRewardVideoInfo)
RECORD_DEFINE(ResExchange, Id, ExchangeFrom, ExchangeTo, ExchangeName, Icon, BgImg, RequireRemoveAd)
RECORD_DEFINE(ResPurchase, Id, ProductId, BaseItem, ExtraItem, PackageName, Icon)
REFERENCE(ResPurchase, ProductId, TbIapProduct)
RECORD_DEFINE(RewardVideoInfo, RewardVideoKey, BtnTextKey, IntervalHour, DayCount)
RECORD_DEFINE(VipFeature, Id, Desc, Param)
}  // namespace Config

namespace Tables {
decltype(TbPackageActivity) TbPackageActivity{"item_iap_tbpackageactivity"};
decltype(TbIapProduct) TbIapProduct{"item_iap_tbiapproduct"};
decltype(TbOpeningPackageTemplate) TbOpeningPackageTemplate{"item_iap_tbopeningpackagetemplate"};
decltype(TbOtherPurchase) TbOtherPurchase{"item_iap_tbotherpurchase"};
decltype(TbPackageBreakthough) TbPackageBreakthough{"item_iap_tbpackagebreakthough"};
decltype(TbPackageChapter) TbPackageChapter{"item_iap_tbpackagechapter"};
decltype(TbPackageReformRes) TbPackageReformRes{"item_iap_tbpackagereformres"};
decltype(TbPackageStarter) TbPackageStarter{"item_iap_tbpackagestarter"};
decltype(TbResDailyDeal) TbResDailyDeal{"item_iap_tbresdailydeal"};
decltype(TbResExchange) TbResExchange{"item_iap_tbresexchange"};
decltype(TbResPurchase) TbResPurchase{"item_iap_tbrespurchase"};
decltype(TbRewardVideoInfo) TbRewardVideoInfo{"item_iap_tbrewardvideoinfo"};
decltype(TbVipFeature) TbVipFeature{"item_iap_tbvipfeature"};
}  // namespace Tables
