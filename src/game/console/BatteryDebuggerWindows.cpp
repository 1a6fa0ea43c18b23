// What the game costs the battery, and the switches that change it while it runs.
#include <imgui.h>

#include "base/Time.h"
#include "engine/visual/Quality.h"
#include "framework/DebugConsole.h"
#include "game/common/GameStart.h"
#include "game/common/QualitySettingHelper.h"
#include "game/console/Power.h"

namespace {
class BatteryDebuggerWindows : public DebugPage {
 public:
  void Update(float, float) override {
    if (Time.game - t <= SecondsBetweenReadings) return;
    t = Time.game;
    e = power.electricity();
  }

  void Draw() override {
    ImGui::TextUnformatted("Battery Information");
    Row("电池总容量", fmt::format("{}毫安", power.capacity));
    Row("电压", fmt::format("{}伏", power.voltage));
    Row("电流", fmt::format("{}毫安", e));
    Row("功率", fmt::format("{}", ToInt(e * power.voltage)));
    Row("满电量能玩", fmt::format("{:.2f}小时", static_cast<float>(power.capacity) / e));
    ImGui::Separator();
    for (const int rate : {30, 60, 90, 120}) {
      if (ImGui::Button(fmt::format("FPS{}", rate).c_str(), {0, ButtonHeight})) PictureQuality.frameRate = rate;
      ImGui::SameLine();
    }
    ImGui::NewLine();
    ImGui::Separator();
    ImGui::TextUnformatted("分辨率缩放");
    float scale = QualitySettingHelper::GetRenderScale();
    // What follows ### is the slider's id. If the id changed with the number, the slider could not be dragged.
    const std::string label = fmt::format("RenderScale:{}###RenderScale", scale);
    if (ImGui::SliderFloat(label.c_str(), &scale, 0, 1))
      QualitySettingHelper::SetRenderScale(std::max(scale, SmallestScale));
    ImGui::Separator();
    ImGui::TextUnformatted("Quality Control");
    for (const auto level : {QualityLevel::High, QualityLevel::Medium, QualityLevel::Low, QualityLevel::VeryLow})
      if (ImGui::Button(fmt::format("Set Quality: {}", EnumName(level)).c_str(), {0, ButtonHeight}))
        QualitySettingHelper::SetQualityLevel(level);
  }

 private:
  static constexpr double SecondsBetweenReadings = 2;
  static constexpr float TitleWidth = 240, ButtonHeight = 30;
  static constexpr float SmallestScale = 0.1f;  // a picture without pixels cannot be drawn

  static void Row(const char* title, const std::string& value) {
    ImGui::TextUnformatted(title);
    ImGui::SameLine(TitleWidth);
    ImGui::TextUnformatted(value.c_str());
  }

  Power power;
  float e = 0;   // milliamperes at the last reading
  double t = 0;  // game time of it
};

const bool startsWithGame = GameStart::Join(GameStart::DeveloperPages, [] {
  DebugConsole::RegisterPage("Profiler/Battery", std::make_unique<BatteryDebuggerWindows>());
});
}  // namespace
