#include "game/screens/battle/CardParts.h"

#include "base/Format.h"
#include "framework/Localization.h"
#include "game/common/Res.h"
#include "game/config/Item.h"

void UIWidgetCardLevel::SetLevelShow(bool isShown, int level) {
  SetVisible(isShown);
  m_tmpLevel->SetText(FormatText("Lv.{0}", level));
  m_goLevelUp->SetActive(level > 1);
}
REGISTER(Widget, UIWidgetCardLevel);

void UIWidgetCardTag::ShowElementTag(const std::vector<ElementType>& elements) {
  Image* const tags[] = {m_imgTag1, m_imgTag2, m_imgTag3};
  if (elements.size() > std::size(tags)) Log::Error("卡片的属性元素数量不能超过3个");
  for (size_t i = 0; i < std::size(tags); i++) {
    tags[i]->GetNode().SetActive(i < elements.size());
    if (i < elements.size()) Util::Res::LoadSprite(*tags[i], FormatText("elementIcon_{0}", elements[i]));
  }
  m_goTagLayer->SetActive(!elements.empty());
  SetVisible(!elements.empty());
}
REGISTER(Widget, UIWidgetCardTag);

void UIWidgetCardTire::ShowTire(Tire tire) {
  if (tire < Tire::Common || tire > Tire::Legendary) return;
  Node* const marks[] = {m_goCommon, m_goUncommon, m_goRare, m_goLegendary};
  for (size_t i = 0; i < std::size(marks); i++) marks[i]->SetActive(i + 1 == static_cast<size_t>(tire));
}
REGISTER(Widget, UIWidgetCardTire);

// ---- What it does

template <class Row>
static const Config::AffixBaseInfo* FirstAffix(const Row* row) {
  return row && !row->FixedAffix.empty() ? Tables::TbAffixBaseInfo.GetOrDefault(row->FixedAffix.front()) : nullptr;
}

const Config::AffixBaseInfo* AffixOf(const Config::CardDataBase& card) {
  switch (card.CardType) {
    case CardType::BuildingProperty:
      return FirstAffix(Tables::TbCardDataDetailBuildingProperty.GetOrDefault(card.Id));
    case CardType::WeaponAction:
      return FirstAffix(Tables::TbCardDataDetailWeaponAction.GetOrDefault(card.Id));
    case CardType::Relic: {
      const auto* relic = Tables::TbCardDataDetailRelic.GetOrDefault(card.Id);
      return relic ? relic->AffixResName_Ref : nullptr;
    }
    default: {
      const auto* skill = Tables::TbCardDataDetailSkill.GetOrDefault(card.Id);
      return skill ? Tables::TbAffixBaseInfo.GetOrDefault(skill->RelateEffect) : nullptr;
    }
  }
}

std::vector<ElementType> NewElements(const Config::CardDataBase& card, size_t timesTaken) {
  const Config::AffixBaseInfo* affix = AffixOf(card);
  const Config::AffixBean* level = AffixLevel(affix, timesTaken);
  if (!level) return {};
  std::vector<ElementType> elements = level->ElementList;
  if (timesTaken > 0 && level->AffixType == AffixType::Skill)
    for (const ElementType had : affix->AffixData[timesTaken - 1].ElementList)
      if (auto same = std::ranges::find(elements, had); same != elements.end()) elements.erase(same);
  return elements;
}

// ---- Texts

static std::string Filled(const Config::AffixBean& bean, const std::vector<std::string>& values) {
  return FormatTextWith(Localization::GetString(bean.DescKey),
                        std::vector<FormatArgument>(values.begin(), values.end()));
}

static std::string Colored(std::string_view color, const std::string& value) {
  return FormatText("<color=#{0}>{1}</color>", color, value);
}

std::string AffixText(const Config::AffixBean& bean, std::string_view color) {
  std::vector<std::string> values;
  for (const std::string& value : bean.DescValue) values.push_back(Colored(color, value));
  return Filled(bean, values);
}

std::string AffixTextFrom(const Config::AffixBean* before, const Config::AffixBean& bean) {
  if (!before) return Filled(bean, bean.DescValue);
  std::vector<std::string> values;
  for (size_t i = 0; i < bean.DescValue.size(); i++) {
    const std::string now = Colored("BA7E00", bean.DescValue[i]);
    const bool isChanged = i < before->DescValue.size() && before->DescValue[i] != bean.DescValue[i];
    values.push_back(isChanged ? Colored("999999", before->DescValue[i]) + " → " + now : now);
  }
  return Filled(bean, values);
}
