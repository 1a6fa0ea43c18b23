#include "render/MeshPainter.h"

#include "base/Contains.h"
#include "base/Log.h"
#include "base/Time.h"
#include "engine/Layer.h"
#include "engine/World.h"
#include "engine/visual/Daylight.h"
#include "engine/visual/Figures.h"
#include "engine/visual/Ground.h"
#include "engine/visual/Model.h"
#include "engine/visual/Paint.h"
#include "engine/visual/ParticleSystem.h"
#include "engine/visual/Quality.h"
#include "render/Gl.h"
#include "render/MeshShaders.h"

namespace {
constexpr double TidesPerSecond = .3;
constexpr Vec3 Lamps{1.7f, .74f, -.25f};  // the light beside a lamp: it also takes away some blue
constexpr int MatricesInRow = 256;        // of the texture that holds them, three texels each

// Sphere against the four side planes of a view; near and far rarely matter.
bool IsInView(const Projection& view, Vec3 middle, float radius) {
  Projection::Point p = view * middle;
  auto reach = [&](int row, float sign) {
    Vec3 side{view.m[3][0] + sign * view.m[row][0], view.m[3][1] + sign * view.m[row][1],
              view.m[3][2] + sign * view.m[row][2]};
    return radius * side.Length();
  };
  return p.w + p.x > -reach(0, 1) && p.w - p.x > -reach(0, -1) && p.w + p.y > -reach(1, 1) && p.w - p.y > -reach(1, -1);
}

const Matrix Mirror{{{-1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}}};
bool IsAtRest(const Pose& p) { return p.move == Vec3{} && p.turn == Vec3{} && p.scale == Vec3{1, 1, 1}; }
// The mesh for ink lines and shadows: without normals, more of its corners can be joined.
Mesh ShellOf(Mesh mesh) {
  for (Vertex& v : mesh.vertices) v.normal = {};
  return mesh;
}
// For nodes of negative scale, which mirror the figure: without this its inside would show.
void TurnRound(Mesh& mesh) {
  for (size_t i = 0; i < mesh.vertices.size(); i += 3) std::swap(mesh.vertices[i + 1], mesh.vertices[i + 2]);
}
// Highest triangles first, so that covered ones are not shaded.
void SortByHeight(Mesh& mesh) {
  std::vector<std::pair<float, size_t>> order;  // depth, first corner
  for (size_t i = 0; i < mesh.vertices.size(); i += 3) {
    auto height = [&](size_t corner) { return mesh.vertices[i + corner].position.y; };
    order.emplace_back(-std::max({height(0), height(1), height(2)}), i);
  }
  std::ranges::sort(order);
  std::vector<Vertex> sorted;
  sorted.reserve(mesh.vertices.size());
  for (auto [depth, first] : order)
    for (size_t i = first; i < first + 3; i++) sorted.push_back(mesh.vertices[i]);
  mesh.vertices = std::move(sorted);
}
// Around the parts that touch the ground.
GroundLight::Foot FootOf(const Mesh& mesh, const std::vector<Matrix>& stand) {
  constexpr float Highest = .3f;
  Vec2 from{1e9f, 1e9f}, to{-1e9f, -1e9f};
  for (const Vertex& v : mesh.vertices) {
    const Vec3 p = stand[static_cast<size_t>(v.group)].Point(v.position);
    if (p.y > Highest) continue;
    from = {std::min(from.x, p.x), std::min(from.y, p.z)};
    to = {std::max(to.x, p.x), std::max(to.y, p.z)};
  }
  return from.x > to.x ? GroundLight::Foot{} : GroundLight::Foot{(from + to) / 2, (to - from) / 2};
}
// With more figures than this, small parts get no ink line: it is hardly visible and costs a fifth of the frame.
constexpr size_t Crowd = 150;
// More figures of one kind than this have fewer triangles.
constexpr size_t SmoothCrowd = 30;
// Lower figures hide no more than the feet of others.
constexpr float TallFrom = 1.4f;

struct Variety {
  float size, lightness;  // factors
  const std::string& figure;
};
// By the model's id: the same in each frame, and nothing that rules could notice.
Variety VarietyOf(const Model& model) {
  uint32_t x = static_cast<uint32_t>(model.InstanceId()) * 2654435761u;
  const size_t dress = (static_cast<uint64_t>(x) * (model.dresses.size() + 1)) >> 32;  // each about equally often
  x ^= x >> 15;
  x *= 2246822519u;
  x ^= x >> 13;
  const auto part = [&](int shift) { return static_cast<float>(x >> shift & 255) / 127.5f - 1; };
  return {1 + model.variety * part(0), 1 + 1.5f * model.variety * part(12),
          dress ? model.dresses[dress - 1] : model.figure};
}
}  // namespace

MeshPainter::MeshPainter(const Quality& quality)
    : figureShader(MeshVertexSource, MeshFragmentSource,
                   quality.hasSoftShadows ? "#define SOLID\n#define SOFT\n" : "#define SOLID\n"),
      groundShader(
          MeshVertexSource, MeshFragmentSource,
          quality.hasSoftShadows ? "#define SOLID\n#define GROUND\n#define SOFT\n" : "#define SOLID\n#define GROUND\n"),
      outlineShader(MeshVertexSource, MeshFragmentSource, "#define INK\n"),
      flatShader(MeshVertexSource, MeshFragmentSource),
      mayBeSmooth(quality.hasSmoothFigures) {
  Gl::GenBuffers(1, &instanceBuffer);
  Gl::GenTextures(1, &matrixTexture);
  Gl::BindTexture(GL_TEXTURE_2D, matrixTexture);
  for (GLenum name : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) Gl::TexParameteri(GL_TEXTURE_2D, name, GL_NEAREST);
}

MeshPainter::~MeshPainter() {
  Gl::DeleteBuffers(1, &instanceBuffer);
  Gl::DeleteTextures(1, &matrixTexture);
}

MeshPainter::Kind* MeshPainter::Find(const std::string& name, bool isMirrored) {
  auto known = byName[isMirrored].find(name);
  if (known != byName[isMirrored].end()) return known->second;
  const Figure* figure = Figures::Find(name);
  if (!figure) Log::Error("There is no figure '{}'", name);
  return byName[isMirrored][name] = figure ? &AddKind(*figure, isMirrored) : nullptr;
}

MeshPainter::Kind& MeshPainter::AddKind(const Figure& figure, bool isMirrored) {
  Kind& kind = *kinds.emplace_back(std::make_unique<Kind>(&figure));
  Mesh mesh;
  const auto build = [&](Kind::Form& form, bool isSmooth) {
    mesh = figure.Build(isSmooth);
    Mesh shell = ShellOf(figure.BuildShell(isSmooth));
    if (isMirrored) {
      TurnRound(mesh);
      TurnRound(shell);
    }
    form = {std::make_unique<GpuMesh>(mesh), std::make_unique<GpuMesh>(shell)};
  };
  if (mayBeSmooth) build(kind.smooth, true);
  build(kind.plain, false);
  for (const FigureGroup& group : figure.groups) kind.stand.push_back(GroupMatrix(group, {}));
  for (const Vertex& v : mesh.vertices) {
    const Vec3 p = kind.stand[static_cast<size_t>(v.group)].Point(v.position);
    kind.radius = std::max(kind.radius, p.Length());
    kind.width = std::max(kind.width, p.OnGround().Length());
    kind.height = std::max(kind.height, p.y);
  }
  kind.foot = FootOf(mesh, kind.stand);
  return kind;
}

void MeshPainter::Clear() {
  if (figuresEdition != Figures::Edition()) {  // new content: old figures are gone
    kinds.clear();
    for (auto& names : byName) names.clear();
    groundMeshes.clear();
    figuresEdition = Figures::Edition();
  }
  for (auto& kind : kinds)
    for (auto& list : kind->lists) list.clear();
  outlinedCount = 0;
  seenThrough = 0;
  covers.clear();
  shownThrough.clear();
  pools.clear();
  groundLight.Clear();
  matrices.assign(1, {});  // the first one is the identity, for the ground
}

void MeshPainter::Gather(const Projection& newView, Vec3 newEye, const Projection& newSunView, uint32_t layers) {
  view = newView;
  eye = newEye;
  sunView = newSunView;
  Clear();
  for (Component* c : World::Running<ShowsThrough>())
    for (const Model* model : c->GetNode().GetAllInChildren<Model>(false))
      if (Distance(model->GetNode().WorldPosition(), c->GetNode().WorldPosition()) < ShowsThrough::Reach)
        shownThrough.push_back(model);
  for (const Component* c : World::Running<LightPool>()) {
    const auto& pool = *pools.emplace_back(static_cast<const LightPool*>(c));
    groundLight.AddPool(pool.GetNode().WorldPosition(), pool.radius, pool.strength);
  }
  const auto addModels = [&](bool areSeenThrough) {
    for (Component* c : World::Running<Model>())
      if (auto& model = static_cast<Model&>(*c);
          (model.seenThrough > 0) == areSeenThrough && MaskOf(c->GetNode().layer) & layers)
        Add(model);
  };
  addModels(false);  // what may cover the others
  addModels(true);
  for (Component* c : World::Running<ParticleSystem>())
    if (MaskOf(c->GetNode().layer) & layers) Add(static_cast<ParticleSystem&>(*c));
  GatherGround(layers);
  Upload();
}

void MeshPainter::Add(Model& model) {
  if (model.figure.empty()) return;
  Vec3 scale = model.GetNode().WorldScale(), middle = model.GetNode().WorldPosition();
  const Variety variety = VarietyOf(model);
  Kind* kind = Find(variety.figure, scale.x * scale.y * scale.z < 0);
  if (!kind) return;
  float radius = 1.3f * kind->radius * std::max({std::fabs(scale.x), std::fabs(scale.y), std::fabs(scale.z)});
  // Even in the evening a shadow is no longer than twice the height of its figure.
  bool isSeen = IsInView(view, middle, radius);
  bool hasShadow = model.castsShadow && IsInView(sunView, middle, radius) && IsInView(view, middle, 2 * radius);
  if (!isSeen && !hasShadow) return;
  const Color lit = Lerp(Color{1, 1, 1, 1}, model.flash, model.flash.a) * variety.lightness;
  const Color tint{model.tint.r * lit.r, model.tint.g * lit.g, model.tint.b * lit.b, model.flash.a};
  MeshInstance instance{tint, AddMatrices(model, *kind), model.glow, LamplightAt(middle)};
  if (hasShadow) groundLight.AddFoot(model.GetNode().WorldMatrix() * Mirror, kind->foot);
  if (isSeen) {
    const List list = ListOf(model);
    kind->lists[list].push_back(instance);
    if (list == Outlined || list == Plain) AddCover(*kind, middle, scale);
    if (list == Covered) seenThrough = std::max(seenThrough, model.seenThrough);
    outlinedCount += model.hasOutline;
  }
  if (hasShadow) kind->lists[Shadows].push_back(instance);
}

MeshPainter::List MeshPainter::ListOf(const Model& model) const {
  if (Contains(shownThrough, &model)) return Through;
  if (model.seenThrough > 0) return IsCovered(model.GetNode().WorldPosition()) ? Covered : Uncovered;
  return model.hasOutline ? Outlined : Plain;
}

void MeshPainter::AddCover(const Kind& kind, Vec3 foot, Vec3 scale) {
  const Cover cover{foot, kind.width * std::max(std::fabs(scale.x), std::fabs(scale.z)), kind.height * scale.y};
  if (cover.height > TallFrom) covers.push_back(cover);
}

// Whether the way from its feet to the eye passes through a tall figure. Where only its rim is hidden, it needs no
// more.
bool MeshPainter::IsCovered(Vec3 foot) const {
  const Vec3 up = eye - foot, way = up.OnGround();
  const float length = way.Length();
  if (length <= 0) return false;
  return std::ranges::any_of(covers, [&](const Cover& cover) {
    const Vec3 to = (cover.foot - foot).OnGround();
    const float along = Dot(to, way) / length, beside = (to - way * (along / length)).Length();
    return along > 0 && beside < cover.width && foot.y + along * up.y / length < cover.foot.y + cover.height;
  });
}

// Particles that are small figures: chips, coins, shards. The glow of fires and explosions lights the ground.
void MeshPainter::Add(const ParticleSystem& system) {
  if (system.particles.empty()) return;
  if (const auto shape = EnumFrom<Shape>(system.shape)) {
    if (shape == Shape::glow)
      for (const Particle& p : system.particles)
        if (const float warmth = p.color.a * (p.color.r - p.color.b); warmth > 0)
          groundLight.AddPool(p.position, .9f * p.size, std::min(1.6f * warmth, .6f));
    return;
  }
  Kind* kind = Find(system.shape);
  if (!kind) return;
  for (const Particle& p : system.particles) {
    kind->lists[Outlined].push_back({p.color.WithAlpha(0), static_cast<float>(matrices.size()), 0, 0});
    Matrix whole = Matrix::Compose(p.position, Quat::FromEuler({0, 0, p.angle}), Vec3{1, 1, 1} * p.size) * Mirror;
    for (const Matrix& stand : kind->stand) matrices.push_back(whole * stand);
  }
}

float MeshPainter::LamplightAt(Vec3 place) const {
  float sum = 0;
  for (const LightPool* pool : pools) {
    const float far = (place - pool->GetNode().WorldPosition()).OnGround().Length() / pool->radius;
    if (far < 1) sum += 5 * far * (1 - far) * (1 - far) * pool->strength;  // the lamp itself stays as painted
  }
  return std::min(sum, 1.f);
}

float MeshPainter::AddMatrices(Model& model, const Kind& kind) {
  size_t first = matrices.size();
  const std::vector<Pose>& poses = model.Poses();
  Matrix whole = model.GetNode().WorldMatrix() * Mirror;
  if (const float size = VarietyOf(model).size + model.swell; size != 1)
    whole = whole * Matrix::Compose({}, {}, Vec3{1, 1, 1} * size);
  if (!IsAtRest(poses[0])) whole = whole * PoseMatrix(poses[0]);
  for (size_t i = 0; i < kind.stand.size(); i++) {
    bool isMoved = !IsAtRest(poses[i + 1]);
    matrices.push_back(whole * (isMoved ? GroupMatrix(kind.figure->groups[i], poses[i + 1]) : kind.stand[i]));
  }
  return static_cast<float>(first);
}

void MeshPainter::GatherGround(uint32_t layers) {
  auto eachSeen = [layers](const std::function<void(const Ground&)>& visit) {
    Ground::Each([&](const Ground& g) {
      if (MaskOf(g.GetNode().layer) & layers) visit(g);
    });
  };
  ground = &groundMeshes[layers];
  uint64_t state = 1;  // never 0, which means none
  eachSeen([&](const Ground& g) {
    for (int part : {g.InstanceId(), g.Version(), static_cast<int>(g.GetNode().MoveCount())})
      state = state * 1000003 + static_cast<uint64_t>(part);
  });
  if (state == ground->state) return;
  ground->state = state;
  Mesh mesh, shell;
  eachSeen([&](const Ground& g) {
    g.Build(mesh);
    g.BuildShell(shell);
  });
  SortByHeight(mesh);
  ground->mesh = std::make_unique<GpuMesh>(mesh);
  ground->shell = std::make_unique<GpuMesh>(ShellOf(std::move(shell)));
}

void MeshPainter::Upload() {
  instances.assign(1, {Color{1, 1, 1, 0}, 0, 0, 0});  // the ground
  for (auto& kind : kinds) {
    for (int i = 0; i < ListCount; i++) {
      kind->starts[i] = instances.size();
      instances.insert(instances.end(), kind->lists[i].begin(), kind->lists[i].end());
    }
    kind->isSmooth = mayBeSmooth && kind->starts[Shadows] - kind->starts[0] <= SmoothCrowd;
  }
  Gl::BindBuffer(GL_ARRAY_BUFFER, instanceBuffer);
  Gl::BufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(instances.size() * sizeof(MeshInstance)), instances.data(),
                 GL_STREAM_DRAW);
  int rows = static_cast<int>(matrices.size() + MatricesInRow - 1) / MatricesInRow;
  matrices.resize(static_cast<size_t>(rows * MatricesInRow));
  Gl::BindTexture(GL_TEXTURE_2D, matrixTexture);
  if (rows > matrixRows)
    Gl::TexImage2D(GL_TEXTURE_2D, 0, GL_RGBA32F, MatricesInRow * 3, matrixRows = rows, 0, GL_RGBA, GL_FLOAT, nullptr);
  Gl::TexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, MatricesInRow * 3, rows, GL_RGBA, GL_FLOAT, matrices.data());
}

void MeshPainter::DrawLists(List first, List last, Detail detail) const {
  Gl::BindBuffer(GL_ARRAY_BUFFER, instanceBuffer);
  for (auto& kind : kinds) {
    size_t count = 0;
    for (int i = first; i <= last; i++) count += kind->lists[i].size();
    if (!count) continue;
    const Kind::Form& form = kind->isSmooth && detail != Shadow ? kind->smooth : kind->plain;
    (detail == Whole ? form.mesh : form.shell)->Draw(kind->starts[first], count, detail >= LargeShell);
  }
}

void MeshPainter::DrawShadows(const Projection& fromSun) {
  Gl::ActiveTexture(GL_TEXTURE0);
  Gl::BindTexture(GL_TEXTURE_2D, matrixTexture);
  flatShader.Use();
  flatShader.Set("matrices", 0);
  flatShader.Set("view", fromSun);
  DrawLists(Shadows, Shadows, Shadow);
  ground->shell->Draw(0, 1, false);
}

void MeshPainter::DrawGroundLight(Vec3 middle, float width, bool isMap) {
  if (isMap) groundLight.Clear();
  groundLight.Draw(middle, width, !isMap);
}

// Figures before the ground, so that covered ground is not shaded.
void MeshPainter::Draw(const Lighting& lighting, bool hasOutlines) {
  Gl::ActiveTexture(GL_TEXTURE1);
  Gl::BindTexture(GL_TEXTURE_2D, lighting.shadowMap);
  Gl::ActiveTexture(GL_TEXTURE0);
  Gl::BindTexture(GL_TEXTURE_2D, matrixTexture);
  const Detail outline = outlinedCount > Crowd ? LargeShell : Shell;
  const auto drawFigures = [&](List first, List last, Detail detail) {
    if (hasOutlines) DrawOutlines(first, detail, lighting);
    Light(figureShader, lighting);
    DrawLists(first, last, Whole);
  };
  drawFigures(Outlined, Plain, outline);
  // The rest of a crowd comes after those that are seen through their cover, or they would be seen through it, too.
  if (seenThrough > 0) {
    drawFigures(Covered, Covered, outline);
    DrawThrough(Covered, lighting, seenThrough);
  }
  drawFigures(Uncovered, Uncovered, outline);
  if (!shownThrough.empty()) {
    DrawHalo(lighting);
    drawFigures(Through, Through, Shell);
    // Paler than where it is in the open, so that what covers it still seems nearer.
    DrawThrough(Through, lighting, .92f);
  }
  Light(groundShader, lighting);
  Gl::ActiveTexture(GL_TEXTURE2);
  Gl::BindTexture(GL_TEXTURE_2D, groundLight.Texture());
  Gl::ActiveTexture(GL_TEXTURE0);
  groundShader.Set("groundLight", 2);
  groundShader.Set("area", groundLight.Area());
  groundShader.Set("waterLine", Ground::WaterLine);
  groundShader.Set("tide", static_cast<float>(std::fmod(Time.game * TidesPerSecond, 1) * 2 * Pi));
  ground->mesh->Draw(0, 1, false);
}

void MeshPainter::DrawOutlines(List list, Detail detail, const Lighting& lighting, float width, bool isHalo) {
  outlineShader.Use();
  outlineShader.Set("width", width);
  outlineShader.Set("halo", isHalo ? 1.f : 0.f);
  outlineShader.Set("matrices", 0);
  outlineShader.Set("view", lighting.view);
  outlineShader.Set("eye", lighting.eye);
  Gl::CullFace(GL_FRONT);
  DrawLists(list, list, detail);
  Gl::CullFace(GL_BACK);
}

// A dark line and a light one around the figure, also where nearer objects cover it: the eye finds it in any crowd.
void MeshPainter::DrawHalo(const Lighting& lighting) {
  Gl::DepthFunc(GL_ALWAYS);
  Gl::DepthMask(GL_FALSE);
  DrawOutlines(Through, Shell, lighting, 6 * InkWidth, true);
  DrawOutlines(Through, Shell, lighting, 2.5f * InkWidth);
  Gl::DepthFunc(GL_LESS);
  Gl::DepthMask(GL_TRUE);
}

// Draws figures also where others cover them.
void MeshPainter::DrawThrough(List list, const Lighting& lighting, float opacity) {
  // The depth becomes that of the figure: first of its farthest surface, which clears what covers it, then of its
  // nearest, so that no inner parts show. Where it was visible, the same colours are drawn over themselves.
  flatShader.Use();
  flatShader.Set("matrices", 0);
  flatShader.Set("view", lighting.view);
  Gl::DepthFunc(GL_GREATER);
  Gl::ColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
  Gl::Enable(GL_POLYGON_OFFSET_FILL);
  Gl::PolygonOffset(1, 16);
  DrawLists(list, list, Whole);
  Gl::DepthFunc(GL_LESS);
  DrawLists(list, list, Whole);
  Gl::Disable(GL_POLYGON_OFFSET_FILL);
  Gl::ColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  Gl::Enable(GL_BLEND);
  Gl::BlendColor(0, 0, 0, opacity);
  Gl::BlendFunc(GL_CONSTANT_ALPHA, GL_ONE_MINUS_CONSTANT_ALPHA);
  Light(figureShader, lighting);
  DrawLists(list, list, Whole);
  Gl::Disable(GL_BLEND);
}

void MeshPainter::Light(Shader& shader, const Lighting& lighting) {
  const Daylight& daylight = lighting.daylight;
  Color fog = Linear(daylight.fog);
  shader.Use();
  shader.Set("matrices", 0);
  shader.Set("shadows", 1);
  shader.Set("view", lighting.view);
  shader.Set("sunView", lighting.sunView);
  shader.Set("eye", lighting.eye);
  shader.Set("sunDirection", daylight.towardsSun.Normalized());
  shader.Set("sun", daylight.sun);
  shader.Set("sky", daylight.sky);
  shader.Set("bounce", daylight.bounce);
  shader.Set("rim", daylight.rim);
  const Vec3 lamp = Lamps * daylight.lamplight;
  shader.Set("lamp", Vec3{lamp.x, lamp.y, 0} * .6f);
  auto part = [](float light, float ofSun) { return light / std::max(ofSun, .01f); };
  shader.Set("lampInSun",
             Vec3{part(lamp.x, daylight.sun.x), part(lamp.y, daylight.sun.y), part(lamp.z, daylight.sun.z)});
  shader.Set("fog", Vec3{fog.r, fog.g, fog.b});
  shader.Set("haze", Vec2{daylight.fogDensity, daylight.fogStart});
}
