#pragma once
// A band across the screen that announces something over a battle. FindRoom keeps it off the lamp and off other bands.
// Lies on the node of the band.
#include "ui/CanvasPart.h"

class Announcement : public CanvasPart {
 public:
  void Created() override { place = GetRect().At(); }
  void FindRoom();  // where the layout has it, else at the lower edge of the screen, above others

 private:
  const Announcement* FindCovered(const Rect& room) const;
  Vec2 place;  // as the layout has it
};
