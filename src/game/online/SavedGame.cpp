#include "game/online/SavedGame.h"

#include "base/Crypto.h"
#include "base/Format.h"
#include "framework/Localization.h"
#include "game/config/Item.h"
#include "game/config/ResType.h"
#include "game/player/BagData.h"
#include "game/player/GachaSystemData.h"
#include "game/player/PurchaseData.h"
#include "game/player/ResData.h"
#include "game/player/SkinData.h"
#include "game/player/StageData.h"
#include "game/player/UnfinishedBattleData.h"
#include "game/save/GameSaveStore.h"

namespace {
template <class T>
T Read(const SaveDocument& save, const char* member) {
  T data;
  FromJsonLeniently(TypeOf<T>(), &data, save.Get(member, Json()));
  return data;
}

// The results of the stages, without the hero's place and what the island has shown of a win.
std::string ResultsOf(StageData stages) {
  stages.CurrentStageInfo = {};
  stages.CurStageType = StageType::Normal;
  stages.CurrentSecretChapter = 1;
  stages.chapterStatusDict.clear();
  for (auto& [key, status] : std::exchange(stages.stageStatusDict, {})) {
    status.State = StageState::None;
    if (status.MaxFinishWave > 0 || status.FinishCount > 0) stages.stageStatusDict[key] = status;
  }
  return WriteJson(stages);
}

// Items and skins, without their "new" marks. The last answer is kept: reading a full bag can take longer than a frame,
// and most writes of the game leave it as it is.
const std::string& BelongingsOf(const SaveDocument& save) {
  static SaveDocument last;
  static std::string belongings;
  SaveDocument now;
  for (const char* member : {"bag", "skin"})
    if (const auto* text = save.Find(member)) now[member] = *text;
  if (now == last && !belongings.empty()) return belongings;
  BagData bag = Read<BagData>(save, "bag");
  for (ItemData& item : bag.equipDataList) item.SetOld();
  for (ItemData& item : bag.petDataList) item.SetOld();
  SkinData skins = Read<SkinData>(save, "skin");
  skins.NewSkins.clear();
  belongings = WriteJson(bag) + WriteJson(skins);
  last = std::move(now);
  return belongings;
}

// The points of a day, a week and a season expire. The total ever gained stays.
bool Expires(ResType type) {
  return type == ResType::ExpDaily || type == ResType::ExpWeekly || type == ResType::ExpBattlePass;
}
bool ComesBack(int resource) {  // by itself
  for (const Config::ResMap& row : Tables::TbResMap.DataList())
    if (row.Id == resource) return row.AutoRestoreByDay || row.ResType == ResType::Energy;
  return false;
}
}  // namespace

std::string ProgressChecksum(const std::string& document) try {
  return ProgressChecksum(SaveDocument::Parse(document));
} catch (const std::exception&) {  // its what() may quote the save
  return "";
}
std::string ProgressChecksum(const SaveDocument& save) try {
  const StageData stages = Read<StageData>(save, "stage");
  const bool hasWon = stages.LastFinishNormalStageInfo.ChapterNo != 0;
  if (!hasWon && Read<PurchaseData>(save, "purchase").DeliveredTrades.empty()) return "";
  std::string own = ResultsOf(stages) + BelongingsOf(save);
  for (const char* member : {"talent", "towerUpgrade", "purchase"}) own += save.Get(member, Json()).Write();
  own += std::to_string(Read<GachaSystemData>(save, "gacha").TotalDrawCount);  // the rest changes when its window opens
  const ResData wallet = Read<ResData>(save, "res");
  for (const ItemData& item : wallet.resDataList) {
    const ResType type = ResData::GetResType(item.itemId);
    const int amount = Expires(type) ? wallet.resGetDict.Get(type) : item.count.v;
    if (!ComesBack(item.itemId)) own += fmt::format(" {} {}", item.itemId, amount);
  }
  if (const auto battle = Read<UnfinishedBattleData>(save, "battle").Battle) {  // its loot is not in the bag yet
    for (const int piece : battle->Equipment) own += fmt::format(" {}", piece);
    for (const auto& [item, amount] : battle->Resources) own += fmt::format(" {} {}", item, amount);
  }
  return std::to_string(Crypto::Crc32(own));
} catch (const std::exception&) {  // its what() may quote the save
  return "";
}

std::string DescribeGame(const std::string& document) {
  const SaveDocument save = SaveDocument::Parse(document);
  const StageData stages = Read<StageData>(save, "stage");
  const StageInfo& furthest = stages.LastFinishNormalStageInfo;
  std::string text = FormatText(Localization::GetString("CloudSave:Game"), furthest.ChapterNo, furthest.StageNo,
                                stages.GetTotalStageStarCount());
  DateTime time;  // older saves have none
  if (DateTime::FromText(save.Get(GameSaveStore::TimeKey, std::string()), time)) {
    std::string local = (time + Calendar::ZoneOffset(time)).ToText().substr(0, 16);  // 2026-07-31T18:05
    text += " (" + local.replace(10, 1, " ") + ")";
  }
  return text;
}
