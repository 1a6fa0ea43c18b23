#pragma once
// A mark for enemies to come: their portrait, their number, and arrows that tell from where they come. The template
// EntityIndicator has its parts.
#include "engine/Node.h"
#include "ui/Graphics.h"
#include "ui/Label.h"

class BattleEntityPlaceHolder;

class EntityIndicator : public Component {
 public:
  Ref<Label> textNumber;
  Ref<Image> actorImage;
  Ref<Node> ways;     // holds the arrows, copies of the template IndicatorWay
  Vec2 offset{1, 0};  // from one mark of a place to the next, in layout units
  RECORD(EntityIndicator, textNumber, actorImage, ways, offset)

  static EntityIndicator* Create(Node& parent, const std::string& actorName, int count);  // null without the template
  void ShowWays(const std::vector<Vec2>& directions);  // an arrow for each, on the screen

  Ref<Node> followTrans;  // the place where they will land, for marks on the field
};

std::string PictureOf(const BattleEntityPlaceHolder& slot);  // its building, or what can be built there
