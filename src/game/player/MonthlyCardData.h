#pragma once
// Monthly cards: while one is active it gives a reward a day and features (PlayerFeatureData.h).
#include <optional>

#include "base/Task.h"
#include "game/save/GameDataBase.h"

namespace Config {
struct RewardBean;
}

constexpr int NormalCard = 101, SuperCard = 102;  // in TbMonthlyCardTemplate

// Dates are yyyy-MM-dd in the game's fixed zone, and compare as texts.
struct PlayerMonthlyCardInfo : Referable {
  int CardTemplateId = 0;  // its row in TbMonthlyCardTemplate
  std::string PurchaseDate;
  std::string ExpireDate;  // the last active day
  static constexpr char Forever[] = "9999-12-31";
  std::optional<std::string> LastClaimDate;

  bool IsExpired(const std::string& currentDate) const { return currentDate > ExpireDate; }
  bool IsClaimedToday(const std::string& currentDate) const { return LastClaimDate == currentDate; }
  RECORD_DECLARE()
};

class MonthlyCardData : public GameDataBase {
 public:
  OwnedList<PlayerMonthlyCardInfo> ActiveCards;  // in the order obtained, expired ones too

  Task<> InitFreeData();  // cards that every player has
  void ActivateOrExtendCard(int cardTemplateId);
  void CleanupExpiredCards();
  bool IsCardActive(int cardTemplateId) const;

  // By the `Source` of their template: "Vip" or "Gift".
  std::vector<PlayerMonthlyCardInfo*> GetActiveCardInfoBySource(const std::string& source);  // expired ones too
  std::vector<PlayerMonthlyCardInfo*> GetClaimableCards(const std::string& source);
  void MarkCardAsClaimedToday(PlayerMonthlyCardInfo* cardInfo);  // the caller grants its daily rewards
  static std::vector<Config::RewardBean> GetDailyRewards(const PlayerMonthlyCardInfo& card);
  std::vector<Config::RewardBean> CollectDailyRewards(const std::string& source);  // marks them; the caller grants them

  using RecordBase = GameDataBase;
  RECORD_DECLARE()
};

MonthlyCardData& MonthlyCards();  // of the current profile
