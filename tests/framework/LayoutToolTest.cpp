#include <gmock/gmock.h>

#include "engine/Content.h"
#include "framework/LayoutTool.h"
#include "framework/Window.h"
#include "tests/TestFolder.h"

using testing::Contains;
using testing::HasSubstr;
using testing::Not;

namespace {
class UISketch : public Window {
 public:
  void OnClickOkBtn() {}
  Bound<Node> m_goRows{this, "Scroll View/Viewport/m_goRows"};
  Bound<ScrollView> m_scrollRows{this, "Scroll View"};
  Bound<Button> m_btnOk{this, "center/m_btnOk", &UISketch::OnClickOkBtn};
  Bound<Image> m_imgOk{this, "center/m_btnOk"};
  Bound<Button> m_btnClose{this, "m_btnClose"};
  Bound<Label> m_tmpOk{this, "center/m_btnOk/m_tmpOk"};
};
REGISTER(Window, UISketch);

}  // namespace

TEST(LayoutTool, AGeneratedLayoutHasAllBoundNodes) {
  TestFolder content;
  content.Write("CloseButton.tree", "- CloseButton\n  Button key=Escape\n");
  content.Write("styles.tree", "- styles\n  - panel\n    Box style={radius=44}\n");
  Content::Open(content.path);
  EXPECT_THAT(CheckLayouts(), Contains("UISketch.tree is missing: the layout of the window UISketch"));
  EXPECT_EQ(MakeLayout("common/UISketch"), content.path + "/layouts/common/UISketch.tree");
  Content::Open(content.path);
  EXPECT_THAT(CheckLayouts(), Not(Contains(HasSubstr("UISketch"))));
  EXPECT_THAT(Content::Check(), testing::IsEmpty());
  EXPECT_EQ(Content::Find("UISketch")->Find("m_btnClose")->Get<Button>()->key, "Escape");
  EXPECT_THROW(MakeLayout("UISketch"), std::invalid_argument);  // never writes over a designer's work
  EXPECT_THROW(MakeLayout("UINobody"), std::invalid_argument);
}

TEST(LayoutTool, MissingNodesAndKindsAreNamed) {
  TestFolder content;
  content.Write("UISketch.tree", "- UISketch\n  - center\n    - m_btnOk\n      Button\n");
  Content::Open(content.path);
  auto mistakes = CheckLayouts();
  EXPECT_THAT(mistakes, Contains("UISketch.tree: there is no node 'Scroll View/Viewport/m_goRows'"));
  EXPECT_THAT(mistakes, Contains("UISketch.tree: 'center/m_btnOk' has no Image"));
  EXPECT_THAT(mistakes, Not(Contains(HasSubstr("no Button"))));
}
