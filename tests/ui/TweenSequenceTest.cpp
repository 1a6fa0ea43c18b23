#include "CanvasFixture.h"
#include "ui/Graphics.h"
#include "ui/Layouts.h"
#include "ui/Slider.h"
#include "ui/TweenSequence.h"

namespace {
struct TweenSequenceTest : CanvasFixture {
  static void Run(float seconds) { Tween::Step(Tween::Game, seconds); }
};
}  // namespace

TEST_F(TweenSequenceTest, EntriesPlayAfterOrBesideEachOther) {
  Node* box = Show(R"(
- box
  RectTransform size=(100,100)
  Image
  CanvasGroup
  TweenSequence m_PlayOnCreate=true m_Ease=Linear
  SequenceAnimation AnimationType=AnchorPosX Target=. UseFromValue=true FromValue=10 ToValue=30 Ease=Linear
  SequenceAnimation AddType=Join AnimationType=CanvasGroupFade Target=. UseFromValue=true ToValue=1 Ease=Linear
  SequenceAnimation AnimationType=ScaleY Target=. ToValue=3 DurationOrSpeed=4 SpeedBased=true Ease=Linear
)");
  auto& rect = RectTransform::Of(*box);
  auto* sequence = box->Get<TweenSequence>();
  auto expect = [&](float x, float alpha, float height) {
    EXPECT_NEAR(rect.At().x, x, 1e-3f);
    EXPECT_NEAR(box->Get<CanvasGroup>()->alpha, alpha, 1e-4f);
    EXPECT_NEAR(box->Scale().y, height, 1e-4f);
    EXPECT_EQ(box->Scale().x, 1);
  };
  int completed = 0;
  auto listener = sequence->m_OnComplete.Add([&] { completed++; });
  expect(10, 0, 1);
  Run(0.5f);
  expect(20, 0.5f, 1);
  Run(0.75f);  // the third entry has half a second for its way of 2
  expect(30, 1, 2);
  EXPECT_EQ(sequence->PlayTween(), sequence->PlayTween());  // still the same one
  Run(1);
  expect(30, 1, 3);
  EXPECT_EQ(completed, 1);

  // Backwards the joined entry comes before the one that it was joined to.
  sequence->RewindTween();
  expect(30, 1, 3);
  sequence->CompleteTween();
  expect(10, 0, 3);  // the height had no value to go back to but the one it has
  EXPECT_EQ(completed, 1);
}

TEST_F(TweenSequenceTest, EachKindMovesItsOwnProperty) {
  struct {
    TweenType type;
    float (*read)(Node& box);
    float end;
  } cases[] = {
      {TweenType::MoveY, [](Node& n) { return n.WorldPosition().y; }, 2},
      {TweenType::LocalMove, [](Node& n) { return n.Position().z; }, 6},
      {TweenType::ScaleZ, [](Node& n) { return n.Scale().z; }, 2},
      {TweenType::Rotate, [](Node& n) { return n.WorldRotation().Euler().y; }, 4},
      {TweenType::AnchorPos3D, [](Node& n) { return RectTransform::Of(n).At().y; }, 4},
      {TweenType::AnchorPosZ, [](Node& n) { return n.Position().z; }, 2},
      {TweenType::Color, [](Node& n) { return n.Get<Image>()->color.b; }, 6},
      {TweenType::Fade, [](Node& n) { return n.Get<Image>()->color.a; }, 2},
      {TweenType::FillAmount, [](Node& n) { return n.Get<Image>()->fill; }, 2},
      {TweenType::MinSize, [](Node& n) { return n.Get<LayoutElement>()->least.y; }, 4},
      {TweenType::SizeDelta, [](Node& n) { return RectTransform::Of(n).SizeDelta().y; }, 4},
      {TweenType::Value, [](Node& n) { return n.Get<Slider>()->Value(); }, 2},
  };
  for (auto& c : cases) {
    SCOPED_TRACE(EnumName(c.type));
    Node* box = Show(R"(
- box
  RectTransform size=(100,100)
  Image
  LayoutElement
  Slider max=10
  TweenSequence
  SequenceAnimation Target=. ToValue=(2.2,4,6) Snapping=true
)");
    auto* entry = box->Get<SequenceAnimation>();
    entry->AnimationType = c.type;
    float start = c.read(*box);
    box->Get<TweenSequence>()->Play();
    EXPECT_NEAR(c.read(*box), start, 1e-3f);
    Run(1);
    EXPECT_NEAR(c.read(*box), c.end, 0.21f);
    box->Destroy();
  }
}

TEST_F(TweenSequenceTest, TurnsAreMeasuredTheShorterWay) {
  EXPECT_NEAR(SequenceAnimation::GetEulerAnglesAngle({0, 0, 350}, {0, 0, 10}), 20, 1e-3f);
  EXPECT_NEAR(SequenceAnimation::GetEulerAnglesAngle({0, 0, 0}, {3, -4, 360}), 5, 1e-3f);
}
