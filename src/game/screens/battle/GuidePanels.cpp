// Windows of the first battle's helper: choosing one, and the farewell.
#include "engine/Content.h"
#include "framework/Windows.h"
#include "game/battle/stage/GuideHelper.h"

namespace {
// Keeps the models for the helpers' portraits below the world while it is open.
class GuidePanel : public Window {
 public:
  static constexpr WindowSettings Settings{.stopsGame = true};
  void OnCreate() override { portraits = Content::Spawn("GuidePortraits"); }
  void OnDestroy() override {
    if (portraits) portraits->Destroy();
  }

 private:
  Ref<Node> portraits;
};

class UIStageGuideChoosePanel : public GuidePanel {
 private:
  Task<> OnClickNpc01Btn() { return Choose(1); }
  Task<> OnClickNpc02Btn() { return Choose(2); }
  Task<> Choose(int id) {
    co_await NextFrame();
    GuideHelper::ApplyGuideConfig(id);
    Close();
  }

  Bound<Button> m_btnNpc01{this, "grp02/m_btnNpc01", &UIStageGuideChoosePanel::OnClickNpc01Btn};
  Bound<Button> m_btnNpc02{this, "grp02/m_btnNpc02", &UIStageGuideChoosePanel::OnClickNpc02Btn};
};
REGISTER(Window, UIStageGuideChoosePanel);

class UIStageGuideFinishPanel : public GuidePanel {
 public:
  void OnCreate() override {
    GuidePanel::OnCreate();
    m_goNpc01->SetActive(GuideHelper::SelectedNpcId == 1);
    m_goNpc02->SetActive(GuideHelper::SelectedNpcId == 2);
  }

 private:
  Task<> OnClickCloseBtn() {
    co_await NextFrame();
    Close();
    GuideHelper::OnGuideFinishConfirmed();
  }

  Bound<Node> m_goNpc01{this, "m_goNpc01"};
  Bound<Node> m_goNpc02{this, "m_goNpc02"};
  Bound<Button> m_btnClose{this, "m_btnClose", &UIStageGuideFinishPanel::OnClickCloseBtn};
};
REGISTER(Window, UIStageGuideFinishPanel);
}  // namespace
