// The upper left of a battle: the hero and its level, the stage's goals, the pause button, and in the endless mode the
// time left with its three chests.
#include <algorithm>

#include "base/Format.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Tween.h"
#include "framework/Localization.h"
#include "framework/Windows.h"
#include "game/battle/stage/BattleControl.h"
#include "game/common/GameEvents.h"
#include "game/common/GameUtil.h"
#include "game/common/Res.h"
#include "game/config/Endless.h"
#include "game/config/Task.h"
#include "game/player/LeaderboardData.h"
#include "game/player/SkinData.h"
#include "game/player/StageData.h"

namespace {
// A goal of the stage, and whether its star is lit.
class UIWidgetStageTaskInBattle : public Widget {
 public:
  void InitByData(StageType stageType, const GameTaskStatus& status) {
    const Config::StageTask& task = Tables::TbStageTask.Get(status.taskId);
    m_tmpTaskName->SetText(Localization::GetString(task.TaskName));
    m_imgStarFull->SetColor(StageStarColor::GetStarColorByStageType(stageType));
    m_imgStarFull->GetNode().SetActive(status.isFinished || status.isCollected);
  }
  float TextWidth() { return m_tmpTaskName->SizeWithin({}).x; }

 private:
  Bound<Label> m_tmpTaskName{this, "m_tmpTaskName"};
  Bound<Image> m_imgStarEmpty{this, "Star/m_imgStarEmpty"};
  Bound<Image> m_imgStarFull{this, "Star/m_imgStarFull"};
};
REGISTER(Widget, UIWidgetStageTaskInBattle);

// A chest on the bar of an endless run, earned by finishing in time.
class UIWidgetEndlessBarChest : public Widget {
 public:
  void ChestOff() {
    m_goCheston->SetActive(false);
    m_goChestoff->SetActive(true);
  }

 private:
  Bound<Node> m_goCheston{this, "m_goCheston"};
  Bound<Node> m_goChestoff{this, "m_goChestoff"};
};
REGISTER(Widget, UIWidgetEndlessBarChest);

class UIExperienceBar : public Window {
 public:
  void OnCreate() override {
    GetExpEvent.Add<&UIExperienceBar::ShowExp>(this);
    PlayerLevelUpEvent.Add<&UIExperienceBar::ShowLevel>(this);
    const SkinData& skins = Skins();
    Util::Res::LoadSprite(*m_imgHeroIcon, skins.GetSkinShowPic(skins.GetEquipSkinId(ItemType::Skin)));
    ShowExp();
    ShowLevel();
    try {
      ShowTasks();
    } catch (const std::exception& e) {
      Log::Error("UIExperienceBar: {}", e.what());
      m_goQuestLayer->SetActive(false);
    }
    ShowEndless();
    BattleWaveStart.Add(this, [this] { SetInBattle(true); });
    BattleWaveEnd.Add(this, [this] {
      if (!Run().IsBattleFinish) SetInBattle(false);
    });
  }

  void OnUpdate() override {
    if (maxStageTime <= 0 || !BattleControl::Instance) return;
    const float elapsed = BattleControl::Instance->totalTime, left = std::max(0.f, maxStageTime - elapsed);
    m_imgEndlessTimeBar->fill = left / maxStageTime;
    const int hundredths = FloorToInt(left * 100);
    if (std::exchange(shownTime, hundredths) != hundredths)
      m_tmpEndlessTime->SetText(FormatText("{0}:{1:D2}", hundredths / 100, hundredths % 100));
    for (size_t i = 0; i < barChests.size(); i++)
      if (barChests[i] && elapsed > TimeOfChest(i)) std::exchange(barChests[i], nullptr)->ChestOff();
  }

 private:
  // ---- Hero
  void ShowExp() {
    const float target = Run().ExpRatio();
    if (expTween) expTween->Kill();
    if (m_imgExBar->fill >= target)
      m_imgExBar->fill = target;
    else
      expTween = &Tween::To({*m_imgExBar, "fill"}, target, 0.2f).SetClock(Tween::Real);
  }
  void ShowLevel() {
    m_tmpPlayerLevel->SetText(FormatText(Localization::GetString("UIExperienceBar:Lv"), Run().CurrentHeroLevel));
  }
  void OnClickPauseBtn() { Windows::Show("UIBattlePausePanel"); }

  // ---- Goals: open between two waves, folded during one
  void ShowTasks() {
    const StageStatus* stage = Stages().GetStageStatus(Run().StageInfo);
    m_goQuestLayer->SetActive(stage && !stage->StageTask.empty());
    if (!m_goQuestLayer->IsActive()) return;
    SetInBattle(false);
    float longest = 0;
    for (size_t i = 0; i < stage->StageTask.size(); i++) {
      auto* row = CreateWidget<UIWidgetStageTaskInBattle>(FormatText("safeTop/m_goQuestLayer/m_itemTask{0}", i + 1));
      if (!row) throw std::out_of_range("the layout has too few rows for the stage's goals");
      row->InitByData(Run().StageInfo.StageType, stage->StageTask[i]);
      longest = std::max(longest, row->TextWidth());
    }
    constexpr float StarAndMargin = 100;
    RectTransform& plate = m_btnMaskClick->GetRect();
    plate.SetSize({longest + StarAndMargin, plate.SizeDelta().y});
  }
  void SetInBattle(bool value) {
    isInBattle = value;
    if (auto* animator = m_goQuestLayer->Get<Animator>()) animator->SetBool("Show", !value);
  }
  void OnClickMaskClickBtn() {
    auto* animator = m_goQuestLayer->Get<Animator>();
    if (!isInBattle && animator) animator->SetBool("Show", !animator->GetBool("Show"));
  }

  // ---- Endless runs
  void ShowEndless() {
    const bool isEndless = BattleControl::Instance && BattleControl::Instance->CurStageType == StageType::Endless;
    floor = isEndless ? Tables::TbEndlessStageInfo.Get(LeaderboardData::GetStageConfigSeasonId(GameMode::ENDLESS),
                                                       Run().StageInfo.ChapterNo)
                      : nullptr;
    m_goEndless->SetActive(floor);
    if (!floor) return;
    maxStageTime = static_cast<float>(floor->TotalTime);
    for (Node* node : {&*m_itemBarChest1, &*m_itemBarChest2, &*m_itemBarChest3}) {
      RectTransform& place = RectTransform::Of(*node);
      const float left = maxStageTime - TimeOfChest(barChests.size());
      place.SetAt({Util::GameUtil::Remap(left, maxStageTime, 0, BarHalf, -BarHalf), place.At().y});
      barChests.push_back(CreateWidget<UIWidgetEndlessBarChest>(node));
    }
  }
  float TimeOfChest(size_t i) const {
    return i < floor->TimeConfig.size() ? static_cast<float>(floor->TimeConfig[i]) : maxStageTime;
  }

  static constexpr float BarHalf = 200;  // units from the middle of m_goBar to its ends
  bool isInBattle = false;
  Ref<Tween> expTween;
  const Config::EndlessStageInfo* floor = nullptr;  // null outside of the endless mode
  float maxStageTime = 0;                           // seconds
  int shownTime = -1;                               // hundredths of a second
  std::vector<UIWidgetEndlessBarChest*> barChests;  // null: its time is over
  Bound<Label> m_tmpPlayerLevel{this, "safeTop/levelBg/m_tmpPlayerLevel"};
  Bound<Image> m_imgExBar{this, "safeTop/Progressbar/m_imgExBar"};
  Bound<Button> m_btnPause{this, "safeTop/m_btnPause", &UIExperienceBar::OnClickPauseBtn};
  Bound<Image> m_imgHeroIcon{this, "safeTop/HeroHead/m_imgHeroIcon"};
  Bound<Node> m_goQuestLayer{this, "safeTop/m_goQuestLayer"};
  Bound<Node> m_itemTask1{this, "safeTop/m_goQuestLayer/m_itemTask1"};
  Bound<Node> m_itemTask2{this, "safeTop/m_goQuestLayer/m_itemTask2"};
  Bound<Node> m_itemTask3{this, "safeTop/m_goQuestLayer/m_itemTask3"};
  Bound<Button> m_btnMaskClick{this, "safeTop/m_goQuestLayer/m_btnMaskClick", &UIExperienceBar::OnClickMaskClickBtn};
  Bound<Node> m_goEndless{this, "safeTop/m_goEndless"};
  Bound<Image> m_imgEndlessTimeBar{this, "safeTop/m_goEndless/m_imgEndlessTimeBar"};
  Bound<Node> m_goBar{this, "safeTop/m_goEndless/m_goBar"};
  Bound<Node> m_itemBarChest1{this, "safeTop/m_goEndless/m_goBar/m_itemBarChest1"};
  Bound<Node> m_itemBarChest2{this, "safeTop/m_goEndless/m_goBar/m_itemBarChest2"};
  Bound<Node> m_itemBarChest3{this, "safeTop/m_goEndless/m_goBar/m_itemBarChest3"};
  Bound<Label> m_tmpEndlessTime{this, "safeTop/m_goEndless/m_tmpEndlessTime"};
};
REGISTER(Window, UIExperienceBar);
}  // namespace
