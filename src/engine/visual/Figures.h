#pragma once
// The recipes of content/figures.txt: the parts of each figure. Recipes use a right-handed space with +z towards the
// viewer; so figures are mirrored in x when they are placed in the world, whose z points away from the camera.
#include <string>
#include <string_view>
#include <vector>

#include "engine/visual/Mesh.h"
#include "engine/visual/Solids.h"

struct Pose;

struct FigureGroup {
  std::string name;
  Vec3 pivot, turn;     // metres, degrees
  bool isTwin = false;  // the mirrored second one: it also mirrors the pose it is given
  std::vector<Solid> parts;
};

struct Figure {
  std::string name;
  std::vector<FigureGroup> groups;

  float Height() const;
  // All groups around their own pivots: the pose puts them in place. `isSmooth` has more triangles.
  Mesh Build(bool isSmooth = false) const;
  // The same for its ink line and shadow.
  Mesh BuildShell(bool isSmooth = false) const;
};

namespace Figures {
// Forgets all figures and reads the file; one that does not exist leaves none.
void Open(const std::string& path);
const Figure* Find(std::string_view name);   // null when there is none
int Edition();                               // another number after each Open: earlier figures are gone
const std::vector<std::string>& Mistakes();  // "figures.txt:12: what is wrong"
// The colour of that name for figures and ground: a few differ from those of the screens.
Color Paint(std::string_view name);
}  // namespace Figures

// Where a group stands in its figure's space, moved by its pose.
Matrix GroupMatrix(const FigureGroup& group, const Pose& pose);
Matrix PoseMatrix(const Pose& pose);
