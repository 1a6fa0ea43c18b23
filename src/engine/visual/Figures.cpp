#include "engine/visual/Figures.h"

#include <algorithm>
#include <charconv>
#include <fstream>
#include <map>
#include <sstream>
#include <stdexcept>
#include <utility>

#include "base/Log.h"
#include "base/Record.h"
#include "engine/visual/Model.h"

namespace {
struct Library {
  std::map<std::string, Figure, std::less<>> figures;
  std::map<std::string, Color, std::less<>> colors;  // of the file itself; they override the palette
  std::vector<std::string> mistakes;
};
Library library;
int edition = 0;

template <class... A>
[[noreturn]] void Fail(fmt::format_string<A...> f, A&&... a) {
  throw std::invalid_argument(fmt::format(f, std::forward<A>(a)...));
}

std::optional<Color> FindPaint(std::string_view name) {
  if (auto own = library.colors.find(name); own != library.colors.end()) return own->second;
  if (auto known = NamedColor(name)) return known;
  uint32_t rgb = 0;
  auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), rgb, 16);
  bool isHex = name.size() == 6 && error == std::errc() && end == name.data() + name.size();
  return isHex ? std::optional(Color::FromRgb(rgb)) : std::nullopt;
}

// ---- Reading

std::vector<std::string> Cut(const std::string& text, const std::string& separator) {
  std::vector<std::string> parts;
  size_t from = 0;
  for (size_t to; (to = text.find(separator, from)) != text.npos; from = to + separator.size())
    parts.push_back(text.substr(from, to - from));
  parts.push_back(text.substr(from));
  return parts;
}
std::vector<std::string> Words(const std::string& text) {
  std::istringstream in(text);
  return {std::istream_iterator<std::string>(in), {}};
}
float Number(std::string_view text) { return ReadText<float>(text); }

void ReadOption(Solid& part, const std::string& option) {
  std::string_view value = option;
  if (option == "pair")
    part.isPair = true;
  else if (option == "hollow")
    part.isHollow = true;
  else if (option == "plain")
    part.isPlain = true;
  else if (option.starts_with("glow"))
    part.glow = option == "glow" ? 1 : Number(value.substr(4));
  else if (option[0] == 'r')
    part.turn = ReadText<Vec3>(value.substr(1));
  else if (option[0] == 't')
    part.taper = Number(value.substr(1));
  else if (option[0] == 'n')
    part.sides = ReadText<int>(value.substr(1));
  else if (option[0] == 'x')
    part.copies = ReadText<int>(value.substr(1));
  else
    Fail("'{}' is not an option of a solid", option);
}

Solid ReadPart(const std::string& text) {
  auto words = Words(text);
  if (words.size() < 4) Fail("'{}' needs a solid, its position, size and colour", text);
  if (!IsSolid(words[0])) Fail("there is no solid '{}'", words[0]);
  if (!FindPaint(words[3])) Fail("there is no colour '{}'", words[3]);
  Solid part{words[0], ReadText<Vec3>(words[1]), ReadText<Vec3>(words[2]), words[3]};
  for (size_t i = 4; i < words.size(); i++) ReadOption(part, words[i]);
  return part;
}

// "head 0,.62,.2 r-32,0,0 twin: part; part"
FigureGroup ReadGroup(const std::string& text) {
  const size_t colon = text.find(':');
  const auto words = Words(text.substr(0, colon));
  if (colon == text.npos || words.size() < 2) Fail("a group is written as 'name pivot: part; part'");
  FigureGroup group{words[0], ReadText<Vec3>(words[1])};
  for (size_t i = 2; i < words.size(); i++)
    if (words[i] == "twin")
      group.isTwin = true;
    else if (words[i][0] == 'r')
      group.turn = ReadText<Vec3>(std::string_view(words[i]).substr(1));
    else
      Fail("'{}' is not an option of a group", words[i]);
  for (const std::string& part : Cut(text.substr(colon + 1), ";")) group.parts.push_back(ReadPart(part));
  return group;
}

// A twin stands beside the group itself. "head!" replaces the head of a copied figure.
void AddGroup(Figure& figure, FigureGroup group) {
  const bool hasTwin = std::exchange(group.isTwin, false), replaces = group.name.ends_with('!');
  if (replaces) group.name.pop_back();
  const auto known = std::ranges::find(figure.groups, group.name, &FigureGroup::name);
  const bool isKnown = known != figure.groups.end();
  if (replaces && !isKnown) Fail("group '{}' does not exist: '!' replaces a group", group.name);
  if (!replaces && isKnown) Fail("group '{}' exists already: '!' after its name replaces it", group.name);
  if (replaces)
    *known = group;
  else
    figure.groups.push_back(group);
  if (!hasTwin) return;
  group.isTwin = true;
  group.name += '2';
  figure.groups.push_back(group);
}

// "Slimer_1300001 = TestPlayer honey FBE3C8"
Figure& ReadCopy(const std::string& text) {
  auto words = Words(text);
  if (words.size() < 3) Fail("the name of the figure to copy is missing after =");
  const Figure* source = Figures::Find(words[2]);
  if (!source) Fail("there is no figure '{}' to copy", words[2]);
  Figure& figure = library.figures[words[0]] = *source;
  figure.name = words[0];
  for (size_t i = 3; i + 1 < words.size(); i += 2) {
    if (!FindPaint(words[i + 1])) Fail("there is no colour '{}'", words[i + 1]);
    bool isWorn = false;
    for (FigureGroup& group : figure.groups)
      for (Solid& part : group.parts)
        if (part.color == words[i]) {
          part.color = words[i + 1];
          isWorn = true;
        }
    if (!isWorn) Fail("no part of the figure '{}' has the colour '{}'", words[2], words[i]);
  }
  return figure;
}

void ReadLine(const std::string& line) {
  auto words = Words(line);
  if (words[0] == "colour") {
    for (size_t i = 1; i + 1 < words.size(); i += 2) library.colors[words[i]] = ReadText<Color>("#" + words[i + 1]);
    return;
  }
  auto pieces = Cut(line, " | ");
  Figure* figure;
  if (words.size() > 1 && words[1] == "=") {
    figure = &ReadCopy(pieces[0]);
  } else {
    size_t dot = pieces[0].find('.');
    std::string name = pieces[0].substr(0, dot);
    if (dot == line.npos || name.find(' ') != name.npos)
      Fail("a line must begin with 'figure.group', 'figure =' or 'colour'");
    figure = &library.figures[name];
    figure->name = name;
    AddGroup(*figure, ReadGroup(pieces[0].substr(dot + 1)));
  }
  for (size_t i = 1; i < pieces.size(); i++) AddGroup(*figure, ReadGroup(pieces[i]));
}

// ---- Building

Vec3 MirroredTurn(Vec3 turn) { return {turn.x, -turn.y, -turn.z}; }

struct Place {  // of one copy of a part in its group
  Quat turn;
  bool isMirrored;
  Vec3 operator()(Vec3 v) const {
    if (isMirrored) v.x = -v.x;
    return turn * v;
  }
};

// Light heads on dark feet: the eye finds a figure by its upper half.
float Shade(float height, float figureHeight) {
  return Lerp(.70f, 1.06f, Clamp01(1.5f * height / std::max(.3f, figureHeight)));
}

class Builder {
 public:
  Builder(const Figure& figure, bool isShell, bool isSmooth)
      : figure(figure), height(figure.Height()), isShell(isShell), isSmooth(isSmooth) {}
  Mesh Build() {
    for (bool large : {true, false}) {
      for (size_t i = 0; i < figure.groups.size(); i++)
        for (const Solid& part : figure.groups[i].parts)
          if (IsLarge(part) == large && !(isShell && part.isPlain)) AddPart(i, part);
      if (large) mesh.largeVertices = mesh.vertices.size();
    }
    return std::move(mesh);
  }

 private:
  // Smaller ones (eyes, brows, teeth) throw a shadow that is lost in that of the figure.
  static bool IsLarge(const Solid& part) {
    return part.size.x * part.size.y + part.size.y * part.size.z + part.size.z * part.size.x > .2f;
  }
  void AddPart(size_t groupIndex, const Solid& part) {
    auto triangles = Triangles(isSmooth ? Smoothed(part) : part);
    for (int copy = 0; copy < part.copies; copy++) {
      Quat around = Quat::FromEuler({0, 360.f * static_cast<float>(copy) / static_cast<float>(part.copies), 0});
      AddCopy(groupIndex, part, triangles, {around, false});
      if (part.isPair) AddCopy(groupIndex, part, triangles, {around, true});
    }
  }
  void AddCopy(size_t groupIndex, const Solid& part, const std::vector<Triangle>& triangles, Place place) {
    const FigureGroup& group = figure.groups[groupIndex];
    Quat turn = Quat::FromEuler(part.turn);
    Matrix stand = GroupMatrix(group, {});
    Color paint = Linear(Figures::Paint(part.color));
    for (const Triangle& triangle : triangles) {
      size_t first = mesh.vertices.size();
      for (const Corner& c : triangle) {
        Vertex v{place(turn * c.position + part.position), place(turn * c.normal), place(turn * Hull(c, part.size))};
        if (group.isTwin) {
          v.position.x = -v.position.x;
          v.normal.x = -v.normal.x;
          v.hull.x = -v.hull.x;
        }
        v.color = paint * Lerp(Shade(stand.Point(v.position).y, height), 1.f, part.glow);
        v.color.a = part.sides >= SmoothSides && part.glow < 1 ? part.glow - Glazed : part.glow;
        v.group = static_cast<float>(groupIndex);
        mesh.vertices.push_back(v);
      }
      const bool isMirrored = place.isMirrored != group.isTwin, isInsideOut = part.isHollow && !isShell;
      if (isMirrored != isInsideOut) std::swap(mesh.vertices[first + 1], mesh.vertices[first + 2]);
    }
  }
  // Away from the middle of the solid, not along the normal: so the shell of the ink line never tears at hard edges.
  static Vec3 Hull(const Corner& c, Vec3 size) {
    Vec3 p = c.position;
    return Vec3{p.x / std::max(size.x, .02f), p.y / std::max(size.y, .02f), p.z / std::max(size.z, .02f)}.Normalized();
  }

  const Figure& figure;
  float height;
  bool isShell, isSmooth;
  Mesh mesh;
};
}  // namespace

float Figure::Height() const {
  float top = 0;
  for (const FigureGroup& group : groups)
    for (const Solid& part : group.parts) top = std::max(top, group.pivot.y + part.position.y + part.size.y / 2);
  return top;
}

Mesh Figure::Build(bool isSmooth) const { return Builder(*this, false, isSmooth).Build(); }
Mesh Figure::BuildShell(bool isSmooth) const { return Builder(*this, true, isSmooth).Build(); }

int Figures::Edition() { return edition; }

void Figures::Open(const std::string& path) {
  library = {};
  edition++;
  std::ifstream in(path);
  int number = 0;
  for (std::string line; std::getline(in, line);) {
    number++;
    if (line.empty() || line[0] == '#') continue;
    try {
      ReadLine(line);
    } catch (const std::invalid_argument& e) {
      std::string file = path.substr(path.rfind('/') + 1);
      Log::Error("{}", library.mistakes.emplace_back(fmt::format("{}:{}: {}", file, number, e.what())));
    }
  }
}

const Figure* Figures::Find(std::string_view name) {
  auto found = library.figures.find(name);
  return found == library.figures.end() ? nullptr : &found->second;
}

const std::vector<std::string>& Figures::Mistakes() { return library.mistakes; }

Color Figures::Paint(std::string_view name) { return FindPaint(name).value_or(Color{1, 0, 1}); }

Matrix PoseMatrix(const Pose& pose) { return Matrix::Compose(pose.move, Quat::FromEuler(pose.turn), pose.scale); }

Matrix GroupMatrix(const FigureGroup& group, const Pose& pose) {
  Vec3 pivot = group.pivot, move = pose.move, turn = group.turn, poseTurn = pose.turn;
  if (group.isTwin) {
    pivot.x = -pivot.x;
    move.x = -move.x;
    turn = MirroredTurn(turn);
    poseTurn = MirroredTurn(poseTurn);
  }
  return Matrix::Compose(pivot + move, Quat::FromEuler(turn) * Quat::FromEuler(poseTurn), pose.scale);
}
