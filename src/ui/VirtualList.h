#pragma once
// A list or grid of any length that creates only the visible cells. Needs a ScrollView on the same node. Cells are
// copies of one node and are filled again when they show another entry.
#include <functional>
#include <string>

#include "ui/ScrollView.h"

class VirtualList : public CanvasPart {
 public:
  Ref<Node> cell;                    // cell template; itself hidden
  std::string cellTree;              // or the name of a content tree
  Vec2 cellSize{100, 100}, spacing;  // a width of 0 fills the list
  Sides padding;
  int columns = 1;      // 0: as many as fit into the width
  bool spread = false;  // columns stand farther apart until they fill the width
  RECORD(VirtualList, cell, cellTree, cellSize, spacing, padding, columns, spread)

  std::string Missing() const override;

  using Fill = std::function<void(Node& cell, int index)>;
  void Show(int count, Fill fill);  // keeps the scroll position if possible
  void Refresh();                   // fills all cells again
  void ScrollTo(int index);         // just far enough to show all of it
  Node* CellOf(int index) const;    // null if no cell holds it; may be just out of view

  void Created() override;
  void LateUpdate() override;

 private:
  struct Cell {
    Ref<Node> node;
    int index = -1;
  };
  int ColumnCount() const;
  Rect PlaceOf(int index) const;  // in the content
  void Flow();                    // lays out for the current width
  void ShowCell(int index, int first, int end);
  Node* MakeCell();
  Fill fill;
  int count = 0;
  float width = 0;  // of the view at the last layout
  std::vector<Cell> cells;
  Ref<ScrollView> view;
};
