#include "CanvasFixture.h"
#include "tests/Folders.h"
#include "ui/TextSizer.h"

namespace {
struct TextSizerTest : CanvasFixture {
  TextSizerTest() { Content::Open(ContentFolder); }
  static TextSizer& ShowBubble(const char* fields) {
    std::string tree = "- bubble\n  RectTransform size=(300,200)\n  TextSizer Text=words " + std::string(fields) +
                       "\n  - words\n    Label text=\"A few words\" size=40\n";
    return *Show(tree.c_str())->Get<TextSizer>();
  }
};
constexpr char LongText[] = "Many more words than one line of this bubble has room for";
}  // namespace

TEST_F(TextSizerTest, TheRectangleFollowsTheTextWithinItsLimits) {
  TextSizer& sizer = ShowBubble("Padding=(40,20) MinSize=(0,60) MaxSize=(400,1000)");
  Frames();
  Vec2 small = sizer.GetRect().Size(), text = sizer.Text->SizeWithin({});
  EXPECT_NEAR(small.x, text.x + 40, 0.1f);
  EXPECT_NEAR(small.y, 60 + 20, 0.1f);
  EXPECT_NEAR(sizer.Text->GetRect().Size().x, text.x, 0.1f);
  sizer.Text->SetText(LongText);
  Frames();
  EXPECT_LE(sizer.GetRect().Size().x, 440);
  EXPECT_GT(sizer.GetRect().Size().y, 2 * text.y);  // wrapped
}

TEST_F(TextSizerTest, AnAxisThatIsLeftAloneKeepsItsSize) {
  TextSizer& sizer = ShowBubble("ControlAxes=Horizontal");
  Frames();
  EXPECT_NE(sizer.GetRect().Size().x, 300);
  EXPECT_EQ(sizer.GetRect().Size().y, 200);
}

TEST_F(TextSizerTest, ItGrowsSmoothlyAndArrives) {
  TextSizer& sizer = ShowBubble("UseTween=true TweenSpeed=6");
  float end = sizer.Text->SizeWithin({1000, 0}).x;
  Time.paused = true;  // as some windows do
  Frames();
  EXPECT_NEAR(sizer.GetRect().Size().x, Lerp(300.f, end, 0.1f), 0.5f);
  Frames(150);
  EXPECT_FLOAT_EQ(sizer.GetRect().Size().x, end);
}
