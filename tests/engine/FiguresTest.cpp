#include <gtest/gtest.h>

#include <fstream>

#include "engine/World.h"
#include "engine/visual/Figures.h"
#include "engine/visual/Model.h"

namespace {
void Read(const char* text) {
  std::string path = testing::TempDir() + "figures.txt";
  std::ofstream(path) << text;
  Figures::Open(path);
}

struct FiguresTest : testing::Test {
  ~FiguresTest() override {
    Read("");
    World::Reset();
  }
};

struct Bounds {
  Vec3 low{99, 99, 99}, high{-99, -99, -99};
};
// Of one group at rest, in the figure's space.
Bounds BoundsOf(const Figure& figure, size_t group) {
  Bounds b;
  Matrix stand = GroupMatrix(figure.groups[group], {});
  for (const Vertex& v : figure.Build().vertices) {
    if (static_cast<size_t>(v.group) != group) continue;
    Vec3 p = stand.Point(v.position);
    b.low = {std::min(b.low.x, p.x), std::min(b.low.y, p.y), std::min(b.low.z, p.z)};
    b.high = {std::max(b.high.x, p.x), std::max(b.high.y, p.y), std::max(b.high.z, p.z)};
  }
  return b;
}
}  // namespace

TEST_F(FiguresTest, CentredSolidsFillTheirSizeAndShowTheirOutside) {
  for (const char* kind :
       {"ball n8", "bead n4", "box", "slab", "cyl n8", "cone n4", "pill n4", "gem", "ring n4", "ring n16"}) {
    std::string name(kind), options;
    if (size_t space = name.find(' '); space != name.npos) options = name.substr(space), name.resize(space);
    std::string size = name == "ring" ? "2,.2,0" : "2,3,2";
    Read(("a.b 0,1,0: " + name + " 0,0,0 " + size + " FFFFFF" + options).c_str());
    ASSERT_TRUE(Figures::Mistakes().empty()) << Figures::Mistakes()[0];
    Bounds b = BoundsOf(*Figures::Find("a"), 0);
    EXPECT_LE(b.high.x, 1.001f) << kind;
    EXPECT_GE(b.high.x, .65f) << kind;  // corners on the diagonal reach less far along the axes
    EXPECT_NEAR(b.high.y + b.low.y, 2, .01f) << kind;
    Mesh mesh = Figures::Find("a")->Build();
    for (size_t i = 0; i < mesh.vertices.size(); i += 3) {
      const Vertex* v = &mesh.vertices[i];
      Vec3 face = Cross(v[1].position - v[0].position, v[2].position - v[0].position);
      EXPECT_GT(Dot(face, v[0].normal + v[1].normal + v[2].normal), 0) << kind << " triangle " << i / 3;
    }
  }
}

TEST_F(FiguresTest, AHollowSolidShowsWhatIsInsideAndHasTheInkLineOfAClosedOne) {
  Read(
      "glass.side 1,0,0 twin: flame 0,0,0 2,2,2 FFFFFF hollow\n"
      "lamp = glass\n"
      "lamp.light 0,0,0: ball 0,1,0 1,1,1 FFFFFF plain\n");
  const auto facesOutwards = [](const Mesh& mesh, size_t i) {
    const Vertex* v = &mesh.vertices[i];
    const Vec3 face = Cross(v[1].position - v[0].position, v[2].position - v[0].position);
    return Dot(face, v[0].normal + v[1].normal + v[2].normal) > 0;
  };
  const Mesh glass = Figures::Find("glass")->Build(), shell = Figures::Find("glass")->BuildShell();
  for (size_t i = 0; i < glass.vertices.size(); i += 3) {
    EXPECT_FALSE(facesOutwards(glass, i));
    EXPECT_TRUE(facesOutwards(shell, i));
  }
  const Figure& lamp = *Figures::Find("lamp");
  EXPECT_GT(lamp.Build().vertices.size(), glass.vertices.size());
  EXPECT_EQ(lamp.BuildShell().vertices.size(), shell.vertices.size());
}

TEST_F(FiguresTest, SmoothFiguresAreRounderButKeepTheirEdges) {
  Read(
      "mug.body 0,0,0: cyl 0,0,0 1,1,1 FFFFFF n8\n"
      "roof.body 0,0,0: cone 0,0,0 1,1,1 FFFFFF n4; box 0,0,0 1,1,1 FFFFFF\n");
  const Figure &mug = *Figures::Find("mug"), &roof = *Figures::Find("roof");
  EXPECT_GT(mug.Build(true).vertices.size(), 2 * mug.Build().vertices.size());
  EXPECT_EQ(roof.Build(true).vertices.size(), roof.Build().vertices.size());
}

TEST_F(FiguresTest, ATwinIsTheMirrorOfItsGroupAndOfItsPose) {
  Read("bird.wing .5,1,0 r0,0,20 twin: slab 1,0,.3 2,.1,.5 FFFFFF");
  const Figure& bird = *Figures::Find("bird");
  ASSERT_EQ(bird.groups.size(), 2u);
  EXPECT_EQ(bird.groups[1].name, "wing2");
  Bounds right = BoundsOf(bird, 0), left = BoundsOf(bird, 1);
  EXPECT_NEAR(right.high.x, -left.low.x, 1e-5f);
  EXPECT_NEAR(right.high.y, left.high.y, 1e-5f);
  EXPECT_NEAR(right.high.z, left.high.z, 1e-5f);
  Pose up{{.1f, .2f, 0}, {0, 10, 30}};
  Vec3 tip = GroupMatrix(bird.groups[0], up).Point({2, 0, .3f}),
       other = GroupMatrix(bird.groups[1], up).Point({-2, 0, .3f});
  EXPECT_LT(Distance(tip, {-other.x, other.y, other.z}), 1e-5f);
}

TEST_F(FiguresTest, ACopyWearsItsOwnColoursAndReplacesGroups) {
  Read(
      "colour honey 112233\n"
      "wax.body 0,0,0: ball 0,0,0 1,1,1 honey | wick 0,1,0: cone 0,0,0 .2,.2,.2 FFFFFF; cone 0,.2,0 .1,.1,.1 honey\n"
      "blue = wax honey 0000FF | wick! 0,2,0: gem 0,0,0 .1,.1,.1 honey\n"
      "blue.hat 0,3,0: cyl 0,0,0 1,1,1 FFFFFF\n");
  const Figure &wax = *Figures::Find("wax"), &blue = *Figures::Find("blue");
  EXPECT_EQ(wax.groups[0].parts[0].color, "honey");
  EXPECT_EQ(blue.groups[0].parts[0].color, "0000FF");
  ASSERT_EQ(blue.groups.size(), 3u);
  EXPECT_EQ(blue.groups[1].parts.size(), 1u);
  EXPECT_EQ(blue.groups[1].parts[0].color, "honey");  // of the new group: as it is written
  EXPECT_EQ(Figures::Paint("honey"), Color::FromRgb(0x112233));
}

TEST_F(FiguresTest, MistakesNameTheLineAndSpareTheRest) {
  Read(
      "# comment\n"
      "a.b 0,0,0: cube 0,0,0 1,1,1 FFFFFF\n"
      "a.c 0,0,0: ball 0,0,0 1,1,1 nocolour\n"
      "a.d 0,0: ball 0,0,0 1,1,1 FFFFFF\n"
      "a.e 0,0,0: ball 0,0,0 1,1,1 FFFFFF q7\n"
      "b = nobody\n"
      "good.body 0,0,0: ball 0,0,0 1,1,1 FFFFFF\n"
      "good.body 0,0,0: ball 0,0,0 1,1,1 FFFFFF\n"
      "c = good FFFFFF nocolour\n"
      "d = good 112233 FFFFFF\n");
  const auto& mistakes = Figures::Mistakes();
  ASSERT_EQ(mistakes.size(), 8u);
  const int lines[] = {2, 3, 4, 5, 6, 8, 9, 10};
  for (size_t i = 0; i < 8; i++)
    EXPECT_TRUE(mistakes[i].starts_with("figures.txt:" + std::to_string(lines[i]) + ": ")) << mistakes[i];
  EXPECT_NE(Figures::Find("good"), nullptr);
}

TEST_F(FiguresTest, PosesFollowTheFigure) {
  Read(
      "boat.hull 0,0,0: box 0,0,0 1,1,1 FFFFFF | sail 0,1,0: slab 0,0,0 1,1,1 FFFFFF\n"
      "rock.body 0,0,0: gem 0,0,0 1,1,1 FFFFFF\n");
  auto* model = World::Create("boat")->Add<Model>();
  model->figure = "boat";
  model->stand["sail"].turn = {0, 40, 0};
  EXPECT_EQ(model->Group("sail")->turn.y, 40);
  EXPECT_EQ(model->Group("oar"), nullptr);
  EXPECT_EQ(model->Poses().size(), 3u);
  model->figure = "rock";
  EXPECT_EQ(model->Poses().size(), 2u);
  EXPECT_EQ(model->Group("sail"), nullptr);
}
