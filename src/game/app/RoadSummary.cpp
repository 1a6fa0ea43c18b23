#include "game/app/RoadSummary.h"

#include <algorithm>
#include <cstdio>

#include "framework/Localization.h"
#include "game/config/Item.h"
#include "game/player/ResData.h"

namespace {
std::string Spread(std::span<const Road> roads, auto numberOf) {
  std::vector<int> all;
  for (const Road& road : roads) all.push_back(numberOf(road));
  std::ranges::sort(all);
  return fmt::format("{} to {}, median {}", all.front(), all.back(), all[(all.size() - 1) / 2]);
}

// In the format of the table in StageBench.
void PrintGrowth(std::span<const Road> roads) {
  std::puts("Medians of Growth (BenchPlayer.h) before each stage, after the last stage, and on the last day:");
  for (int point = 0; point < StageCount + 2; point++) {
    std::string text;
    for (const Field& field : TypeOf<Growth>().fields) {
      std::vector<float> all;
      for (const Road& road : roads)
        if (road.growth[point].stage > 0) all.push_back(*static_cast<const float*>(field.In(&road.growth[point])));
      std::ranges::sort(all);
      if (!all.empty()) text += fmt::format("{}{:.0f}", text.empty() ? "{" : ", ", all[all.size() / 2]);
    }
    if (!text.empty()) std::printf("%s},\n", text.c_str());
  }
}
}  // namespace

std::string ResourceName(ResType type) {
  return Localization::GetString(Tables::TbItemBaseInfo.Get(ResData::GetItemId(type)).ItemBaseType_Ref->ItemShowName);
}

namespace {
void PrintFirstAttempts(std::span<const Road> roads) {
  std::printf("First attempts won, of the players who tried each stage:");
  int won = 0, all = 0;  // of a chapter
  for (int stage = 0; stage < StageCount; stage++) {
    const auto tried = std::ranges::count_if(roads, [&](const Road& road) { return road.tries[stage] > 0; });
    const auto easy =
        std::ranges::count_if(roads, [&](const Road& road) { return road.tries[stage] == 1 && road.wonOn[stage]; });
    if (stage % 3 == 0) {
      won = all = 0;
      std::printf("\n ");
    }
    won += static_cast<int>(easy);
    all += static_cast<int>(tried);
    std::printf(" %d-%d %ld of %ld ", 1 + stage / 3, 1 + stage % 3, easy, tried);
    if (stage % 3 == 2) std::printf(" chapter total %d of %d", won, all);
  }
}

void PrintUnused(std::span<const Road> roads) {
  std::printf("Average unused resources on the last day:");
  for (int type = 1; type <= static_cast<int>(ResType::BreakThrough5); type++) {
    int all = 0;
    for (const Road& road : roads) all += road.left[type];
    if (all)
      std::printf(" %d %s", all / static_cast<int>(roads.size()), ResourceName(static_cast<ResType>(type)).c_str());
  }
  std::puts("");
}
}  // namespace

void PrintSummary(std::span<const Road> roads) {
  for (size_t i = 0; i < roads.size(); i++)
    if (!roads[i].isWhole) std::printf("Player %zu: the simulation stopped before the last day\n", i + 1);
  PrintFirstAttempts(roads);
  std::printf("\nDay on which each player won the last stage (0: not won):");
  for (const Road& road : roads) std::printf(" %d", road.wonOn[StageCount - 1]);
  std::printf("\nDays without a new stage: %s\n",
              Spread(roads, [](auto& road) { return road.daysWithoutStage; }).c_str());
  std::printf("Days without a new stage, feature or equipment rank: %s\n",
              Spread(roads, [](auto& road) { return road.daysWithoutNews; }).c_str());
  std::printf("Most battles needed for one stage: %s\n",
              Spread(roads, [](auto& road) { return *std::ranges::max_element(road.tries); }).c_str());
  std::printf("Most losses of one stage in a row without getting stronger: %s\n",
              Spread(roads, [](auto& road) { return road.longestRow; }).c_str());
  PrintUnused(roads);
  PrintGrowth(roads);
}
