// Estimates and checks of the design tables.
#include <map>

#include "base/Format.h"
#include "framework/Localization.h"
#include "game/battle/stage/SweepDrops.h"
#include "game/common/Text.h"
#include "game/config/Actor.h"
#include "game/config/Affix.h"
#include "game/config/Card.h"
#include "game/config/Item.h"
#include "game/config/ResType.h"
#include "game/config/Stage.h"
#include "game/config/Wave.h"
#include "game/console/MainMapDebuggerWindows.h"
#include "game/screens/battle/CardParts.h"

namespace {
constexpr int Runs = 1000;
using Tally = OrderedMap<std::string, int>;  // enemies by name

const Config::StageData& RowOf(const StageInfo& stage) {
  const auto* row = StageRow(stage);
  if (!row || !row->WaveInfo_Ref || !row->WaveDetail_Ref) throw KeyNotFound("There is no stage " + stage.ToString());
  return *row;
}

void Count(const Config::WaveDetail& wave, Tally& tally) {
  for (const Config::SpawnOnceBean& group : wave.WaveData)
    for (const Config::EnemySpawnerBean& enemy : group.Enemys) tally[enemy.Id] += enemy.Num;
}
const Config::WaveDetail* DetailOf(const Config::StageData& row, int waveId) {  // null when no enemies come
  const auto& waves = row.WaveDetail_Ref->Wave;
  auto found = std::ranges::find(waves, waveId, &Config::WaveDetail::Waveid);
  return found == waves.end() ? nullptr : &*found;
}

int Letters(const std::string& text) {
  return static_cast<int>(std::ranges::count_if(text, [](char c) { return (c & 0xC0) != 0x80; }));
}
std::string Padded(const std::string& text, int width) {
  return text + std::string(static_cast<size_t>(std::max(0, width - Letters(text))), ' ');
}

float Average(int sum) { return static_cast<float>(sum) / Runs; }

// The secret realm is that of a new player: the first difficulty, no stars.
void PlanRun(const StageInfo& stage) { SweepDrops::Begin(stage, 1, 0); }

BattleControl::Loot DropsOfRun(const StageInfo& stage) {
  PlanRun(stage);
  BattleControl::Loot loot;
  for (const Config::WaveDetail& wave : Run().WaveDetailData->Wave) {
    SweepDrops::KillAll(wave, loot);
    Run().CurrentWave++;
  }
  return loot;
}

std::string EnemyTable(const std::string& title, const Tally& tally) {
  std::string text = title + "\n敌人ID                   | 数量\n-------------------------|------\n";
  int sum = 0;
  for (const auto& [enemy, count] : tally) {
    text += Padded(enemy, 20) + FormatText(" | {0}\n", count);
    sum += count;
  }
  return text + FormatText("总数: {0}", sum);
}
}  // namespace

// ---- Estimates

void MainMapDebuggerWindows::CalculateDrop(const StageInfo& stage) {
  const Config::StageData& row = RowOf(stage);
  const size_t details = row.WaveDetail_Ref->Wave.size(), waves = row.WaveInfo_Ref->Wave.size();
  if (details != waves)
    Log::Error("{} WaveDetail({})波次 与 WaveInfo({})波次 不匹配", stage.ToString(), details, waves);
  PlanRun(stage);
  expEquipDropCount = Run().drops.targetDrops;
  expResDropCount = Run().drops.expResDropCount;
  totalEnemyCount = Run().TotalEnemies;
  equipDropRateTimesAdpter = Run().drops.equipDropRateTimesAdpter;
  resDropRateTimesAdpter = Run().drops.resDropRateTimesAdpter;
}

void MainMapDebuggerWindows::CalculateResDrop(const StageInfo& stage) {
  CalculateDrop(stage);
  std::map<int, int> sums;  // by item id
  for (int run = 0; run < Runs; run++)
    for (const auto& [id, amount] : DropsOfRun(stage).resources) sums[id] += amount;
  std::map<ResType, int> sorted;
  for (const Config::ResMap& res : Tables::TbResMap.DataList())
    if (auto sum = sums.find(res.Id); sum != sums.end()) sorted[res.ResType] = sum->second;
  std::string text = FormatText("资源——计算掉落{0}次的平均掉落\n", Runs);
  text += "掉落资源                   | 平均数量\n-------------------------|----------";
  for (const auto& [type, sum] : sorted)
    text += "\n" + Padded(std::string(EnumName(type)), 20) + FormatText(" | {0}", Average(sum));
  Log::Info("{}", text);
}

MainMapDebuggerWindows::EquipDrops MainMapDebuggerWindows::RollEquipment(const StageInfo& stage) {
  CalculateDrop(stage);
  EquipDrops drops;
  for (int run = 0; run < Runs; run++)
    for (const int item : DropsOfRun(stage).equipment) {
      drops.items[item]++;
      drops.total++;
    }
  return drops;
}

std::string MainMapDebuggerWindows::PlanText() const {
  return FormatText("expEquipCount:{0},expResCount:{1}, EquipAdapter:{2},ResAdapter:{3}totalEnemyCount:{4}",
                    expEquipDropCount, expResDropCount, equipDropRateTimesAdpter, resDropRateTimesAdpter,
                    totalEnemyCount);
}

void MainMapDebuggerWindows::CalculateDropEquip(const StageInfo& stage) {
  const EquipDrops drops = RollEquipment(stage);
  std::string text = FormatText("装备——计算掉落{0}次的平均掉落\n", Runs);
  text += "装备ID|装备名|rank|tire   | 平均数量\n-----|-----|----|----   |--------\n";
  std::map<Tire, int> tiers;
  for (const auto& [id, count] : drops.items) {
    const Config::ItemBaseInfo& item = Tables::TbItemBaseInfo.Get(id);
    const std::string name = Localization::GetString(item.ItemBaseType_Ref->ItemShowName);
    text +=
        FormatText("{0}|{1}|{2}|{3}|{4}\n", id, Padded(name, 15 - Letters(name)), item.Rank, item.Tire, Average(count));
    tiers[item.Tire] += count;
  }
  text += FormatText("\n关卡平均每次掉落装备数: {0:0.##} 件\n", Average(drops.total));
  text += "\n每种tire的平均掉落数量\ntire   | 平均数量\n-------|--------";
  for (const auto& [tier, count] : tiers) text += FormatText("\n{0}|{1:0.##}", tier, Average(count));
  Log::Info("{}", text);
  Log::Info("{}", PlanText());
}

std::string MainMapDebuggerWindows::CalculateDropEquipSimple(const StageInfo& stage) {
  const EquipDrops drops = RollEquipment(stage);
  return FormatText(" 关卡平均每次掉落装备数: {0:0.##} 件\n", Average(drops.total));
}

void MainMapDebuggerWindows::CalculateAllDropEquip() {
  std::vector<StageInfo> stages;
  for (int chapter = 1; chapter <= 7; chapter++) {
    for (int stage = 1; stage <= 3; stage++)
      for (const StageType type : {StageType::Normal, StageType::Middle, StageType::Hard})
        stages.push_back({chapter, stage, type});
    stages.push_back({chapter, 0, StageType::Bonus});
  }
  for (const StageInfo& stage : stages) {
    const std::string line = CalculateDropEquipSimple(stage);
    const std::string_view blank = stage.StageType == StageType::Bonus ? "" : " ";
    Log::Info("{}", FormatText("{0}_{1}_{2}", stage.ChapterNo, stage.StageNo, stage.StageType) + std::string(blank) +
                        line + PlanText());
  }
}

// ---- What the tables say

void MainMapDebuggerWindows::CalculateStageEnemyData(const StageInfo& stage) {
  const Config::StageData& row = RowOf(stage);
  Tally all;
  int number = 0;
  for (const Config::WaveBean& wave : row.WaveInfo_Ref->Wave) {
    number++;
    const Config::WaveDetail* detail = DetailOf(row, wave.Waveid);
    if (!detail) {
      Log::Error("chapter:{}_stage:{}_wave:{} + stageType:{} not found!", stage.ChapterNo, stage.StageNo, wave.Waveid,
                 EnumName(stage.StageType));
      continue;
    }
    Tally tally;
    Count(*detail, tally);
    Count(*detail, all);
    Log::Info("{}", EnemyTable(FormatText("波数: {0}", number), tally));
  }
  Log::Info("{}", EnemyTable("总敌人数据", all));
}

namespace {
// A text with fewer values than placeholders would show the placeholders to players.
std::string Description(const Config::AffixBean& level) {
  const int places = Util::Text::GetUniquePlaceholderCount(Localization::GetString(level.DescKey));
  if (places > static_cast<int>(level.DescValue.size()))
    throw std::runtime_error("there are fewer values than placeholders");
  return AffixText(level, "08CC24");
}

std::string AffixOf(const Config::CardDataBase& card) {  // empty for cards without one
  switch (card.CardType) {
    case CardType::Skill:
    case CardType::GlobalSkill:
      return Tables::TbCardDataDetailSkill.Get(card.Id).RelateEffect;
    case CardType::Relic:
      return Tables::TbCardDataDetailRelic.Get(card.Id).AffixResName;
    default:
      return "";
  }
}

std::string LevelText(const Config::CardDataBase& card, size_t index) {
  const std::string general = Localization::GetString(card.CardDesc);
  const Config::AffixBean* level = nullptr;
  try {
    const std::string affix = AffixOf(card);
    if (affix.empty()) return general;
    level = &Tables::TbAffixBaseInfo.Get(affix).AffixData.at(index);
    return level->ShowInDesc ? Description(*level) : general;
  } catch (const std::exception& error) {
    Log::Error("卡片ID:{}的描述信息配置错误.  index:{}+descKey:{} descValue:{} {} ", card.Id, index,
               level ? level->DescKey : "", level ? WriteText(level->DescValue) : "", error.what());
    return general;
  }
}
}  // namespace

void MainMapDebuggerWindows::ShowAllCardInfo() {
  std::string text = "卡牌ID|卡牌名|卡牌描述|限制数量\n";
  for (const Config::CardDataBase& card : Tables::TbCardDataBase.DataList()) {
    if (!card.IsEnable) continue;
    text += FormatText("{0}|{1}|{2}|\n", card.Id, Localization::GetString(card.CardName), card.Limit);
    for (int i = 0; i < card.Limit; i++) text += "          |" + LevelText(card, static_cast<size_t>(i)) + "|";
    text += "\n";
  }
  Log::Info("{}", text);
}

void MainMapDebuggerWindows::ShowAllAffixInfo() {
  std::string text;
  for (const Config::AffixBaseInfo& affix : Tables::TbAffixBaseInfo.DataList()) {
    text += affix.AffixResName + "|";
    try {
      const Config::AffixBean& level = affix.AffixData.at(0);
      const std::string name = level.ShowName.value_or("");
      text += (name.empty() ? "-" : Localization::GetString(name)) + "|";
      if (level.ShowInDesc) text += ":" + Description(level);
    } catch (const std::exception& error) {
      Log::Error("{} 描述信息配置错误 {}", affix.AffixResName, error.what());
    }
    text += "\n";
  }
  Log::Info("{}", text);
}
