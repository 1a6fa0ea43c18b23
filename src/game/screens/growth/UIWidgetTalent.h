#pragma once
// The tab of the upgrade window where talents are bought: a board of five by five cells for each grid, the grids to
// choose from, and how many talents the shown one still takes.
#include "framework/Widget.h"

class UIWidgetSmallTalentGrid;
class UIWidgetTalentItem;

class UIWidgetTalent : public Widget {
 public:
  static constexpr int None = -1;
  int CurTalentGridNo = None;
  int LeftStep = 0;        // talents that the shown grid still takes
  int ChooseIndex = None;  // the chosen cell: its talent's id - 1

  void OnCreate() override;
  void SetTalentByGridId(int gridNo);
  void Choose(int index);
  void RefreshAll();  // after talents were bought or given back

 private:
  void LoadTalentGrid();
  void OnClickBgBtn() { Choose(None); }
  void OnClickResetBtn();

  std::vector<UIWidgetTalentItem*> talentItems;
  std::vector<UIWidgetSmallTalentGrid*> smallTalentGridList;
  Bound<Button> m_btnBg{this, "talentGrp/m_btnBg", &UIWidgetTalent::OnClickBgBtn};
  Bound<Label> m_tmpTitle{this, "talentGrp/topLayer/m_tmpTitle"};
  Bound<Node> m_itemResPanel{this, "talentGrp/topLayer/m_itemResPanel"};
  Bound<Image> m_imgTalentProgress{this, "talentGrp/Progressbar/bg/m_imgTalentProgress"};
  Bound<Label> m_tmpTalentStepLeft{this, "talentGrp/Progressbar/bg/m_tmpTalentStepLeft"};
  Bound<Button> m_btnReset{this, "talentGrp/Progressbar/m_btnReset", &UIWidgetTalent::OnClickResetBtn};
  Bound<Node> m_itemContent{this, "talentGrp/TalentItemList/ItemScrollView/Viewport/m_itemContent"};
  Bound<Node> m_itemTalentGridContent{
      this, "talentGrp/pageLayer/pageLayerGrp/SmallTalentGridList/Viewport/m_itemTalentGridContent"};
};
