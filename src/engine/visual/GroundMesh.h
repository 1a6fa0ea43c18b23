#pragma once
// What the files of the ground share.
#include <string_view>

#include "engine/visual/Mesh.h"

class Ground;
class Island;

void AddTriangle(Mesh& mesh, Vec3 a, Vec3 b, Vec3 c, Color color, Vec3 normal);
// Two triangles between the inner edge a, b and the outer edge c, d.
void AddFlat(Mesh& mesh, Vec3 a, Vec3 b, Vec3 c, Vec3 d, Color color);
void AddFlat(Mesh& mesh, Vec3 a, Vec3 b, Vec3 c, Vec3 d, Color ofA, Color ofB, Color ofC, Color ofD);
void AddWater(Mesh& mesh, const Island& island);  // its shallows and foam

Color Paint(const Ground& ground, std::string_view name);  // of the palette, as the soil at that ground has it
Color SceneColor(std::string_view name);                   // of the palette, as the soil of the whole scene has it

inline float StepAngle(int step, int steps) { return static_cast<float>(step) * 2 * Pi / static_cast<float>(steps); }
