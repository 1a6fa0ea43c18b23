#pragma once
// The range from which an affix rolls one of its numbers when a piece of equipment gets it, and the attribute that the
// number then changes in battle. Design data holds it as JSON in the CustomData of an affix level.
#include "game/config/BattleEnums.h"

enum class AttributeType;
enum class Tire;

struct CalcAttributeData {
  AttributeType attributeType{};
  AlgorithmType algorithm = AlgorithmType::plus;
  float minValue = 0, maxValue = 0;  // of rank 1 and the lowest tier; higher ones scale both
  int partCount = 0;                 // how many different numbers there are; the largest is one step below maxValue
  ShowFormat showFormat = ShowFormat::None;
  int stack = 0;  // how often at most it adds up in battle; 0: once

  std::pair<float, float> GetMinMaxValue(int equipRank, Tire equipTire) const;
  float CalcRandomValue(int equipRank, Tire equipTire) const;
  std::string GetMinMaxStr(int equipRank, Tire equipTire) const;  // "10~20"
  std::string GetValueStr(float value) const;                     // without its sign

  RECORD_DECLARE()
};
