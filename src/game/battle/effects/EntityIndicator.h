#pragma once
// A mark for enemies to come: their portrait, their number, and the tower that they fear most. The template
// EntityIndicator has its parts.
#include "engine/Node.h"
#include "ui/Graphics.h"
#include "ui/Label.h"

class EntityIndicator : public Component {
 public:
  Ref<Label> textNumber;
  Ref<Image> actorImage, towerImage;
  Vec2 offset{1, 0};  // from one mark of a place to the next, in layout units
  RECORD(EntityIndicator, textNumber, actorImage, towerImage, offset)

  static EntityIndicator* Create(Node& parent, const std::string& actorName, int count);  // null without the template
  void HideTower();

  Ref<Node> followTrans;  // the place where they will land, for marks on the field
};
