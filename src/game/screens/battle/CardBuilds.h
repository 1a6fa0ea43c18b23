#pragma once
// Cards that are better together, as TbCardBuild lists them. Those that improve a skill have its name and picture, so
// one stands for all of them.
#include <vector>

#include "framework/Widget.h"
#include "game/config/Card.h"

using Cards = std::vector<const Config::CardDataBase*>;

// Those of the owned cards that go well with this one, newest first.
Cards Partners(const Config::CardDataBase& card, const std::vector<int>& owned);

// What most of the owned cards have in common, and which they are; null for fewer than three cards.
struct GatheredBuild {
  const Config::CardBuild* build = nullptr;
  Cards cards;
};
GatheredBuild Gathered(const std::vector<int>& owned);

// A small picture of one of them.
class UIWidgetCardPartner : public Widget {
 public:
  void InitByData(const Config::CardDataBase& card);

 private:
  Bound<Image> m_imgIcon{this, "m_imgIcon"};
};
