#pragma once
// The light of a scene: one sun with its shadows, sky above, bounce from below, a rim around figures, and fog. Colours
// are linear light and may exceed 1, except fog, which is sRGB. content/light holds the lights of the game.
#include "engine/Component.h"

class Daylight : public Component {
 public:
  Vec3 towardsSun{-.55f, .80f, -.42f};
  Vec3 sun{.86f, .76f, .58f}, sky{.42f, .47f, .58f}, bounce{.36f, .31f, .36f}, rim{.50f, .45f, .35f};
  Color fog = Color::FromRgb(0xBDE6E0);
  float fogDensity = .006f;
  float fogStart = 36;          // metres from the eye
  float cornerDarkness = .14f;  // how much darker the picture's corners are, 0 to 1
  float shadowWidth = 44;       // metres: side of the square around the view that has shadows; more makes them coarser
  bool areLampsLit = false;
  float lamplight = .4f;  // how much of their light the eye sees: all of it in the evening, more at night
  RECORD(Daylight, towardsSun, sun, sky, bounce, rim, fog, fogDensity, fogStart, cornerDarkness, shadowWidth,
         areLampsLit, lamplight)
};

// On the glow of a lamp, a fire or the hero: it is active only in scenes whose lamps are lit.
class Lamplight : public Component {
 public:
  void Started() override;
};

// Warm light around a lamp, on the ground and on the figures that stand there.
class LightPool : public Component {
 public:
  float radius = 3;    // metres to where nothing is left of it
  float strength = 1;  // 0 to 1
  RECORD(LightPool, radius, strength)
};
