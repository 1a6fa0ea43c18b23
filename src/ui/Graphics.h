#pragma once
// Components that paint a canvas node: boxes and pictures, and areas that are only touched. Texts are in Label.h.
// Several graphics on one node are painted in component order.
#include <string>

#include "ui/CanvasPart.h"
#include "ui/DrawList.h"

class Graphic : public CanvasPart {
 public:
  Color color;        // multiplies what is painted; of a Box only its face and lip
  bool touch = true;  // stops fingers from reaching what lies below
  RECORD(Graphic, color, touch)
  void SetColor(Color c) { color = c; }
  bool IsTouched(Vec2 local) override;
  void Paint(Painter& painter) override;
  // Paints into that rectangle of the painter's node: its own one, or a part of a drawing.
  virtual void PaintIn(Painter&, const Rect&, [[maybe_unused]] Color tint) {}
  // Units that it and its content move down at this depth of a press.
  virtual float Sink([[maybe_unused]] float depth) const { return 0; }
};

// The look of a box: a shared style by its name in the tree `styles`, changed where needed: `sun`, `panel{radius=44}`
// or `{radius=20, top=sand, bottom=sand}`.
struct BoxLook {
  std::string name;
  BoxStyle box;
  bool operator==(const BoxLook&) const = default;
  static bool FromText(std::string_view text, BoxLook& look);
  std::string ToText() const;
};

class Box : public Graphic {
 public:
  BoxLook style;
  RECORD_OF(Box, Graphic, style)
  void SetStyle(std::string_view name);
  float Sink(float depth) const override;
  void PaintIn(Painter& painter, const Rect& rect, Color tint) override;
};

// The striped cloth over every window, scallops included: sea green unless it is given a colour.
class Awning : public Graphic {
 public:
  void PaintIn(Painter& painter, const Rect& cloth, Color tint) override;
};

// A sprite by its name: a file below `icons`, or a drawing of boxes and icons from layouts/parts/sprites.tree. Without
// one nothing is painted, unless it is `solid`: then a rectangle of its colour.
class Image : public Graphic {
 public:
  std::string sprite;
  float fill = 1;  // shown part, 0 to 1 (more shows all): from the left, or clockwise from the top for a ring
  bool ring = false;
  bool solid = false;
  bool keepShape = false;  // as large as fits without being stretched
  float drop = 0;          // the picture's hard shadow below it, in units
  Vec2 places;             // repeated on places of this size, as far as they begin in the rectangle; 0: shown once
  RECORD_OF(Image, Graphic, sprite, fill, ring, solid, keepShape, drop, places)
  void SetSprite(std::string_view name) { sprite = name; }
  static bool HasSprite(std::string_view sprite);
  std::string Missing() const override;
  float Sink(float depth) const override;
  void PaintIn(Painter& painter, const Rect& rect, Color tint) override;

 private:
  void PaintOnce(Painter& painter, const Rect& rect, Color tint);
  void Look();
  const struct Sprite* found = nullptr;  // the file of that name
  Ref<const Node> drawing;               // or the drawing
  std::string foundName;
};

// A picture that the renderer makes: minimap, blurred world, portrait.
class RawImage : public Graphic {
 public:
  int texture = -1;  // the renderer's number; -1 paints nothing
  RECORD_OF(RawImage, Graphic, texture)
  void PaintIn(Painter& painter, const Rect& rect, Color tint) override;
};

// Beside a RawImage of the blurred world: has the world drawn for it whenever it appears.
class UIBgBlur : public CanvasPart {
 public:
  void Enabled() override { TestBlur(); }
  void SetEnable(bool isOK);  // shows the world as it is now, or nothing
  void TestBlur() { SetEnable(true); }
  void SetSortingOrder(int order);
};

// Paints nothing but can be touched: larger areas around small controls, windows that stop every touch. It may reach
// beyond its rectangle.
class TouchArea : public Graphic {
 public:
  float reach = 0;
  bool stopsTaps = false;  // a tap ends here although the node lies in a control: for windows inside a closing backdrop
  RECORD_OF(TouchArea, Graphic, reach, stopsTaps)
  bool IsTouched(Vec2 local) override;
  bool TakesTaps(Vec2) override { return stopsTaps; }
};

// Fades a part of the canvas, or switches off its controls.
class CanvasGroup : public CanvasPart {
 public:
  float alpha = 1;
  bool interactable = true;   // false: controls inside take no taps, but still stop them
  bool blocksTouches = true;  // false: fingers reach what lies below
  RECORD(CanvasGroup, alpha, interactable, blocksTouches)
  void Shape(View& own, View& inside) override;
};

// Clips the node's children to its rectangle; clipped parts take no touches.
class Mask : public CanvasPart {
 public:
  float radius = 0;  // of the corners
  RECORD(Mask, radius)
  void Shape(View& own, View& inside) override;
};
