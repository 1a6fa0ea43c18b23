#include <gtest/gtest.h>

#include <limits>

#include "base/Math.h"

TEST(Math, LookRotationMatchesTheEulerAnglesOfContent) {
  struct {
    Vec3 forward, euler;
  } cases[] = {{{0, 0, 1}, {0, 0, 0}},    {{1, 0, 0}, {0, 90, 0}},     {{0, 0, -1}, {0, 180, 0}},
               {{-1, 0, 0}, {0, 270, 0}}, {{0, -1, 0.0f}, {90, 0, 0}}, {{0, 1, 0}, {270, 0, 0}}};
  for (auto& c : cases) {
    Vec3 got = Quat::LookRotation(c.forward).Euler();
    EXPECT_NEAR(AngleBetween(Quat::FromEuler(got), Quat::FromEuler(c.euler)), 0, 0.1) << c.euler.x << " " << c.euler.y;
  }
  EXPECT_EQ(Quat::LookRotation({}), Quat{});
}

TEST(Math, EulerAnglesComeBack) {
  for (Vec3 e : {Vec3{10, 20, 30}, Vec3{300, 200, 100}, Vec3{45, 359, 1}}) {
    Vec3 back = Quat::FromEuler(e).Euler();
    EXPECT_NEAR(AngleBetween(Quat::FromEuler(back), Quat::FromEuler(e)), 0, 0.1);
    EXPECT_TRUE(back.x >= 0 && back.x < 360 && back.y >= 0 && back.y < 360 && back.z >= 0 && back.z < 360);
  }
}

TEST(Math, AnglesEndInTheSameBitOnEveryProcessor) {  // std's float functions are one bit off here
  EXPECT_EQ(Atan2(1, 7), 0x1.229aecp-3f);
  EXPECT_EQ(Acos(-0.95f), 0x1.6979e2p+1f);
  EXPECT_EQ(Asin(-0.956f), -0x1.45e696p+0f);
}

TEST(Math, MatrixAndInverseUndoEachOther) {
  Matrix m = Matrix::Compose({1, 2, 3}, Quat::FromEuler({10, 40, 70}), {2, 3, 0.5f});
  Vec3 p{0.3f, -4, 5};
  EXPECT_LT(Distance(m.Inverse().Point(m.Point(p)), p), 1e-4f);
  EXPECT_LT(Distance((m * m.Inverse()).Point(p), p), 1e-4f);
}

TEST(Math, RoundingIsDefinedForEveryNumber) {
  constexpr int Lowest = std::numeric_limits<int>::min(), Highest = std::numeric_limits<int>::max();
  double infinity = std::numeric_limits<double>::infinity();
  EXPECT_EQ(RoundHalfEven(2.5), 2);
  EXPECT_EQ(RoundHalfEven(37.5), 38);
  EXPECT_EQ(RoundHalfAway(2.5), 3);
  EXPECT_EQ(RoundHalfAway(-2.5), -3);
  EXPECT_EQ(CeilToInt(infinity), Highest);
  EXPECT_EQ(ToInt(-infinity), Lowest);
  EXPECT_EQ(ToInt(std::numeric_limits<double>::quiet_NaN()), Lowest);
}
