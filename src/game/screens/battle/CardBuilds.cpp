#include "game/screens/battle/CardBuilds.h"

#include <algorithm>
#include <ranges>

#include "game/common/Res.h"

namespace {
bool HasNameOf(const Cards& cards, const Config::CardDataBase& card) {
  return std::ranges::any_of(cards, [&](auto* one) { return one->CardName == card.CardName; });
}

bool AreTogether(const Config::CardBuild& build, const Config::CardDataBase& a, const Config::CardDataBase& b) {
  const bool isCoreA = HasNameOf(build.Core_Ref, a), isCoreB = HasNameOf(build.Core_Ref, b);
  return (isCoreA && (isCoreB || HasNameOf(build.Others_Ref, b))) || (isCoreB && HasNameOf(build.Others_Ref, a));
}
}  // namespace

Cards Partners(const Config::CardDataBase& card, const std::vector<int>& owned) {
  Cards partners;
  for (const int id : owned | std::views::reverse) {
    const Config::CardDataBase& other = Tables::TbCardDataBase.Get(id);
    if (other.CardName != card.CardName && !HasNameOf(partners, other) &&
        std::ranges::any_of(Tables::TbCardBuild.DataList(),
                            [&](auto& build) { return AreTogether(build, card, other); }))
      partners.push_back(&other);
  }
  return partners;
}

GatheredBuild Gathered(const std::vector<int>& owned) {
  constexpr ptrdiff_t Least = 3;
  GatheredBuild best;
  ptrdiff_t most = Least - 1;
  for (const Config::CardBuild& build : Tables::TbCardBuild.DataList()) {
    GatheredBuild found{&build, {}};
    ptrdiff_t count = 0;
    bool hasCore = false;
    for (const int id : owned) {
      const Config::CardDataBase& card = Tables::TbCardDataBase.Get(id);
      const bool isCore = HasNameOf(build.Core_Ref, card);
      if (!isCore && !HasNameOf(build.Others_Ref, card)) continue;
      hasCore |= isCore;
      count++;
      if (!HasNameOf(found.cards, card)) found.cards.push_back(&card);
    }
    if (!hasCore || found.cards.size() < 2 || count <= most) continue;
    most = count;
    best = std::move(found);
  }
  return best;
}

void UIWidgetCardPartner::InitByData(const Config::CardDataBase& card) {
  Util::Res::LoadSprite(*m_imgIcon, card.CardIcon);
}
REGISTER(Widget, UIWidgetCardPartner);
