#include <gtest/gtest.h>

#include <stdexcept>

#include "engine/animation/Curve.h"

TEST(CurveTest, IsConstantOutsideItsKeys) {
  auto curve = ReadText<Curve>("[1 2, 3 4, 5 0 Hold]");
  for (auto [time, value] : {std::pair{0.f, 2.f}, {1.f, 2.f}, {2.f, 3.f}, {4.9f, 4.f}, {5.f, 0.f}, {9.f, 0.f}})
    EXPECT_NEAR(curve.At(time), value, 1e-5) << time;
  EXPECT_EQ(ReadText<Curve3>("[0 1, .5 (.9,1.1,.9)]").At(2), Vec3(.9f, 1.1f, .9f));
  EXPECT_EQ(ReadText<Curve>("0.7").At(3), 0.7f);
  EXPECT_EQ(Curve().At(3), 0);
  EXPECT_THROW(ReadText<Curve>("[1 0, 0 1]"), std::invalid_argument);
  EXPECT_EQ(ReadText<Curve>(WriteText(curve)).At(4.9f), 4);
}

TEST(CurveTest, EveryEaseBeginsAndArrives) {
  for (const EnumItem& item : EnumItems(Ease{})) {
    Ease ease{item.value};
    EXPECT_NEAR(Eased(ease, 0), 0, 1e-6) << item.name;
    EXPECT_NEAR(Eased(ease, 1), 1, 1e-6) << item.name;
    if (item.name.starts_with("InOut")) EXPECT_NEAR(Eased(ease, 0.5f), 0.5f, 1e-6) << item.name;
  }
  EXPECT_GT(Eased(Ease::OutBack, 0.7f), 1.05f);
  EXPECT_LT(Eased(Ease::InBack, 0.3f), -0.05f);
}
