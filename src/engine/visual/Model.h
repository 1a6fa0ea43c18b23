#pragma once
// A figure of content/figures.txt on a node: a few groups of round solids that move, turn and stretch about their
// pivots. Rules never read it. Headless runs compute nothing of it.
#include <map>
#include <string>
#include <vector>

#include "engine/Component.h"

// The current motion of a group, relative to its recipe. Whole-figure motion is the pose of the group "".
struct Pose {
  Vec3 move;
  Vec3 turn;  // degrees
  Vec3 scale{1, 1, 1};
  RECORD(Pose, move, turn, scale)
};

class Model : public Component {
 public:
  std::string figure;
  std::vector<std::string> dresses;  // figures with the same groups: some of its kind look like these
  Color tint;                        // multiplies the paint
  Color flash{1, 1, 1, 0};           // brightens towards this colour by its opacity, for hits
  float swell = 0;                   // larger by this part, only visually
  float glow = 0;                    // added to the glow of every part
  float variety = 0;      // figures of one kind differ in size by up to this part, and a little more in lightness
  float seenThrough = 0;  // 0 to 1: how clearly it shows through other figures that cover it
  bool castsShadow = true;
  bool hasOutline = true;
  std::map<std::string, Pose> stand;  // how groups stand until an animator moves them: {sail={turn=(0,-62,0)}}
  RECORD(Model, figure, dresses, tint, flash, swell, glow, variety, seenThrough, castsShadow, hasOutline, stand)

  std::string Missing() const override;

  // The pose of a group, to be written by animators; null when the figure has no such group. Valid until the figure
  // changes.
  Pose* Group(std::string_view name);
  const std::vector<Pose>& Poses();  // first the whole figure, then the groups in recipe order

 private:
  void Prepare();  // for the figure that it shows now
  std::vector<Pose> poses;
  std::string posedFigure;
};

// Keeps the figures on and below its node visible: they are drawn over other figures that cover them. What only circles
// around it is left out.
class ShowsThrough : public Component {
 public:
  static constexpr float Reach = 2.2f;  // metres
};
