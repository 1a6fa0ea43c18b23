#pragma once
// Contracts as windows show them: with the elements that each asks for, and whether the battle has them.
#include <array>

#include "framework/WidgetList.h"
#include "game/config/Card.h"

// The nodes that show a contract's condition: up to two elements.
struct ContractConditionView {
  std::array<Image*, 2> tags;
  std::array<Label*, 2> numbers;
  Node *on, *off;  // one of them is shown: condition met, or not
  const char* format = "{0}/{1}";
  Color met = Color::FromRgb(0xFFFFFF);  // of a number that suffices
  void Show(int cardId) const;
};

// A contract already taken. A tap explains it.
class UIWidgetContractItem : public Widget {
 public:
  void InitByData(int cardId);

 private:
  void OnClickContractBtn();
  const Config::CardDataBase* _cardInfo = nullptr;
  Bound<Button> m_btnContract{this, "m_btnContract", &UIWidgetContractItem::OnClickContractBtn};
  Bound<Image> m_imgContractIcon{this, "m_goIconLayer/m_imgContractIcon"};
  Bound<Label> m_tmpContractName{this, "m_tmpContractName"};
  Bound<Image> m_imgTag1{this, "m_goContractCardTag/TagLayer/root/Tag1/m_imgTag1"};
  Bound<Label> m_tmpNumber1{this, "m_goContractCardTag/TagLayer/root/Tag1/m_tmpNumber1"};
  Bound<Image> m_imgTag2{this, "m_goContractCardTag/TagLayer/root/Tag2/m_imgTag2"};
  Bound<Label> m_tmpNumber2{this, "m_goContractCardTag/TagLayer/root/Tag2/m_tmpNumber2"};
  Bound<Node> m_goOn{this, "m_goState/m_goOn"};
  Bound<Node> m_goOff{this, "m_goState/m_goOff"};
};

// A contract as a read-only card.
class UIWidgetContractCardItemActive : public Widget {
 public:
  void InitByData(const Config::CardDataBase& card);  // invisible until DelayShow
  Task<> DelayShow(float delay);                      // seconds of real time

 private:
#define TAGS "m_imgDescBg/UIWidgetContractCardTag/TagLayer/"
  Bound<Label> m_textCardDesc{this, "m_imgDescBg/m_textCardDesc"};
  Bound<Image> m_imgTag1{this, TAGS "m_imgTag1"};
  Bound<Label> m_textNumber1{this, TAGS "m_imgTag1/m_textNumber1"};
  Bound<Image> m_imgTag2{this, TAGS "m_imgTag2"};
  Bound<Label> m_textNumber2{this, TAGS "m_imgTag2/m_textNumber2"};
#undef TAGS
  Bound<Node> m_goOn{this, "m_imgDescBg/state/m_goOn"};
  Bound<Node> m_goOff{this, "m_imgDescBg/state/m_goOff"};
  Bound<Label> m_textCardName{this, "m_imgTierbg02/bg/m_textCardName"};
  Bound<Image> m_imgIcon{this, "m_imgTierbg01/m_imgBaseIcon/m_imgIcon"};
};

// All contracts taken.
class UIWidgetContractShow : public Widget {
 public:
  void InitByData();

 private:
  WidgetList<UIWidgetContractItem> contractItems{this};
  Bound<Node> m_itemContent{this, "Scroll View/Viewport/m_itemContent"};
};

// Announces the contracts that have come into force, one after the other. Does nothing while it is doing so.
void ShowContractActive();
