#include <gtest/gtest.h>

#include <fstream>

#include "engine/Layer.h"
#include "engine/World.h"
#include "engine/visual/Camera.h"
#include "engine/visual/Daylight.h"
#include "engine/visual/Figures.h"
#include "engine/visual/Ground.h"
#include "engine/visual/Model.h"
#include "engine/visual/Paint.h"
#include "framework/FrameLoop.h"
#include "render/WorldRenderer.h"
#include "tests/render/TestScreen.h"
#include "ui/Canvas.h"

namespace {
// A red box with a green front and a blue left side (+x in recipes is the figure's left).
constexpr const char* Recipes =
    "block.body 0,0,0: slab 0,.5,0 1,1,1 FF0000; slab 0,.5,.5 .8,.8,.1 00FF00; slab .5,.5,0 .1,.8,.8 0000FF\n";

struct WorldRendererTest : testing::Test {
  static constexpr int Width = TestScreen::Width, Height = TestScreen::Height;
  WorldRendererTest() {
    Camera::wantsBlurred = false;  // a window of another test may have asked for it
    EXPECT_EQ(TestScreen::Open().Width(), Width);
    std::string path = testing::TempDir() + "figures.txt";
    std::ofstream(path) << Recipes;
    Figures::Open(path);
    Canvas::SetScreen({Width, Height});
    Node* eye = World::Create("camera");
    camera = eye->Add<Camera>();
    eye->SetRotation(Quat::FromEuler({45, 0, 0}));
    eye->SetPosition(eye->Rotation().Forward() * -20);
    auto* light = World::Create("light")->Add<Daylight>();
    light->cornerDarkness = 0;
    light->fog = {.5f, .5f, .5f};
  }
  ~WorldRendererTest() override {
    Canvas::Reset();
    FrameLoop::Reset();
  }
  Model* AddBlock(Vec3 at, float turn) {
    Node* node = World::Create("block");
    node->SetPosition(at);
    node->SetRotation(Quat::FromEuler({0, turn, 0}));
    auto* model = node->Add<Model>();
    model->figure = "block";
    return model;
  }
  // The colour at a point of the world in the picture drawn last.
  Color At(Vec3 world) const {
    Vec3 p = camera->ToScreen(world);
    return TestScreen::At(static_cast<int>(p.x / Camera::Screen.x * Width),
                          static_cast<int>(p.y / Camera::Screen.y * Height));
  }
  static char Main(Color c) {
    if (std::max({c.r, c.g, c.b}) - std::min({c.r, c.g, c.b}) < .1f) return '-';
    return c.r > c.g && c.r > c.b ? 'r' : c.g > c.b ? 'g' : 'b';
  }
  Camera* camera;
  PageTextures pages;
};
}  // namespace

// Both render paths: directly, and through a larger picture with smoothed edges.
TEST_F(WorldRendererTest, FiguresStandAndFaceAsTheirNodesSay) {
  AddBlock({-3, 0, 0}, 180);                                   // faces the camera
  AddBlock({3, 0, 2}, 0);                                      // shows its back
  AddBlock({0, 0, -2}, 270);                                   // faces left and shows its left side
  AddBlock({-3, 0, -3}, 270)->GetNode().SetScale({-1, 1, 1});  // in a mirror the other side is blue
  for (const Quality& quality : {Quality{.samples = 1}, {.scale = 2, .samples = 4}}) {
    WorldRenderer renderer(pages, quality);
    renderer.Draw(Width, Height);
    EXPECT_EQ(Main(At({-3, .5f, -.55f})), 'g');
    EXPECT_EQ(Main(At({3, .5f, 1.5f})), 'r');
    EXPECT_EQ(Main(At({0, .5f, -2.55f})), 'b');
    EXPECT_EQ(Main(At({-3, .5f, -3.5f})), 'r');
    EXPECT_EQ(Gl::GetError(), GLenum{GL_NO_ERROR});
  }
}

// The hero behind towers is drawn over them, in its own colours.
TEST_F(WorldRendererTest, AModelThatShowsThroughIsSeenBehindOthers) {
  Model *cover = AddBlock({0, 0, 0}, 180), *hidden = AddBlock({0, 0, 1.5f}, 0);  // its back is red
  cover->GetNode().SetScale({1, 3, 1});
  WorldRenderer renderer(pages, {.samples = 1});
  renderer.Draw(Width, Height);
  EXPECT_EQ(Main(At({0, .5f, .95f})), 'g');
  hidden->GetNode().Add<ShowsThrough>();
  renderer.Draw(Width, Height);
  EXPECT_EQ(Main(At({0, .5f, .95f})), 'r');
  cover->GetNode().SetActive(false);
  renderer.Draw(Width, Height);
  EXPECT_EQ(Main(At({0, .5f, .95f})), 'r');
}

TEST_F(WorldRendererTest, ACrowdIsSeenThroughTowersButNotThroughItself) {
  Model *tower = AddBlock({0, 0, 0}, 180), *enemy = AddBlock({0, 0, 1.5f}, 0);  // its back is red
  tower->GetNode().SetScale({1, 3, 1});
  enemy->seenThrough = .7f;
  WorldRenderer renderer(pages, {.samples = 1});
  renderer.Draw(Width, Height);
  EXPECT_EQ(Main(At({0, .5f, .95f})), 'r');
  Model* another = AddBlock({0, 0, -2}, 270);  // before the tower, with its blue side to the camera
  another->GetNode().SetScale({1, 4, 1});
  another->seenThrough = .7f;
  renderer.Draw(Width, Height);
  EXPECT_EQ(Main(At({0, .5f, .95f})), 'b');
}

TEST_F(WorldRendererTest, CamerasDrawTheirLayersIntoTheirTextures) {
  AddBlock({0, 0, 0}, 180)->GetNode().layer = static_cast<int>(Layer::minimap);
  Node* above = World::Create("map");
  above->SetPosition({0, 50, 0});
  above->SetRotation(Quat::FromEuler({90, 0, 0}));
  auto* map = above->Add<Camera>();
  map->texture = 3;
  map->halfHeight = 2;
  map->layers = MaskOf(static_cast<int>(Layer::minimap));
  camera->layers = ~map->layers;
  WorldRenderer renderer(pages, {.samples = 1});
  EXPECT_EQ(renderer.Texture(3), 0u);
  renderer.Draw(Width, Height);
  EXPECT_NE(renderer.Texture(3), 0u);
  EXPECT_EQ(renderer.Texture(Camera::BlurredWorld), 0u);
  Camera::wantsBlurred = true;
  renderer.Draw(Width, Height);
  EXPECT_NE(renderer.Texture(Camera::BlurredWorld), 0u);
  EXPECT_NE(Main(At({0, .5f, -.5f})), 'g');  // not on the screen's layers
  Camera::wantsBlurred = true;
  renderer.Draw(Width, 1);  // in a window one pixel high
}

TEST_F(WorldRendererTest, TheMapsGroundIsSeenByItsCameraAlone) {
  auto* map = World::Create("ground")->Add<GroundMap>();
  map->GetNode().layer = static_cast<int>(Layer::minimap);
  map->GetNode().Add<Soil>()->colors = {{"grass", Color::FromRgb(0x00FF00)}, {"sand", Color::FromRgb(0x0000FF)}};
  map->low = "grass", map->edge = "sand";
  map->triangles = {{{-3, 0, -3}, {-3, 0, 3}, {3, 0, 3}}, {0, 1, 2}, {NavigationArea::Walkable}};
  WorldRenderer renderer(pages, {.samples = 1});
  renderer.Draw(Width, Height);
  EXPECT_EQ(Main(At({-1.5f, 0, 1})), '-');
  camera->layers = MaskOf(static_cast<int>(Layer::minimap));
  renderer.Draw(Width, Height);
  EXPECT_EQ(Main(At({-1.5f, 0, 1})), 'g');
  EXPECT_EQ(Main(At({-4.1f, 0, 1})), 'b');
}

TEST_F(WorldRendererTest, ColoursGoWithSaturation) {
  AddBlock({0, 0, 0}, 180);
  WorldRenderer renderer(pages, {.samples = 1});
  camera->saturation = 0;
  renderer.Draw(Width, Height);
  EXPECT_EQ(Main(At({0, .5f, -.55f})), '-');
}

TEST_F(WorldRendererTest, BarsShowHowFullTheyAre) {
  Node* node = World::Create("bar");
  auto* bar = node->Add<WorldBar>();
  bar->width = 8;
  bar->color = Color::FromRgb(0x00FF00);
  WorldRenderer renderer(pages, {.samples = 1});
  for (float fill : {.75f, .25f, 1.f}) {
    bar->fill = fill;
    renderer.Draw(Width, Height);
    EXPECT_EQ(Main(At({-3, 0, 0})) == 'g', fill < 1);  // full ones are hidden
    EXPECT_EQ(Main(At({1, 0, 0})) == 'g', fill == .75f);
  }
}
