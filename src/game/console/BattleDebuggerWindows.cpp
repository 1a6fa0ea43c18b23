#include "game/console/BattleDebuggerWindows.h"

#include <imgui.h>

#include <utility>

#include "framework/Windows.h"
#include "game/battle/contracts/ContractController.h"
#include "game/battle/stage/BattleControl.h"
#include "game/battle/stage/BattleRunData.h"
#include "ui/Keyboard.h"

namespace {
void GainLevel() {
  if (Run().NeedExp == BattleRunData::NoMoreLevels) return;
  Run().AddHeroExp(Run().NeedExp - Run().HeroExp);
  DebugConsole::SetFullWindow(false);  // it would cover the cards
}

void Win() {
  constexpr int Egg = 24400110, Screws = 1000001, LastResource = 1000007;
  Run().LootItemIdList.push_back(Egg);
  for (int resource = Screws; resource <= LastResource; resource++)
    Run().AddLootResId(resource, resource == Screws ? 500 : 50);
  BattleControl::Instance->BattleWin();
  DebugConsole::SetFullWindow(false);
}

void Lose() {
  BattleControl::Instance->BattleLose();
  DebugConsole::SetFullWindow(false);
}

// Enough of each for any contract.
void AddElements() {
  using enum ElementType;
  std::vector<ElementType> elements;
  for (const auto& [element, count] : {std::pair{Fire, 5}, {Water, 5}, {Knife, 5}, {Thunder, 4}, {Wind, 5}})
    elements.insert(elements.end(), static_cast<size_t>(count), element);
  BattleControl::Instance->ContractController->AddElements(elements);
}

struct Key {
  const char* name;
  void (*press)();
  bool isDown = false;
};
Key keys[] = {{"K", [] { BattleControl::Instance->TestSpawnAllEnemyAndKill(); }},
              {"T", [] { Run().StageTrapCoolDownReduce = 0.95f; }},
              {"S", AddElements},
              {"Q", [] { Windows::Show("UIContractCardChoose"); }}};
}  // namespace

BattleDebuggerWindows::BattleDebuggerWindows() {
  buttons = {{"加钱100", [] { Run().AddGold(100); }},
             {"加经验100", [] { Run().AddHeroExp(100); }},
             {"加1级", GainLevel},
             {"波次完成", [] { BattleControl::Instance->EndWave(); }},
             {"关卡胜利", Win},
             {"关卡失败", Lose},
             {"关卡保存", [] {}}};  // not implemented
}

void BattleDebuggerWindows::Draw() {
  ImGui::TextUnformatted("Environment Information");
  ButtonPage::Draw();
  ImGui::Separator();
  ImGui::TextUnformatted("已选元素");
  for (int i = 1; i < static_cast<int>(ElementType::All); i++) {
    const auto element = static_cast<ElementType>(i);
    const int count = ContractController::Instance ? ContractController::Instance->GetElementCount(element) : 0;
    if (count == 0) continue;
    ImGui::Text("%s: %d", std::string(EnumName(element)).c_str(), count);
    ImGui::SameLine();
  }
  ImGui::NewLine();
  ImGui::Separator();
  ImGui::TextUnformatted(
      "测试快捷键\n"
      "1，一键杀人。键盘一个快捷键 K 杀死当前场景上的所有敌人。\n"
      "2，关卡陷阱。键盘一个快捷键 T 不考虑冷却，直接使用关卡陷阱。\n"
      "3，一键元素。键盘一个快捷键 S 每个元素，增加5点。\n"
      "4，一键契约。键盘一个快捷键 Q 弹出契约选择页面。");
}

void BattleDebuggerWindows::ReadKeys() {
  if (!DebugConsole::IsVisible() || !BattleControl::Instance) return;
  for (Key& key : keys) {
    const bool wasDown = std::exchange(key.isDown, Keyboard::IsDown(key.name));
    if (key.isDown && !wasDown) key.press();
  }
}
