#include "engine/visual/Model.h"

#include <algorithm>

#include "engine/visual/Figures.h"

REGISTER(Component, Model);
REGISTER(Component, ShowsThrough);

std::string Model::Missing() const {
  const Figure* recipe = Figures::Find(figure);
  if (!figure.empty() && !recipe) return "figure '" + figure + "'";
  for (const std::string& dress : dresses) {
    const Figure* other = Figures::Find(dress);
    if (!recipe || !other ||
        !std::ranges::equal(other->groups, recipe->groups, {}, &FigureGroup::name, &FigureGroup::name))
      return "figure '" + dress + "' with the groups of '" + figure + "'";
  }
  return "";
}

void Model::Prepare() {
  if (posedFigure == figure && !poses.empty()) return;
  posedFigure = figure;
  const Figure* recipe = Figures::Find(figure);
  poses.assign(recipe ? recipe->groups.size() + 1 : 1, {});
  for (const auto& [name, pose] : stand)
    if (Pose* group = Group(name)) *group = pose;
}

const std::vector<Pose>& Model::Poses() {
  Prepare();
  return poses;
}

Pose* Model::Group(std::string_view name) {
  Prepare();
  if (name.empty()) return &poses[0];
  const Figure* recipe = Figures::Find(figure);
  if (!recipe) return nullptr;
  auto group = std::ranges::find(recipe->groups, name, &FigureGroup::name);
  return group == recipe->groups.end() ? nullptr : &poses[1 + static_cast<size_t>(group - recipe->groups.begin())];
}
