#include "game/screens/battle/CardBuilds.h"

#include <algorithm>
#include <ranges>

#include "game/common/Res.h"

namespace {
bool HasNameOf(const Cards& cards, const Config::CardDataBase& card) {
  return std::ranges::any_of(cards, [&](auto* one) { return one->CardName == card.CardName; });
}

enum class Role { None, Other, Core };
Role RoleOf(const Config::CardDataBase& card, const Config::CardBuild& build) {
  if (HasNameOf(build.Core_Ref, card)) return Role::Core;
  return HasNameOf(build.Others_Ref, card) ? Role::Other : Role::None;
}

bool GoTogether(const Config::CardDataBase& a, const Config::CardDataBase& b) {
  return std::ranges::any_of(Tables::TbCardBuild.DataList(), [&](const Config::CardBuild& build) {
    const Role ofA = RoleOf(a, build), ofB = RoleOf(b, build);
    return ofA != Role::None && ofB != Role::None && (ofA == Role::Core || ofB == Role::Core);
  });
}
}  // namespace

Cards FindPartners(const Config::CardDataBase& card, const std::vector<int>& owned) {
  Cards partners;
  for (const int id : owned | std::views::reverse) {
    const Config::CardDataBase& other = Tables::TbCardDataBase.Get(id);
    if (other.CardName != card.CardName && !HasNameOf(partners, other) && GoTogether(card, other))
      partners.push_back(&other);
  }
  return partners;
}

GatheredBuild FindBuild(const std::vector<int>& owned) {
  GatheredBuild best;
  int most = 2;  // fewer cards than three are no build
  for (const Config::CardBuild& build : Tables::TbCardBuild.DataList()) {
    GatheredBuild found{&build, {}};
    int count = 0;
    bool hasCore = false;
    for (const int id : owned) {
      const Config::CardDataBase& card = Tables::TbCardDataBase.Get(id);
      const Role role = RoleOf(card, build);
      if (role == Role::None) continue;
      count++;
      hasCore |= role == Role::Core;
      if (!HasNameOf(found.cards, card)) found.cards.push_back(&card);
    }
    const bool isOneSkill = found.cards.size() < 2;  // with its upgrades
    if (!hasCore || isOneSkill || count <= most) continue;
    most = count;
    best = std::move(found);
  }
  return best;
}

void UIWidgetCardPartner::InitByData(const Config::CardDataBase& card) {
  Util::Res::LoadSprite(*m_imgIcon, card.CardIcon);
}
REGISTER(Widget, UIWidgetCardPartner);
