#pragma once
// Measures the battles of --bench stages.
#include <map>
#include <string>

#include "base/Record.h"
#include "base/Ref.h"

enum class PlaceHolderType;

struct DamageInfo;

// What a battle came to, or the sum of several.
struct BattleFigures {
  double wins = 0, minutes = 0, lamp = 0, gold = 0, cards = 0, falls = 0, pieces = 0, resources = 0;
  double damage = 0;  // by the hero's weapon, without skills, each second of fighting
  double calm = 0;    // share of the waves without an enemy near the hero
  double pause = 0;   // the longest stretch of that, in seconds
  double danger = 0;  // 1 if the lamp lost a third of its health in some wave
  double crowd = 0;   // most enemies that hit the lamp at once
  double holds = 0;   // seconds from the first blow of the wave in which the lamp goes out
  RECORD(BattleFigures, wins, minutes, lamp, gold, cards, falls, pieces, resources, damage, calm, danger, pause, crowd,
         holds)
};

// All battles of a stage.
struct StageFigures {
  int battles = 0;
  BattleFigures sum;
  std::map<int, int> losses;                     // by wave
  std::map<std::string, double> foes;            // damage to the lamp, by attacker
  std::map<int, std::pair<double, int>> lowest;  // by wave: the sum of the lamp's lowest shares, and how many battles
  struct Places {
    double built = 0, open = 0, glints = 0;
  };
  std::map<PlaceHolderType, Places> places;  // at the end of the battles

  void Print(const std::string& stage) const;  // how many were won, and the rest on average
};

// Measures one battle, and adds it to its stage.
class BattleMeter : public Referable {
 public:
  explicit BattleMeter(StageFigures& stage);
  void EndFrame();
  BattleFigures EndBattle();

 private:
  void Count(const DamageInfo& hit);
  void CountBlow(const DamageInfo& hit);
  void AddToStage();

  StageFigures& stage;
  BattleFigures result;
  std::map<int, double> lowest;  // health of the lamp, by wave
  double busy = 0, calm = 0;     // seconds of waves with and without an enemy near the hero
  double pause = 0;              // since the last one was near

  // Blows against the lamp
  std::map<const void*, double> blows;  // the last one of each attacker, in seconds of game time
  int blowWave = 0;                     // wave of the last one
  double firstBlow = 0, lastBlow = 0;   // of that wave
};
