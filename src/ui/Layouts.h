#pragma once
// Components that place the active children of their node, in sibling order. In a row or column a child keeps its own
// size; where that is 0 it becomes as large as its content. Its anchor and `at` are ignored.
#include "ui/CanvasPart.h"

class LayoutGroup : public CanvasPart {
 public:
  Sides padding;
  Vec2 align{0, 0};  // where the children stand in spare room: 0 left or top, 0.5 middle, 1 right or bottom
  RECORD(LayoutGroup, padding, align)
};

class StackLayout : public LayoutGroup {
 public:
  float spacing = 0;
  bool stretch = false;  // children become as wide as a column, as high as a row
  RECORD_OF(StackLayout, LayoutGroup, spacing, stretch)
  Vec2 Preferred(float width) override;
  bool Arrange() override;

 protected:
  explicit StackLayout(bool isRow) : isRow(isRow) {}

 private:
  bool isRow;
};
class RowLayout : public StackLayout {
 public:
  RowLayout() : StackLayout(true) {}
};
class ColumnLayout : public StackLayout {
 public:
  ColumnLayout() : StackLayout(false) {}
};

// Equal cells, row after row. The number of columns follows from the width unless it is given.
class GridLayout : public LayoutGroup {
 public:
  Vec2 cell{100, 100}, spacing;
  int columns = 0;
  bool stretch = false;  // cells grow wider until they fill the row
  RECORD_OF(GridLayout, LayoutGroup, cell, spacing, columns, stretch)
  Vec2 Preferred(float width) override;
  bool Arrange() override;

 private:
  int ColumnsIn(float width) const;
};

// Makes its node as large as the content.
class FitContent : public CanvasPart {
 public:
  bool width = false, height = true;
  RECORD(FitContent, width, height)
  void Fit(Vec2& size) override;
};

// Sizes that override the node's own size and content (0: none), and its share of a group's spare room.
class LayoutElement : public CanvasPart {
 public:
  Vec2 least, preferred;
  Vec2 flexible;         // share of spare room
  bool ignored = false;  // placed by its own anchor
  RECORD(LayoutElement, least, preferred, flexible, ignored)
  void Fit(Vec2& size) override;
};

// Grows beyond its place until it has this aspect ratio, width by height: a picture covers the place without being
// stretched, and the mask around it cuts off the rest.
class CoverPlace : public CanvasPart {
 public:
  float shape = 1;
  RECORD(CoverPlace, shape)
  void Fit(Vec2& size) override;
};

// Shows content of this size larger or smaller as a whole, as its place allows. It owns the node's scale: animations
// scale the node around it.
class ZoomToPlace : public CanvasPart {
 public:
  Vec2 content{100, 100};
  RECORD(ZoomToPlace, content)
  void Fit(Vec2& size) override;
};
