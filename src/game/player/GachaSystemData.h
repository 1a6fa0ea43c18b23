#pragma once
// Draws: counters of every pool that was ever looked up. Limits, free draws and guarantees depend on them.
//
// DrawOnce and exchanges only give: PayAndDraw, or the caller of an exchange, takes the price. Nothing here asks
// whether the bag has room.
#include "base/DateTime.h"
#include "game/config/Item.h"
#include "game/save/GameDataBase.h"

namespace Config {
struct GachaExchangeBase;
struct GachaPoolBase;
struct GachaPoolType;
}  // namespace Config

// What one button of a pool does.
struct DrawOrder {
  enum Payment { Coins, Free, Video };
  std::string poolKey;
  int count = 1;
  bool isMulti = false;  // by the button for up to ten
  int price = 0;         // for all of them, in coins
  Payment payment = Coins;
};

struct GachaPoolData {
  std::string poolKey;  // its row in TbGachaPoolBase
  int drawCount = 0;

  const Config::GachaPoolBase& GetGachaBaseInfo() const;
  bool IsPoolEnable() const;
  int DrawsLeft() const;  // a large number for pools without a limit
  // What the player can order for coins: one, or as many as are left up to ten, at the lower price of ten.
  DrawOrder SingleDraw() const;
  DrawOrder MultiDraw() const;
  RECORD_DECLARE()
};

// Guarantees an item of the tier within `count` draws.
struct GuaranteeRule {
  Tire tire = Tire::None;
  int count = 0;
  bool operator==(const GuaranteeRule&) const = default;
  RECORD(GuaranteeRule, tire, count)
};

// Shared by pools of one type.
struct GachaPoolTypeData : Referable {
  std::string poolTypeKey;  // its row in TbGachaPoolType
  int drawCount = 0;
  int consumeCount = 0;            // draws already exchanged for something
  OrderedMap<Tire, int> PityDict;  // draws since an item of that tier was won
  std::string refreshDate;         // yyyy-MM-dd; the three below belong to that day
  int useFreeCount = 0;
  DateTime lastUseTime;  // of the last free draw, in the game's fixed zone
  int useVideoCount = 0;

  const Config::GachaPoolType& GetGachaPoolType() const;
  int UnspentDraws() const { return drawCount - consumeCount; }

  // ---- Guarantees
  std::vector<GuaranteeRule> GetGuaranteeRule() const;
  std::vector<GuaranteeRule> GetShowRules() const;  // the same with the draws that are left
  std::vector<Tire> CheckGuaranteeRule() const;     // tiers that the next draw has to give
  bool IsPoolTireInGuaranteeRule(Tire tire) const;
  void ResetPity(Tire tire) { PityDict[tire] = 0; }
  void AddPityCount();  // one draw more

  // ---- Draws that cost nothing. A use is saved with the draw that follows it.
  bool RecalculateDate();  // true when a new day has begun
  bool CanFreeDraw() const;
  DateTime GetNextFreeDrawTime() const;
  void UseFreeDraw();
  bool CanVideoDraw() const;
  void UseVideoDraw() { useVideoCount++; }
  RECORD_DECLARE()
};

struct GachaExchangePoolData {
  std::string poolKey;  // its row in TbGachaExchangeBase
  int exchangeCount = 0;
  OrderedMap<int, int> exchanges;  // by item id

  const Config::GachaExchangeBase& GetGachaExchangeBaseInfo() const;
  bool IsPoolEnable() const;
  bool CanExchangeItem(int itemId) const;  // the limit does not apply to the first one
  int ExchangeItem(int itemId);            // the itemId of the new piece in the bag
  int GetExchangeCount(int itemId) const { return exchanges.Get(itemId); }
  RECORD_DECLARE()
};

class GachaSystemData : public GameDataBase {
 public:
  OrderedMap<std::string, GachaPoolData> gachaPool;
  OrderedMap<std::string, GachaPoolTypeData> gachaPoolType;
  OrderedMap<std::string, GachaExchangePoolData> exchangePoolData;
  int TotalDrawCount = 0;
  bool IsAutoRecycle = false;       // the player's choice: salvage what is drawn
  bool IsLuckyDrawSkipAni = false;  // the player's choice: no spinning of the lucky wheel

  // Records, created on first access.
  GachaPoolData& GetGachaPoolData(const std::string& poolKey);
  GachaPoolTypeData& GetGachaPoolTypeData(const std::string& poolType);  // with the counters of today
  GachaExchangePoolData& GetGachaExchangePoolData(const std::string& exchangePool);

  // The open pools, as the window lists them.
  std::vector<std::string> GetEnableDrawPool();
  std::vector<std::string> GetEnableExchangePool();

  bool MayDraw(const DrawOrder& order);                 // whether the player can pay it, and the pool gives as many now
  std::vector<int> PayAndDraw(const DrawOrder& order);  // one that MayDraw allows; the itemIds as below

  // The itemIds of the new pieces in the bag. Throws, and changes nothing, when the tables lack the pool.
  std::vector<int> DrawOnce(const std::string& poolKey);
  int GetExchangeCount(const std::string& exchangePool, int refItemId) {
    return GetGachaExchangePoolData(exchangePool).GetExchangeCount(refItemId);
  }
  static bool CanExchangeDrawCount(const std::string& poolKey);
  bool CheckCanFreeDraw();  // in any pool, also for a video

  using RecordBase = GameDataBase;
  RECORD_DECLARE()
};

GachaSystemData& Gacha();  // of the current profile
