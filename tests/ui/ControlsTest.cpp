#include "CanvasFixture.h"
#include "ui/Button.h"
#include "ui/Dropdown.h"
#include "ui/Graphics.h"
#include "ui/InputField.h"
#include "ui/Slider.h"
#include "ui/Toggle.h"

namespace {
struct ControlsTest : CanvasFixture {};

TEST_F(ControlsTest, OneToggleOfAGroupIsOn) {
  Node* w = Show(
      "- w\n"
      "  ToggleGroup\n"
      "  - a\n"
      "    RectTransform anchor=topLeft size=(100,100)\n"
      "    TouchArea\n"
      "    Toggle isOn=true on=mark\n"
      "    - mark\n"
      "  - b\n"
      "    RectTransform anchor=topLeft at=(100,0) size=(100,100)\n"
      "    TouchArea\n"
      "    Toggle\n");
  auto* a = w->Find("a")->Get<Toggle>();
  auto* b = w->Find("b")->Get<Toggle>();
  std::string log;
  a->onChange.Add(w, [&](bool on) { log += on ? "A" : "a"; });
  b->onChange.Add(w, [&](bool on) { log += on ? "B" : "b"; });
  Tap({50, 50});  // is on and stays on
  EXPECT_EQ(log, "");
  Tap({150, 50});
  EXPECT_EQ(log, "aB");
  EXPECT_FALSE(w->Find("a/mark")->IsActive());
  b->SetOn(true);
  b->SetOn(false);
  EXPECT_EQ(log, "aB");
  a->SetOn(true);
  EXPECT_EQ(log, "aBbA");
  w->Get<ToggleGroup>()->allowNone = true;
  Tap({50, 50});
  EXPECT_EQ(log, "aBbAa");
}

TEST_F(ControlsTest, ASliderTellsWhatChanges) {
  Node* w = Show(
      "- w\n"
      "  RectTransform anchor=topLeft size=(200,50)\n"
      "  TouchArea\n"
      "  Slider max=10 whole=true fill=fill\n"
      "  - fill\n");
  auto* slider = w->Get<Slider>();
  std::vector<float> values;
  slider->onChange.Add(w, [&](float v) { values.push_back(v); });
  slider->SetValue(3.2f);
  slider->SetValue(3);
  slider->SetValue(99);
  Drag({100, 25}, {60, 25});
  EXPECT_EQ(values, (std::vector<float>{3, 10, 5, 4, 3}));
  EXPECT_NEAR(RectOf(w, "fill").Size().x, 60, 0.01f);
}

TEST_F(ControlsTest, ADropdownChooses) {
  Node* w = Show(
      "- w\n"
      "  RectTransform anchor=topLeft size=(200,50)\n"
      "  TouchArea\n"
      "  Dropdown options=[Tier, Rank, Level] caption=caption list=list item=list/item\n"
      "  - caption\n"
      "    Label\n"
      "  - list\n"
      "    RectTransform anchor=topLeft at=(0,50) size=(200,300)\n"
      "    ColumnLayout\n"
      "    TouchArea\n"
      "    - item\n"
      "      RectTransform size=(200,100)\n"
      "      TouchArea\n"
      "      Button\n"
      "      - chosen\n"
      "      - text\n"
      "        Label\n");
  auto* dropdown = w->Get<Dropdown>();
  int changes = 0;
  dropdown->onChange.Add(w, [&](int) { changes++; });
  EXPECT_EQ(w->Find("caption")->Get<Label>()->Text(), "Tier");
  Tap({10, 10});
  ASSERT_TRUE(dropdown->IsOpen());
  Pointer::Down(0, {10, 50 + 250});
  Frames();  // a finger stays for some
  Pointer::Up(0, {10, 50 + 250});
  EXPECT_EQ(dropdown->Value(), 2);
  EXPECT_EQ(w->Find("caption")->Get<Label>()->Text(), "Level");
  EXPECT_FALSE(dropdown->IsOpen());
  dropdown->SetValue(2);
  EXPECT_EQ(changes, 1);
  Tap({10, 10});
  Frames();
  Tap({900, 900});
  Frames();
  EXPECT_FALSE(dropdown->IsOpen());
}

TEST_F(ControlsTest, AFieldTakesTyping) {
  Node* w = Show(
      "- w\n"
      "  RectTransform anchor=topLeft size=(400,92)\n"
      "  TouchArea\n"
      "  InputField label=text hint=hint limit=6\n"
      "  - text\n"
      "    Label align=(0,0.5) rich=false\n"
      "  - hint\n"
      "    Label text=Name\n");
  auto* field = w->Get<InputField>();
  auto shown = [&] { return w->Find("text")->Get<Label>()->Text(); };
  InputField::Type("lost");  // no field has focus
  Tap({10, 10});
  EXPECT_EQ(InputField::Focused(), field);
  InputField::Type("a塔é\n");
  InputField::Press(TypingKey::Left);
  InputField::Press(TypingKey::Backspace);
  EXPECT_EQ(field->Text(), "aé");
  InputField::Compose("ni");
  EXPECT_EQ(shown(), "anié");
  EXPECT_EQ(field->Text(), "aé");
  InputField::Type("你好你好你好");
  EXPECT_EQ(field->Text(), "a你好你好é");
  EXPECT_FALSE(w->Find("hint")->IsActive());
  InputField::Press(TypingKey::Cut);
  InputField::Press(TypingKey::Paste);
  EXPECT_EQ(field->Text(), "a你好你好é");
  w->SetActive(false);
  EXPECT_EQ(InputField::Focused(), nullptr);
}

TEST_F(ControlsTest, ALongTextIsChangedWhereItIsTapped) {
  Node* w = Show(
      "- w\n"
      "  RectTransform anchor=topLeft size=(200,92)\n"
      "  TouchArea\n"
      "  InputField label=text caret=text/caret\n"
      "  - text\n"
      "    RectTransform anchor=fillLeft size=(4000,0)\n"
      "    Label align=(0,0.5) rich=false wrap=false\n"
      "    - caret\n"
      "      RectTransform anchor=left size=(4,46)\n");
  auto* field = w->Get<InputField>();
  const std::string code(40, 'M');
  field->SetText(code);
  Tap({199, 46});
  InputField::Type("z");
  EXPECT_EQ(field->Text(), code + "z");
  EXPECT_NEAR(RectOf(w, "text/caret").ScreenRect().x, 196, 0.01f);
  InputField::Press(TypingKey::Home);
  Tap({1, 46});
  InputField::Type("a");
  EXPECT_EQ(field->Text(), "a" + code + "z");
}
}  // namespace
