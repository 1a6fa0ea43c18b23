#pragma once
// The results of the road: what each player has reached, and the summary of all.
#include <span>
#include <string>

#include "game/app/BenchPlayer.h"
#include "game/config/ResType.h"

inline constexpr int Chapters = 7, StageCount = 3 * Chapters;

struct Road {
  int tries[StageCount] = {}, wonOn[StageCount] = {};  // battles up to the first win, and its day; 0 for none
  int daysWithoutStage = 0, daysWithoutNews = 0;       // before the last stage was won
  int longestRow = 0;                             // losses of one stage in a row, without a gain in strength in between
  int left[static_cast<int>(ResType::All)] = {};  // of each resource, on the last day
  Growth growth[StageCount + 2];                  // before the first try of each, after the last one, on the last day
  bool isWhole = false;
};

void PrintSummary(std::span<const Road> roads);
std::string ResourceName(ResType type);  // as players read it
