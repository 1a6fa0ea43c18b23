#include "CanvasFixture.h"
#include "ui/ButtonFeedback.h"
#include "ui/MultiDropdown.h"

namespace {
struct ButtonFeedbackTest : CanvasFixture {};

TEST_F(ButtonFeedbackTest, AButtonShrinksAndWobbles) {
  Node* w = Show(
      "- w\n"
      "  RectTransform anchor=topLeft size=(100,100)\n"
      "  TouchArea\n"
      "  Button\n"
      "  ButtonScaleOnPress\n"
      "  ButtonRotateOnClick\n");
  Time.paused = true;  // as some windows do
  Pointer::Down(0, {50, 50});
  Frames(10);
  EXPECT_NEAR(w->Scale().x, 0.9f, 0.001f);
  Pointer::Up(0, {50, 50});
  Frames(2);
  EXPECT_GT(w->Scale().x, 0.9f);
  EXPECT_GT(w->Rotation().Euler().z, 0.5f);
  Frames(20);
  EXPECT_NEAR(w->Scale().x, 1, 0.001f);
  EXPECT_NEAR(w->Rotation().z, 0, 0.001f);
}

TEST_F(ButtonFeedbackTest, AMultiDropdownTakesSeveralChoices) {
  Node* w = Show(
      "- w\n"
      "  MultiDropdown toggleButton=open optionsPanel=panel contentPanel=panel itemPrefab=item options=[A, B]\n"
      "  - open\n"
      "    RectTransform anchor=topLeft size=(100,100)\n"
      "    TouchArea\n"
      "    Button\n"
      "    - caption\n"
      "      Label\n"
      "  - panel active=false\n"
      "  - item active=false\n"
      "    Toggle\n"
      "    Label\n");
  Frames();
  Tap({50, 50});
  const Node* panel = w->Find("panel");
  ASSERT_TRUE(panel->IsActive());
  std::vector<Toggle*> options = panel->GetAllInChildren<Toggle>();
  ASSERT_EQ(options.size(), 2u);
  const Label& caption = *w->Find("open/caption")->Get<Label>();
  options[1]->SetOn(true);
  options[0]->SetOn(true);
  EXPECT_EQ(caption.Text(), "B, A");
  options[1]->SetOn(false);
  EXPECT_EQ(w->Get<MultiDropdown>()->GetSelectedItems(), std::vector<std::string>{"A"});
  options[0]->SetOn(false);
  EXPECT_EQ(caption.Text(), "Select Options");
}
}  // namespace
