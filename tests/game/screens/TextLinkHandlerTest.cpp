#include "framework/Localization.h"
#include "framework/Windows.h"
#include "tests/Folders.h"
#include "tests/ui/CanvasFixture.h"
#include "ui/Label.h"

TEST_F(CanvasFixture, ATappedLinkIsExplained) {
  Content::Open(ContentFolder);
  Windows::Open(Windows::Named("UITipPanelRoot"));
  Show(R"(
- hint
  RectTransform size=(600,200)
  Label size=60 text="<link=\"Lamp\">lamp</link>"
  TextLinkHandler
)");
  Frames(3);
  Tap({960 - 250, 540});  // beside it
  Frames(2);
  EXPECT_EQ(World::Find("m_tmpLinkDesc"), nullptr);
  Tap({960, 540});
  Frames(2);
  Node* words = World::Find("m_tmpLinkDesc");
  ASSERT_TRUE(words);
  EXPECT_EQ(words->Get<Label>()->Text(), Localization::GetString("linkDesc:Lamp"));
  Canvas::SetScreen({1440, 1080});  // the link has moved
  Frames(2);
  EXPECT_FALSE(words->IsActiveInTree());
}
