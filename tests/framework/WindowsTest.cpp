#include <gmock/gmock.h>

#include "base/Time.h"
#include "engine/Content.h"
#include "framework/FrameLoop.h"
#include "framework/WidgetList.h"
#include "framework/Windows.h"
#include "tests/TestFolder.h"
#include "ui/Pointer.h"

namespace {
std::string calls;  // calls of the classes below, in order

// Records each callback as its class name and a letter.
template <class Base>
class CallRecorder : public Base {
 public:
  void ScriptGenerator() override { Base::ScriptGenerator(), Record("s"); }
  void BindMemberProperty() override { Record("b"); }
  void RegisterEvent() override { Record("e"); }
  void OnCreate() override { Record("c"); }
  void OnRefresh() override { Record("r"); }
  void OnDestroy() override { Record("d"); }
  void OnSetVisible(bool visible) override { Record(visible ? "+" : "-"); }

 protected:
  void Record(const char* what) { calls += this->ClassName().substr(2) + what + " "; }
};

class UIRow : public CallRecorder<Widget> {
 public:
  Bound<Node> m_goMark{this, "m_goMark"};
};
REGISTER(Widget, UIRow);

class UIPlain : public CallRecorder<Window> {
 public:
  static constexpr WindowSettings Settings{.closeDelay = 1};
  using Window::Argument;
  void OnUpdate() override { updates++; }
  int updates = 0;
  WidgetList<UIRow> rows{this};
  Bound<Button> m_btnOk{this, "m_btnOk", &UIPlain::OnClickOkBtn};
  Bound<Button> m_btnLater{this, "m_btnLater", &UIPlain::OnClickLaterBtn};
  Bound<Toggle> m_toggleSound{this, "m_toggleSound", &UIPlain::OnToggleSoundChange};
  Bound<Slider> m_sliderVolume{this, "m_sliderVolume", &UIPlain::OnSliderVolumeChange};
  Bound<Label> m_tmpMissing{this, "m_tmpMissing"};

 private:
  void OnClickOkBtn() { Record("ok"); }
  Task<> OnClickLaterBtn() {
    co_await NextFrame();
    Record("later");
  }
  void OnToggleSoundChange(bool isOn) { Record(isOn ? "on" : "off"); }
  void OnSliderVolumeChange(float value) { Record(value == 0.5f ? "half" : "?"); }
};
REGISTER(Window, UIPlain);

class UIFull : public CallRecorder<Window> {
 public:
  static constexpr WindowSettings Settings{.layer = CanvasLayer::Top, .fullScreen = true, .layout = "UIPlain"};
};
REGISTER(Window, UIFull);

class UIWait : public CallRecorder<Window> {
 public:
  static constexpr WindowSettings Settings{.layout = "UIPlain", .blocksInput = true};
};
REGISTER(Window, UIWait);

class UIStop : public Window {
 public:
  static constexpr WindowSettings Settings{.layout = "UIPlain", .stopsGame = true};
};
REGISTER(Window, UIStop);

// Does in OnCreate what its first argument says.
class UIOdd : public CallRecorder<Window> {
 public:
  static constexpr WindowSettings Settings{.layout = "UIPlain", .stopsGame = true};
  void OnCreate() override {
    Record("c");
    if (Argument<std::string>(0, "") == "close") Close();
    if (Argument<std::string>(0, "") == "fail") throw std::runtime_error("UICardChooseInfo is null.");
  }
  void OnDestroy() override {
    Record("d");
    Windows::Open<UIPlain>();  // as the card windows do
  }
};
REGISTER(Window, UIOdd);

struct WindowsTest : testing::Test {
  WindowsTest() {
    content.Write("UIPlain.tree", R"(- UIPlain
  - list
  - host
    - m_goMark
  - m_btnOk
    RectTransform size=(100,100)
    TouchArea
    Button
  - m_btnLater
    Button
  - m_toggleSound
    Toggle
  - m_sliderVolume
    Slider
)");
    content.Write("UIRow.tree", "- UIRow\n  - m_goMark\n");
    Content::Open(content.path);
    calls.clear();
  }
  ~WindowsTest() override { FrameLoop::Reset(); }
  static void Frames(int count = 1, double seconds = 0.02) {
    for (int i = 0; i < count; i++) {
      FrameLoop::Run(seconds);
      FrameLoop::End();
    }
  }
  static std::string TakeCalls() { return std::exchange(calls, ""); }
  TestFolder content;
};
}  // namespace

TEST_F(WindowsTest, CreationCallsRunOnceAndTheNewestArgumentsWin) {
  Windows::Open<UIPlain>("first");
  Windows::Open<UIPlain>("second");  // joins the first
  EXPECT_EQ(TakeCalls(), "");        // never inside the call
  EXPECT_EQ(Windows::Find<UIPlain>(), nullptr);
  Frames();
  EXPECT_EQ(TakeCalls(), "Plains Plainb Plaine Plainc Plainr Plain+ ");
  Ref<UIPlain> window = Windows::Find<UIPlain>();
  ASSERT_TRUE(window);
  EXPECT_EQ(*window->Argument<std::string>(0), "second");

  Windows::Open<UIPlain>(3);
  EXPECT_EQ(TakeCalls(), "Plainr ");
  EXPECT_TRUE(window == Windows::Find<UIPlain>());
  EXPECT_EQ(window->Argument<std::string>(0), std::nullopt);  // of another type is as good as missing
  EXPECT_EQ(window->Argument(0, 0), 3);
  EXPECT_EQ(window->Argument(7, 5), 5);

  window->Close();
  EXPECT_FALSE(window);
  EXPECT_EQ(TakeCalls(), "Plaind ");
  Windows::Close<UIPlain>();  // nothing is open: nothing happens
}

TEST_F(WindowsTest, AnArgumentOfAnotherTypeIsLoggedAndCountsAsMissing) {
  Windows::Open<UIPlain>("text", nullptr);
  Frames();
  const UIPlain& window = *Windows::Find<UIPlain>();
  const int errors = Log::ErrorCount();
  EXPECT_EQ(window.Argument(1, 5), 5);
  EXPECT_EQ(window.Argument(2, 5), 5);
  EXPECT_EQ(Log::ErrorCount(), errors);  // these are missing
  EXPECT_EQ(window.Argument(0, 5), 5);
  EXPECT_EQ(Log::ErrorCount(), errors + 1);
}

TEST(WindowArguments, AreReadByTypeWhateverTheyWereWrittenAs) {
  auto node = std::make_unique<Node>("slot");
  int runs = 0;
  std::string_view text = "text";
  auto given = WindowArguments::Of(
      "text", text, 7, 7.5f, true, [&] { runs++; }, std::function<void()>(), node.get(), std::vector{1, 2}, nullptr,
      CanvasLayer::Tips);
  EXPECT_EQ(given.Get<std::string>(0), "text");
  EXPECT_EQ(given.Get<std::string>(1), "text");
  EXPECT_EQ(given.Get<int64_t>(2), 7);
  EXPECT_EQ(given.Get<float>(2), 7.0f);
  EXPECT_EQ(given.Get<float>(3), 7.5f);
  EXPECT_EQ(given.Get<int>(3), std::nullopt);
  EXPECT_EQ(given.Get<bool>(4), true);
  EXPECT_EQ(given.Get<int>(4), std::nullopt);
  given.Get<std::function<void()>>(5).value()();
  EXPECT_EQ(runs, 1);
  EXPECT_FALSE(given.Get<std::function<void()>>(6));
  EXPECT_EQ(given.Get<Ref<Node>>(7)->Get(), node.get());
  node.reset();
  EXPECT_FALSE(*given.Get<Ref<Node>>(7));
  EXPECT_EQ(given.Get<std::vector<int>>(8)->size(), 2u);
  EXPECT_EQ(given.TypeName(0), "std::string");
  EXPECT_EQ(given.TypeName(9), "null");
  EXPECT_EQ(given.TypeName(10), "CanvasLayer");
  EXPECT_EQ(given.TypeName(99), "null");
}

TEST_F(WindowsTest, AHiddenWindowComesBackUntilItsDelayIsOver) {
  Windows::Open<UIPlain>();
  Frames();
  Ref<UIPlain> window = Windows::Find<UIPlain>();
  Time.paused = true;  // the delay runs on all the same
  Frames(1, 5);
  TakeCalls();
  Windows::Hide<UIPlain>();
  EXPECT_EQ(TakeCalls(), "Plain- ");
  EXPECT_FALSE(Windows::IsOpen(WindowClass::Get<UIPlain>()));
  Frames(1, 0.9);
  Windows::Open<UIPlain>();
  EXPECT_EQ(TakeCalls(), "Plain+ Plainr ");
  Frames(1, 0.9);
  EXPECT_TRUE(window);
  Windows::Hide<UIPlain>();
  Frames(2, 0.6);
  EXPECT_FALSE(window);
  Windows::Open<UIPlain>();
  Frames();
  EXPECT_NE(Windows::Find<UIPlain>(), nullptr);
}

TEST_F(WindowsTest, AFullScreenWindowHidesThoseBelow) {
  Windows::Open<UIFull>();
  Frames();
  Windows::Open<UIPlain>();
  Frames(2);
  UIPlain* plain = Windows::Find<UIPlain>();
  EXPECT_FALSE(plain->IsVisible());
  EXPECT_EQ(plain->updates, 0);
  TakeCalls();
  Windows::Hide<UIFull>();
  EXPECT_EQ(TakeCalls(), "Plain+ Full- ");
  Frames();
  EXPECT_EQ(plain->updates, 1);
}

TEST_F(WindowsTest, AWindowMayEndInsideItsOwnCreation) {
  struct Case {
    const char* argument;
    const char* told;
  };
  for (Case c : {Case{"close", "Odds Oddb Odde Oddc Oddd "}, Case{"fail", "Odds Oddb Odde Oddc Oddd "}}) {
    static Window* found;
    found = reinterpret_cast<Window*>(1);
    [](const char* argument) -> Task<> {
      found = co_await Windows::OpenAndWait(WindowClass::Get<UIOdd>(), WindowArguments::Of(argument));
    }(c.argument);
    Frames();
    EXPECT_EQ(found, nullptr) << c.argument;
    EXPECT_EQ(TakeCalls(), c.told);
    Windows::CloseAll();
    TakeCalls();
  }
}

TEST_F(WindowsTest, ClosingAllRefusesWhatIsOpenedMeanwhile) {
  Windows::Open<UIOdd>();
  Windows::Open<UIFull>();
  Frames();
  Windows::Open<UIWait>();
  TakeCalls();
  Windows::CloseAll();
  EXPECT_EQ(TakeCalls(), "Fulld Oddd ");
  Frames(2);
  EXPECT_EQ(TakeCalls(), "");
  Windows::Open<UIPlain>();
  Frames();
  EXPECT_NE(Windows::Find<UIPlain>(), nullptr);
}

TEST_F(WindowsTest, ABlockingWindowTakesTouchesFromTheCallOn) {
  Windows::Open<UIPlain>();
  Frames();
  UIPlain* plain = Windows::Find<UIPlain>();
  EXPECT_EQ(Pointer::Tap(plain->m_btnOk->GetNode()), "");
  Windows::Open(Windows::Named("UIWait"));
  EXPECT_NE(Pointer::Tap(plain->m_btnOk->GetNode()), "");
  Windows::Close<UIWait>();
  EXPECT_EQ(Pointer::Tap(plain->m_btnOk->GetNode()), "");
  Frames();
  EXPECT_EQ(Windows::Find<UIWait>(), nullptr);
}

TEST_F(WindowsTest, TheGameStaysPausedUntilTheLastPausingWindowCloses) {
  struct {
    const char* how;
    void (*leave)();
  } cases[] = {{"closed", [] { Windows::Close<UIStop>(); }},
               {"hidden", [] { Windows::Hide<UIStop>(); }},
               {"all closed", [] { Windows::CloseAll(); }},
               {"its node is gone", [] { Windows::Find<UIStop>()->GetNode().Destroy(); }}};
  for (const auto& [how, leave] : cases) {
    Windows::Open<UIStop>();
    EXPECT_TRUE(Time.paused) << how;  // from the call on
    Frames();
    Windows::Open<UIOdd>();
    Frames();
    Windows::Close<UIOdd>();
    EXPECT_TRUE(Time.paused) << how;
    leave();
    EXPECT_FALSE(Time.paused) << how;
  }
  Windows::Open<UIStop>();  // closed again before it is created
  EXPECT_TRUE(Time.paused);
  Windows::Close<UIStop>();
  Windows::Open<UIOdd>("fail");
  EXPECT_TRUE(Time.paused);
  Frames();
  EXPECT_FALSE(Time.paused);
}

TEST_F(WindowsTest, ControlsReachTheirHandlers) {
  Windows::Open<UIPlain>();
  Frames();
  TakeCalls();
  UIPlain* plain = Windows::Find<UIPlain>();
  plain->m_btnOk->Click();
  plain->m_btnOk->Click();
  EXPECT_EQ(TakeCalls(), "Plainok Plainok ");
  plain->m_btnLater->Click();
  plain->m_btnLater->Click();
  EXPECT_EQ(TakeCalls(), "");
  Frames();
  EXPECT_EQ(TakeCalls(), "Plainlater Plainlater ");
  plain->m_toggleSound->SetOn(true);
  plain->m_sliderVolume->SetValue(0.5f);
  EXPECT_EQ(TakeCalls(), "Plainon Plainhalf ");

  EXPECT_EQ(plain->m_tmpMissing.Get(), nullptr);
  EXPECT_THROW(plain->m_tmpMissing->SetText(""), std::runtime_error);
  plain->m_btnLater->Click();
  plain->Close();
  TakeCalls();
  Frames(2);
  EXPECT_EQ(TakeCalls(), "");  // the handler ended with its window
}

TEST_F(WindowsTest, WidgetsEndWithTheirOwnerNodeOrSuccessor) {
  Windows::Open<UIPlain>();
  Frames();
  UIPlain* window = Windows::Find<UIPlain>();
  Ref<UIRow> first = window->CreateWidget<UIRow>("host", false);
  ASSERT_TRUE(first);
  EXPECT_FALSE(first->IsVisible());
  EXPECT_EQ(first->m_goMark->name, "m_goMark");
  EXPECT_EQ(first->FindOwner<UIPlain>(), window);

  Ref<UIRow> second = window->CreateWidget<UIRow>("host");  // on the same node
  EXPECT_FALSE(first);
  EXPECT_EQ(window->Widgets().size(), 1u);
  Ref<UIRow> third = window->CreateWidgetUnder<UIRow>(window->Find("list"));
  third->GetNode().Destroy();
  EXPECT_FALSE(third);
  EXPECT_EQ(window->Widgets().size(), 1u);
  EXPECT_EQ(window->CreateWidget<UIRow>("nowhere"), nullptr);

  TakeCalls();
  window->Close();
  EXPECT_EQ(TakeCalls(), "Rowd Plaind ");
  EXPECT_FALSE(second);
}

TEST_F(WindowsTest, AListMakesAFewWidgetsAFrameAndTheNewestCallWins) {
  Windows::Open<UIPlain>();
  Frames();
  UIPlain* window = Windows::Find<UIPlain>();
  Node* list = window->Find("list");
  std::string filled;
  auto fill = [&](const char* mark) {
    return [&filled, mark](UIRow&, size_t i) { filled += mark + std::to_string(i) + " "; };
  };
  window->rows.Adjust(list, 5, 2, fill("a"));
  EXPECT_EQ(filled, "a0 a1 ");
  Frames();
  EXPECT_EQ(filled, "a0 a1 a2 a3 ");
  filled.clear();
  window->rows.Adjust(list, 3, 2, fill("b"));
  Frames(3);
  EXPECT_EQ(filled, "b0 b1 b2 ");
  EXPECT_EQ(list->Children().size(), 3u);

  window->rows.Adjust(list, 9, 1, fill("c"));
  window->Close();
  Frames(3);
  EXPECT_EQ(filled, "b0 b1 b2 c0 c1 c2 c3 ");
}
