#include "game/player/GachaSystemData.h"

#include <limits>

#include "base/Contains.h"
#include "base/Json.h"
#include "base/Log.h"
#include "base/Random.h"
#include "game/common/DateUtils.h"
#include "game/common/WeightedList.h"
#include "game/config/Gacha.h"
#include "game/config/ResType.h"
#include "game/config/TaskConditionType.h"
#include "game/player/BagData.h"
#include "game/player/GameProgressData.h"
#include "game/player/ResData.h"
#include "game/player/StageData.h"

namespace {
bool IsWon(const std::string& stage) { return Stages().IsWon(ReadStage(stage)); }

// The dates decide where there are any, otherwise the stages: open from the win of the first to the win of the second.
template <class Row>
bool IsOpen(const Row& row) {
  if (!row.EnablePool) return false;
  if (row.EnableDateLimit) {
    int64_t now = Util::DateUtils::GetFixedZoneTimeSeconds();
    return now >= row.StartTime.value_or(now) && now <= row.EndTime.value_or(now);
  }
  if (!row.EnableStageLimit) return true;
  bool isOpen = false;
  Guarded(row.PoolKey, [&] {
    isOpen = (row.StageStart.empty() || IsWon(row.StageStart)) && (row.StageEnd.empty() || !IsWon(row.StageEnd));
  });
  return isOpen;
}

template <class Table, class GetRecord>
std::vector<std::string> OpenPools(Table& table, GetRecord&& recordOf) {
  std::vector<std::pair<int, std::string>> open;
  for (const auto& row : table.DataList())
    if (recordOf(row.PoolKey).IsPoolEnable()) open.emplace_back(row.ShowPriority, row.PoolKey);
  std::ranges::sort(open);
  std::vector<std::string> keys;
  for (auto& [priority, key] : open) keys.push_back(std::move(key));
  return keys;
}

// ---- One draw

using SubPools = WeightedList<const Config::GachaPoolDetail*>;

WeightedList<int> ItemsOf(const Config::GachaPoolDetail& subPool) {
  WeightedList<int> items;
  for (const Config::ItemDropWeightBean& item : subPool.ItemWeightList)
    if (item.ItemWeight > 0) items.Add({item.ItemWeight, item.ItemId});
  return items;
}

// Only those that can give something: a paid draw must not end in an empty one.
SubPools SubPoolsOf(const Config::GachaPoolBase& pool) {
  SubPools subPools;
  for (size_t i = 0; i < std::min(pool.DrawPool_Ref.size(), pool.PoolWeight.size()); i++)
    if (const auto* subPool = pool.DrawPool_Ref[i]; subPool && pool.PoolWeight[i] > 0 && !ItemsOf(*subPool).empty())
      subPools.Add({pool.PoolWeight[i], subPool});
  return subPools;
}
SubPools OfTire(SubPools subPools, Tire tire) {
  std::erase_if(subPools, [&](const SubPools::Entry& entry) { return entry.item->Tire != tire; });
  if (subPools.empty()) Log::Error("抽奖池配置错误.保底类型{}的池子不存在!!!!", EnumName(tire));
  return subPools;
}

int FixedItem(const Config::GachaPoolBase& pool, int drawNumber) {  // 0 for none
  if (!pool.FixedRule_Ref) return 0;
  const auto& rules = pool.FixedRule_Ref->FixedRules;
  auto rule = std::ranges::find(rules, drawNumber, &Config::GachaFixedBean::DrawNumber);
  return rule == rules.end() ? 0 : Util::EngineRandom.RandomList(rule->ItemList);
}
}  // namespace

// ---- Pools

const Config::GachaPoolBase& GachaPoolData::GetGachaBaseInfo() const { return Tables::TbGachaPoolBase.Get(poolKey); }
bool GachaPoolData::IsPoolEnable() const {
  const Config::GachaPoolBase& row = GetGachaBaseInfo();
  return IsOpen(row) && DrawsLeft() > 0;
}
int GachaPoolData::DrawsLeft() const {
  const Config::GachaPoolBase& row = GetGachaBaseInfo();
  return row.EnableDrawLimit ? row.MaxDrawLimit - drawCount : std::numeric_limits<int>::max();
}
DrawOrder GachaPoolData::SingleDraw() const {
  return {.poolKey = poolKey, .price = GetGachaBaseInfo().SingleDrawPrice};
}
DrawOrder GachaPoolData::MultiDraw() const {
  constexpr int Most = 10;
  const int count = std::min(Most, DrawsLeft()), priceOfTen = GetGachaBaseInfo().TenDrawPrice;
  const int price = count == Most ? priceOfTen : count * (priceOfTen / Most);
  return {.poolKey = poolKey, .count = count, .isMulti = true, .price = price};
}

const Config::GachaExchangeBase& GachaExchangePoolData::GetGachaExchangeBaseInfo() const {
  return Tables::TbGachaExchangeBase.Get(poolKey);
}
bool GachaExchangePoolData::IsPoolEnable() const { return IsOpen(GetGachaExchangeBaseInfo()); }
bool GachaExchangePoolData::CanExchangeItem(int itemId) const {
  int count = GetExchangeCount(itemId);
  return IsPoolEnable() && (count == 0 || count < GetGachaExchangeBaseInfo().ExchangeLimit);
}
int GachaExchangePoolData::ExchangeItem(int itemId) {
  exchanges[itemId]++;
  exchangeCount++;
  Gacha().SaveData();
  return Bag().CreateEquipByItemId(itemId, ItemSource::Exchange);
}

// ---- Guarantees and free draws of a type

const Config::GachaPoolType& GachaPoolTypeData::GetGachaPoolType() const {
  return Tables::TbGachaPoolType.Get(poolTypeKey);
}

std::vector<GuaranteeRule> GachaPoolTypeData::GetGuaranteeRule() const {
  const std::string& rules = GetGachaPoolType().GuaranteeRules;
  return rules.empty() ? std::vector<GuaranteeRule>() : FromJson<std::vector<GuaranteeRule>>(Json::Parse(rules));
}
std::vector<GuaranteeRule> GachaPoolTypeData::GetShowRules() const {
  std::vector<GuaranteeRule> rules = GetGuaranteeRule();
  for (GuaranteeRule& rule : rules) rule.count -= PityDict.Get(rule.tire);
  return rules;
}
std::vector<Tire> GachaPoolTypeData::CheckGuaranteeRule() const {
  std::vector<Tire> due;
  for (const GuaranteeRule& left : GetShowRules())
    if (left.count <= 1) due.push_back(left.tire);
  return due;
}
bool GachaPoolTypeData::IsPoolTireInGuaranteeRule(Tire tire) const {
  return Contains(GetGuaranteeRule(), tire, &GuaranteeRule::tire);
}
void GachaPoolTypeData::AddPityCount() {
  for (const GuaranteeRule& rule : GetGuaranteeRule()) PityDict[rule.tire]++;
  drawCount++;
}

bool GachaPoolTypeData::RecalculateDate() {
  std::string today = Util::DateUtils::GetFormattedDate();
  if (refreshDate == today) return false;
  refreshDate = today;
  useFreeCount = useVideoCount = 0;
  lastUseTime = {};
  return true;
}
bool GachaPoolTypeData::CanFreeDraw() const {
  const Config::GachaPoolType& row = GetGachaPoolType();
  if (useFreeCount >= row.FreeDrawCount) return false;
  return lastUseTime.IsNever() || Util::DateUtils::GetFixedZoneTime() >= lastUseTime.AddHours(row.FreeDrawHour);
}
DateTime GachaPoolTypeData::GetNextFreeDrawTime() const {
  const Config::GachaPoolType& row = GetGachaPoolType();
  if (useFreeCount >= row.FreeDrawCount) return Util::DateUtils::GetNextDayZeroTime();
  return lastUseTime.AddHours(row.FreeDrawHour);
}
void GachaPoolTypeData::UseFreeDraw() {
  useFreeCount++;
  lastUseTime = Util::DateUtils::GetFixedZoneTime();
}
bool GachaPoolTypeData::CanVideoDraw() const { return useVideoCount < GetGachaPoolType().VideoDrawCount; }

// ---- The player's draws

GachaPoolData& GachaSystemData::GetGachaPoolData(const std::string& poolKey) {
  GachaPoolData& pool = gachaPool[poolKey];
  if (pool.poolKey != poolKey) {
    pool.poolKey = poolKey;
    SaveData();
  }
  return pool;
}
GachaPoolTypeData& GachaSystemData::GetGachaPoolTypeData(const std::string& poolType) {
  GachaPoolTypeData& type = gachaPoolType[poolType];
  type.poolTypeKey = poolType;
  if (type.RecalculateDate()) SaveData();
  return type;
}
GachaExchangePoolData& GachaSystemData::GetGachaExchangePoolData(const std::string& exchangePool) {
  GachaExchangePoolData& pool = exchangePoolData[exchangePool];
  if (pool.poolKey != exchangePool) {
    pool.poolKey = exchangePool;
    SaveData();
  }
  return pool;
}

std::vector<std::string> GachaSystemData::GetEnableDrawPool() {
  return OpenPools(Tables::TbGachaPoolBase, [&](const std::string& key) -> auto& { return GetGachaPoolData(key); });
}
std::vector<std::string> GachaSystemData::GetEnableExchangePool() {
  return OpenPools(Tables::TbGachaExchangeBase,
                   [&](const std::string& key) -> auto& { return GetGachaExchangePoolData(key); });
}

bool GachaSystemData::MayDraw(const DrawOrder& order) {
  const GachaPoolData& pool = GetGachaPoolData(order.poolKey);
  const GachaPoolTypeData& type = GetGachaPoolTypeData(pool.GetGachaBaseInfo().PoolType);
  if (order.count < 1 || order.count > pool.DrawsLeft()) return false;
  if (order.payment == DrawOrder::Video) return type.CanVideoDraw();  // it was watched while the pool was open
  if (!pool.IsPoolEnable()) return false;
  return order.payment == DrawOrder::Free ? type.CanFreeDraw() : Resources().GetRes(ResType::GotchaCoin) >= order.price;
}

std::vector<int> GachaSystemData::PayAndDraw(const DrawOrder& order) {
  GachaPoolTypeData& type = GetGachaPoolTypeData(Tables::TbGachaPoolBase.Get(order.poolKey).PoolType);
  if (order.payment == DrawOrder::Coins) Resources().UseRes(ResType::GotchaCoin, order.price);
  if (order.payment == DrawOrder::Free) type.UseFreeDraw();
  if (order.payment == DrawOrder::Video) type.UseVideoDraw();
  std::vector<int> drawn;
  for (int i = 0; i < order.count; i++)
    for (int itemId : DrawOnce(order.poolKey)) drawn.push_back(itemId);
  if (order.isMulti) Progress().AddData(TaskConditionType::TotalGacha10s, 1);
  return drawn;
}

std::vector<int> GachaSystemData::DrawOnce(const std::string& poolKey) {
  const Config::GachaPoolBase& row = Tables::TbGachaPoolBase.Get(poolKey);
  GachaPoolTypeData& type = GetGachaPoolTypeData(row.PoolType);
  std::vector<Tire> due = type.CheckGuaranteeRule();
  const SubPools subPools = SubPoolsOf(row);
  if (subPools.empty()) Log::Error("The pool {} has nothing to give", poolKey);
  int fixedItem = FixedItem(row, ++GetGachaPoolData(poolKey).drawCount);
  TotalDrawCount++;
  type.AddPityCount();

  std::vector<int> drawn;
  for (int slot = 0; slot < row.DrawItemCount && !subPools.empty(); slot++) {
    SubPools candidates = subPools;
    if (!due.empty()) {
      candidates = OfTire(subPools, due.front());
      due.erase(due.begin());
      if (candidates.empty()) candidates = subPools;
    }
    const Config::GachaPoolDetail& picked = *candidates.GetRandomItem();
    bool isGuaranteed = type.IsPoolTireInGuaranteeRule(picked.Tire);
    if (isGuaranteed) type.ResetPity(picked.Tire);
    int itemId = fixedItem && !isGuaranteed ? std::exchange(fixedItem, 0) : ItemsOf(picked).GetRandomItem();
    Guarded(poolKey, [&] {  // the other items were paid too
      drawn.push_back(Bag().CreateEquipByItemId(itemId, ItemSource::Draw));
    });
  }
  Progress().AddData(TaskConditionType::TotalGacha, 1);
  SaveData();
  return drawn;
}

bool GachaSystemData::CanExchangeDrawCount(const std::string& poolKey) {
  const Config::GachaPoolBase* row = Tables::TbGachaPoolBase.GetOrDefault(poolKey);
  return row && row->PoolType_Ref && row->PoolType_Ref->CanExchange;
}
bool GachaSystemData::CheckCanFreeDraw() {
  return std::ranges::any_of(GetEnableDrawPool(), [&](const std::string& poolKey) {
    const GachaPoolTypeData& type = GetGachaPoolTypeData(Tables::TbGachaPoolBase.Get(poolKey).PoolType);
    return type.CanFreeDraw() || type.CanVideoDraw();
  });
}
