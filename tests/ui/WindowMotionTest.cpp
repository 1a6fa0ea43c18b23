#include "CanvasFixture.h"
#include "tests/Folders.h"

// The motions of content, on a window of the simplest kind.
struct WindowMotionTest : CanvasFixture {
  WindowMotionTest() { Content::Open(ContentFolder); }
};

TEST_F(WindowMotionTest, PanelsRiseToTheirPlaceWhileTheGameIsPaused) {
  Time.paused = true;
  Node* window = Show(
      "- window\n"
      "  Animator clips=Moves_FullWindow unscaled=true\n"
      "  CanvasGroup\n"
      "  - left\n"
      "    RectTransform anchor=topLeft at=(100,200) size=(300,400)\n"
      "    Animator clips=Moves_Rising unscaled=true\n");
  EXPECT_EQ(RectOf(window, "left").ScreenRect(), Rect(100, 260, 300, 400));
  Frames(20);
  EXPECT_EQ(RectOf(window, "left").ScreenRect(), Rect(100, 200, 300, 400));
}
