#pragma once
// Short-lived bits of paint: sparks, puffs, stars, rings, and small figures that are thrown about. It makes and moves
// them; the renderer draws `particles`. An effect of several layers is a node with one system and child nodes with
// more: the upper one leads, and the others play, stop and end with it.
//
// Effects are modelled 1 m wide: everything grows with the scale of the node.
#include <functional>
#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/animation/Curve.h"

struct Particle {
  Vec3 position, velocity;                        // in the world
  float size = 1, angle = 0;                      // now: metres high, degrees
  Color color;                                    // now
  float age = 0, life = 1;                        // seconds
  float startSize = 1, startAngle = 0, spin = 0;  // degrees a second
  Color startColor;
};

// A number, or any number between two: `0.5` or `(0.5,0.8)`.
struct Range {
  float min = 0, max = 0;
  static bool FromText(std::string_view text, Range& range);
  std::string ToText() const;
};

// Where particles begin, and where their speed takes them. Ring and Cone lie around the node's y axis.
ENUM(Emitter, Point,  // upwards
     Sphere,          // from its surface outwards
     Ring,            // outwards
     Disc,            // anywhere in the ring, upwards
     Cone)            // from the ring, up to `spread` degrees off the axis

class ParticleSystem : public Component {
 public:
  // ---- How it looks
  std::string shape = "puff";  // a Shape (Paint.h) or a figure
  float additive = 0;          // 0 covers, 1 adds its light
  bool flat = false;           // lies on the ground instead of facing the camera
  bool alongWay = false;       // the sprite lies in the direction of its flight
  float aspect = 1;            // width as part of the height; along the way: thickness as part of the length
  int order = 0;               // sorted as if so many metres nearer to the camera: higher ones are on top

  // ---- Emission. Seconds and metres.
  float delay = 0;
  float duration = 0;  // of one round of emission; a mere burst needs none
  bool loop = false;   // begins again after `duration`
  float rate = 0;      // particles a second
  int burst = 0;       // particles at the beginning of each round
  int limit = 1000;    // the most that live at once
  Emitter emitter = Emitter::Point;
  float radius = 0;
  float arc = 360;      // of a ring, in degrees, centred on the node's forward axis
  float spread = 20;    // of a cone
  Vec3 offset, turn;    // of the emitter on its node
  bool isEven = false;  // a burst is spaced evenly on its ring instead of at random

  // ---- The particles
  Range life{1, 1}, speed, size{1, 1}, angle, spin;
  Vec3 push;                           // velocity on top, in the world
  float gravity = 0;                   // downwards; less than 0 rises
  float drag = 0;                      // about a third of the speed is left after 1 / drag seconds
  float lean = 0;                      // degrees by which a sprite leans away from the middle
  bool follows = false;                // moves with the node
  std::vector<Color> colors{Color{}};  // used in turn
  Curve sizeOverLife{{{0, 1, {}}}};    // times the size; the time of both runs from 0 to 1
  Gradient colorOverLife;              // times the colour

  bool playOnStart = true;
  bool unscaled = false;  // runs on while the game is paused
  std::string Missing() const override;
  RECORD(ParticleSystem, shape, additive, flat, alongWay, aspect, order, delay, duration, loop, rate, burst, limit,
         emitter, radius, arc, spread, offset, turn, isEven, life, speed, size, angle, spin, push, gravity, drag, lean,
         follows, colors, sizeOverLife, colorOverLife, playOnStart, unscaled)

  std::vector<Particle> particles;  // alive now; code may move them
  std::function<void()> stopped;    // called when a leading system and all it leads have stopped and are empty

  void Play();  // from the beginning
  void Stop();  // emits no more; living particles run out
  bool IsPlaying() const { return isPlaying; }

  void Created() override;
  void Enabled() override;
  void Disabled() override;  // removes all particles at once
  void Update() override;

 private:
  void Begin();
  void Emit(float seconds);
  void Add(float around);
  void Move(float seconds);
  void FollowNode();
  void Show(float seconds);  // positions and looks: headless runs need only their ages
  bool IsOver() const { return !isPlaying && particles.empty(); }
  float Pick(Range range) { return Lerp(range.min, range.max, Random()); }
  float Random();  // its own generator: effects must not change the draws of the rules

  Ref<ParticleSystem> leader;
  std::vector<Ref<ParticleSystem>> led;
  bool isPlaying = false, isRoundDue = false, isEndAwaited = false;
  float time = 0, owed = 0;  // seconds in this round; particles not yet emitted
  uint32_t given = 0, seed = 1;
  Vec3 lastPlace;  // of the node, when its particles last followed
};
