// The water around islands. That of neighbours joins in a round shore: what lies nearer to another island is drawn by
// that one.
#include <algorithm>
#include <cmath>

#include "engine/World.h"
#include "engine/visual/Ground.h"
#include "engine/visual/GroundMesh.h"

namespace {
struct Band {
  float from, width;  // metres from the outlines of the islands
  const char* color;
  enum { Shallows, Foam, BrokenFoam } kind;
};
constexpr float Beach = 1.3f;  // metres from the outline to the water
constexpr Band Bands[] = {{Beach + .06f, .1f, "foam", Band::BrokenFoam},
                          {Beach, 1.6f, "shallow", Band::Shallows},
                          {2.9f, .15f, "foam", Band::Foam},
                          {4.3f, .12f, "foam", Band::BrokenFoam}};

constexpr int FoamSteps = 72;       // around the island; a broken line of foam leaves out three of nine
constexpr float FarthestShore = 8;  // metres to a neighbour that changes an island's water

// The distance from two shores at once: less than either where both are near, so their waters join without a corner.
float Joined(float a, float b) {
  constexpr float Melt = 3;
  const float near = std::max(Melt - std::abs(a - b), 0.f);
  return std::min(a, b) - near * near / (4 * Melt);
}

// How thick a broken line of foam is there: it swells and thins out like the stroke of a brush.
float Stroke(float angle) {
  constexpr float Gap = 3, Piece = 6;
  const float along = std::fmod(angle / (2 * Pi) * FoamSteps, Gap + Piece) - Gap;
  return along <= 0 ? 0 : 1.5f * std::sqrt(std::sin(Pi * along / Piece));
}

std::vector<const Island*> NeighboursOf(const Island& island) {
  std::vector<const Island*> neighbours;
  for (const Component* c : World::Running<Island>()) {
    const auto* other = static_cast<const Island*>(c);
    const float apart = (other->GetNode().WorldPosition() - island.GetNode().WorldPosition()).Length();
    if (other != &island && !other->isHill &&
        apart < Island::LargestOutline * (island.radius + other->radius) + FarthestShore)
      neighbours.push_back(other);
  }
  return neighbours;
}

// Adds one band around one island.
class BandPainter {
 public:
  BandPainter(Mesh& mesh, const Island& island, const Band& band, float height)
      : mesh(mesh),
        island(island),
        neighbours(NeighboursOf(island)),
        band(band),
        height(height),
        color(SceneColor(band.color)) {}

  void Paint() {
    for (int i = 0; i < FoamSteps; i++)
      Add(CutAt(StepAngle(i, FoamSteps)), CutAt(StepAngle(i + 1, FoamSteps)), MostSplits);
  }

 private:
  static constexpr int MostSplits = 6;  // of a step, each in two

  // Through the band, in one direction from the middle of the island.
  struct Cut {
    float angle;
    Vec3 inner, outer;
    Color edge;     // of the outer end
    bool isShared;  // ends at the water of a neighbour
  };
  struct End {
    float offset;  // metres from the island's outline
    bool isShared;
  };

  Vec3 At(float angle, float offset) const { return island.Beside(angle, offset) + Vec3{0, height, 0}; }

  float FromNeighbours(Vec3 place) const {
    float nearest = FarthestShore;
    for (const Island* neighbour : neighbours) nearest = std::min(nearest, neighbour->FromOutline(place));
    return nearest;
  }

  // Where the joined waters are so many metres wide, or else where those of a neighbour begin.
  End FindEnd(float angle, float width) const {
    constexpr float Step = .1f;
    for (float offset = Beach;; offset += Step) {
      const float other = FromNeighbours(At(angle, offset));
      if (other <= offset) return {offset + 2 * Step, true};  // overlaps, or a seam would show
      const float wave = .12f * std::sin(angle * 9 + island.seed) * Clamp01((other - offset) / 3);
      const float missing = width + wave - Joined(offset, other);
      if (missing < Step) return {offset + missing, false};
    }
  }

  // Shallows are brightest at the beach. Their colour follows the distance, so that those of neighbours meet in one.
  Color ShallowsAt(float offset) const {
    return Lerp(Lerp(color, SceneColor("foam"), .4f), color, Clamp01((offset - band.from) / band.width));
  }

  Cut CutAt(float angle) const {
    if (band.kind == Band::Shallows) {
      const End end = FindEnd(angle, band.from + band.width);
      return {angle, At(angle, band.from), At(angle, end.offset), ShallowsAt(end.offset), end.isShared};
    }
    const End begin = FindEnd(angle, band.from);
    const float thickness = band.width * (band.kind == Band::BrokenFoam ? Stroke(angle) : 1);
    return {angle, At(angle, begin.offset), At(angle, begin.offset + thickness), color, begin.isShared};
  }

  // The piece between two cuts. Where two waters join, the shore runs away from the island: more pieces keep it round.
  void Add(const Cut& a, const Cut& b, int splits) {
    constexpr float Longest = .5f;  // metres
    if (band.kind != Band::Shallows && a.isShared && b.isShared) return;
    if (splits > 0 && (a.isShared != b.isShared || (a.outer - b.outer).Length() > Longest)) {
      const Cut between = CutAt((a.angle + b.angle) / 2);
      Add(a, between, splits - 1);
      Add(between, b, splits - 1);
    } else if (a.inner != a.outer || b.inner != b.outer) {
      const Color inside = band.kind == Band::Shallows ? ShallowsAt(band.from) : color;
      AddFlat(mesh, a.inner, b.inner, a.outer, b.outer, inside, inside, a.edge, b.edge);
      Swell();
    }
  }

  // Foam and shallows breathe: the tide moves the last six vertices this far out and in.
  void Swell() {
    constexpr float Reach = .08f;
    for (auto v = mesh.vertices.end() - 6; v != mesh.vertices.end(); v++)
      v->hull = (v->position - island.GetNode().WorldPosition()).OnGround().Normalized() * Reach;
  }

  Mesh& mesh;
  const Island& island;
  const std::vector<const Island*> neighbours;
  const Band& band;
  const float height;
  const Color color;
};
}  // namespace

void AddWater(Mesh& mesh, const Island& island) {
  float height = Ground::SeaLevel + .028f;
  for (const Band& band : Bands) {
    BandPainter(mesh, island, band, height).Paint();
    height -= .004f;
  }
}
