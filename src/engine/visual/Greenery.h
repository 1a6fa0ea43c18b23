#pragma once
// Strews figures over an island at random: grass, flowers, pebbles, trees along its rim. The same seed gives the same
// meadow. Nothing lands on a road or on models near its node, so that paths and doors stay free.
#include <string>
#include <vector>

#include "engine/Component.h"

class Greenery : public Component {
 public:
  std::vector<std::string> figures;
  int count = 20;         // tries; some find no room
  float radius = 4;       // metres around the node
  float inner = 0;        // part of the radius that stays empty: 0.8 leaves a rim
  float depth = .85f;     // as that of the island
  float room = .9f;       // metres kept free around the models below the parent node; half of it beside roads
  Vec2 size{.75f, 1.1f};  // the smallest and the largest scale of a figure
  int clumps = 0;         // the figures stand together in so many places; 0: everywhere
  float spread = 2.2f;    // metres from the middle of a clump to its last figure
  bool isTall = false;    // trees and rocks: with outline and shadow, and not onto each other
  std::string places;     // a node of the scene: room is kept around its children too, as something will stand there
  int seed = 1;
  RECORD(Greenery, figures, count, radius, inner, depth, room, size, clumps, spread, isTall, places, seed)

  void Started() override;
};
