#pragma once
// Cards that are better together, as TbCardBuild lists them. Those that improve a skill have its name and picture, so
// one stands for all of them.
#include <vector>

#include "framework/Widget.h"
#include "game/config/Card.h"

using Cards = std::vector<const Config::CardDataBase*>;

// Those of the owned cards that go well with this one, newest first.
Cards FindPartners(const Config::CardDataBase& card, const std::vector<int>& owned);

// The build to which most of the owned cards belong, and these cards.
struct GatheredBuild {
  const Config::CardBuild* build = nullptr;  // null for none with at least three cards
  Cards cards;
};
GatheredBuild FindBuild(const std::vector<int>& owned);

// A small picture of one of them.
class UIWidgetCardPartner : public Widget {
 public:
  void InitByData(const Config::CardDataBase& card);

 private:
  Bound<Image> m_imgIcon{this, "m_imgIcon"};
};
