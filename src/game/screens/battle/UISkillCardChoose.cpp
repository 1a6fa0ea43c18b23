// A level-up of the hero: the player chooses a skill, a special move, a relic, or an effect on all towers.
#include <algorithm>

#include "base/Format.h"
#include "framework/Localization.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleEntityPlaceHolder.h"
#include "game/common/GameEvents.h"
#include "game/common/Res.h"
#include "game/common/Text.h"
#include "game/screens/battle/CardParts.h"
#include "game/screens/battle/CardWindow.h"

namespace {
class WidgetSkillCardChooseItem : public CardItem {
 public:
  void OnCreate() override {
    CardItem::OnCreate();
    levelWidget = CreateWidget<UIWidgetCardLevel>(m_goUIWidgetCardLevel, false);
    tagWidget = CreateWidget<UIWidgetCardTag>(m_goUIWidgetCardTag, false);
  }

  void InitByData(const Config::CardDataBase& card, const std::vector<int>& owned) {
    Init(card, *m_tmpCardName, *m_imgIcon);
    Util::Res::LoadSprite(*m_imgTire01, FormatText("levelUpNameBg_{0}", card.CardTypeBg));
    Util::Res::LoadSprite(*m_imgTire02, FormatText("levelUpBg_{0}", card.CardTypeBg));
    Util::Res::LoadSprite(*m_imgDescBg, FormatText("levelUpDescBg_{0}", card.CardTypeBg));
    const auto timesTaken = static_cast<size_t>(std::ranges::count(owned, card.Id));
    const Config::AffixBaseInfo* affix = AffixOf(card);
    const Config::AffixBean* level = AffixLevel(affix, timesTaken);
    levelWidget->SetLevelShow(level && affix->AffixData.size() > 1, static_cast<int>(timesTaken) + 1);
    tagWidget->ShowElementTag(NewElements(card, timesTaken));
    m_tmpCardDesc->SetText(level && level->ShowInDesc ? Util::Text::ParseLinkTag(AffixText(*level, "009115"))
                                                      : Localization::GetString(card.CardDesc));
  }

 private:
  UIWidgetCardLevel* levelWidget = nullptr;
  UIWidgetCardTag* tagWidget = nullptr;
  Bound<Image> m_imgTire01{this, "root/m_imgNameBg/m_imgTire01"};
  Bound<Label> m_tmpCardName{this, "root/m_imgNameBg/m_imgTire01/NameBg/m_tmpCardName"};
  Bound<Node> m_goUIWidgetCardTag{this, "root/m_imgNameBg/m_goUIWidgetCardTag"};
  Bound<Image> m_imgTire02{this, "root/m_imgTire02"};
  Bound<Image> m_imgIcon{this, "root/m_imgTire02/m_imgIcon"};
  Bound<Node> m_goUIWidgetCardLevel{this, "root/m_goUIWidgetCardLevel"};
  Bound<Image> m_imgDescBg{this, "root/m_imgDescBg"};
  Bound<Label> m_tmpCardDesc{this, "root/m_imgDescBg/m_tmpCardDesc"};
};
REGISTER(Widget, WidgetSkillCardChooseItem);

class UISkillCardChoose : public SlotCardWindow {
 private:
  CardHand DealHand() override {
    CardHand hand = GetSkillCardList(Run().hands.LevelUpCardCount);
    Run().hands.UpdateCardChooseRate(hand);
    return hand;
  }
  CardHand GetSkillCardList(int count) {
    CardTaker taker = Taker();
    taker.weapon = BattleControl::Instance->GetHeroWeapon();
    return dealer.DealLevelUp(
        AvailableCards({CardType::Relic, CardType::Skill, CardType::WeaponAction, CardType::GlobalSkill}, taker),
        static_cast<size_t>(count));
  }

  void ShowHand(const CardHand& hand) override {
    SlotCardWindow::ShowHand(hand);
    cardChooseItem.Adjust(m_itemRoot, hand.size(), 1, [this, hand](WidgetSkillCardChooseItem& item, size_t i) {
      item.InitByData(*hand[i], holder->affixHolder->allCardList);
      item.DelayShow(0.05f * static_cast<float>(i));
    });
  }

  void Take(const Config::CardDataBase& card) override { holder->affixHolder->AddCard(card.Id, card.CardType); }
  // Levels that came together are one interruption.
  bool HasMoreChoices() override {
    HandRules& hands = Run().hands;
    if (++hands.TheLevelUpChooseCount < hands.LevelUpOnceChooseCount) return true;
    if (hands.UpgradeLevel <= 1) return false;
    hands.UpgradeLevel--;
    hands.TheLevelUpChooseCount = 0;
    OnLevelUpChooseFinish.Send();
    RenewFreeRefreshes();
    return true;
  }
  int* TotalFreeRefreshCount() override { return &Run().hands.TotalSkillFreeRefreshCount; }
  void AfterClose() override {
    OnLevelUpChooseFinish.Send();
    if (Run().hands.UpgradeLevel > 0 && --Run().hands.UpgradeLevel > 0)
      PlayerLevelUpEvent.Send();  // the hand of an earlier level was empty
  }

  WidgetList<WidgetSkillCardChooseItem> cardChooseItem{this};
};
REGISTER(Window, UISkillCardChoose);
}  // namespace
