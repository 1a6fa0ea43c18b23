#include "game/console/MainMapDebuggerWindows.h"

#include <imgui.h>
#include <imgui_stdlib.h>

#include <charconv>

#include "framework/Windows.h"
#include "game/common/CloudBackend.h"
#include "game/common/GameEvents.h"
#include "game/common/GameStart.h"
#include "game/config/Item.h"
#include "game/config/ResType.h"
#include "game/online/TapSDKManager.h"
#include "game/player/BagData.h"
#include "game/player/GachaSystemData.h"
#include "game/player/GameData.h"
#include "game/player/GameTutorialData.h"
#include "game/player/ResData.h"
#include "game/player/SkinData.h"
#include "game/player/StageData.h"
#include "game/save/GameSaveStore.h"
#include "game/screens/store/UISmallGiftPanel.h"

namespace {
using Amounts = std::vector<std::pair<ResType, int>>;
using enum ResType;
const Amounts Everything = {{Screw, 10000},
                            {Gene, 1000},
                            {LockStone, 1000},
                            {RainbowLotteryTicket, 1000},
                            {GotchaCoin, 1000},
                            {Soul, 100000},
                            {Mithril, 200},
                            {Hammer, 2000},
                            {WeaponUpgrade, 120000},
                            {NecklaceUpgrade, 120000},
                            {RingUpgrade, 120000},
                            {BreakThrough1, 12000},
                            {BreakThrough2, 12000},
                            {BreakThrough3, 12000},
                            {BreakThrough4, 12000},
                            {BreakThrough5, 12000},
                            {Energy, 1000},
                            {ExpBattlePass, 10000},
                            {ResetCoin, 1000},
                            {EndlessTicket, 50},
                            {TowerTicket, 50},
                            {EndlessGotchaCoin, 20000},
                            {EndlessExchangeCoin, 20000},
                            {TowerExchangeCoin, 20000}};
const Amounts ForStreamers = {
    {Screw, 10000},       {Gene, 5000},        {LockStone, 200},       {GotchaCoin, 30000},
    {Mithril, 200},       {Hammer, 2000},      {WeaponUpgrade, 20000}, {NecklaceUpgrade, 20000},
    {RingUpgrade, 20000}, {BreakThrough1, 50}, {BreakThrough2, 50},    {BreakThrough3, 50}};

void Add(const Amounts& amounts) {
  for (const auto& [type, amount] : amounts) Resources().AddRes(type, amount);
}

void MakeEquipment(int itemId) {
  if (Tables::TbItemBaseInfo.GetOrDefault(itemId))
    Bag().CreateEquipByItemId(itemId, ItemSource::Loot);
  else
    Log::Error("There is no item {}", itemId);
}

int ReadNumber(const std::string& text) {  // 0 when it is none
  const char* end = text.data() + text.size();
  int number = 0;
  return std::from_chars(text.data(), end, number).ptr == end ? number : 0;
}

// Also empties the nests.
void HatchAllEggs() {
  for (PetData* egg : Bag().GetAllEggList(SortType::Rank)) egg->IsEgg = egg->IsHatching = false;
  for (auto& [number, nest] : Bag().nestDataDict)
    if (std::exchange(nest.eggId, 0)) OnNestStatusChange.Send(number);
  Bag().SaveData();
}

// The game restarts with a new player. The old profile is released first, or it would be saved once more.
void ClearSave() {
  GameStart::Starts[GameStart::Procedures]();
  GameData::Release();
  GameSaveStore::Clear();
  GameSaveStore::SaveImmediate();
  Cloud.ForceSaveToCloud();
}

std::function<void()> Fight(StageType activity) {
  return [=] { IMainMapLogicEvent::GotoActivityBattle.Send(StageInfo{99, 1, activity}); };
}
std::function<void()> Open(const char* window) {
  return [=] { Windows::Show(window); };
}
}  // namespace

MainMapDebuggerWindows::MainMapDebuggerWindows() {
  const std::vector<int> ranks = {1, 2, 3, 4, 5, 6, 7};
  buttons = {
      {"根据池子制造装备", [=, this] { MakeEquipment(BagData::ChooseEquipByDropPool(poolName, ranks, {})); },
       [this] { ImGui::InputText("##pool", &poolName); }},
      {"根据装备Id制造装备", [this] { MakeEquipment(ReadNumber(equipItemId)); },
       [this] { ImGui::InputText("##item", &equipItemId); }},
      {"添加资源", [] { Add(Everything); }},
      {"添加资源2-For主播", [] { Add(ForStreamers); }},
      {"完成全部关卡",
       [] {
         Stages().TestFinishAllStage();
         Tutorial().TestFinishAll();
       }},
      {"完成无尽关卡", [] { Stages().TestFinishAllEndless(); }},
      {"计算资源掉落", [this] { CalculateResDrop(Chosen()); },
       [this] {
         ImGui::InputInt("##chapter", &_chapterNo);
         ImGui::InputInt("##stage", &_stageNo);
         ImGui::Combo("##type", &_stageType, "None\0Normal\0Middle\0Hard\0Export\0Endless\0Bonus\0");
       }},
      {"计算全部装备掉落", [this] { CalculateAllDropEquip(); }},
      {"计算装备掉落", [this] { CalculateDropEquip(Chosen()); }},
      {"计算关卡敌人数据", [this] { CalculateStageEnemyData(Chosen()); }},
      {"显示所有卡牌描述", ShowAllCardInfo},
      {"显示所有词条描述", ShowAllAffixInfo},
      {"测试抽1次卡", [] { Gacha().DrawOnce("pool_gacha_start"); }},
      {"进入InfiniteBullet", Fight(StageType::Activity_InfiniteBullet)},
      {"进入CastleDefense", Fight(StageType::Activity_CastleDefense)},
      {"进入NoEscape", Fight(StageType::Activity_NoEscape)},
      {"进入JumpJoy", Fight(StageType::Activity_JumpJoy)},
      {"Endless", Open("UIEndlessLevelChoosePanel")},
      {"Tower", [] { IMainMapLogicEvent::GotoTowerBattle.Send(); }},
      {"清空存档", ClearSave},
      {"孵化所有宠物蛋", HatchAllEggs},
      {"皮肤界面", Open("UISkinChoosePanel")},
      {"解锁所有皮肤", [] { Skins().UnlockAllSkin(); }},
      {"章节礼包小界面", UISmallGiftPanel::ShowChapterPackage},
      {"开服礼包", Open("UIOpeningGiftPackPanel")},
      {"评价", [] { TapSDKManager::Instance().TaptapRate(); }},
      {"Moment", [] { TapSDKManager::Instance().ShowMoment(); }},
  };
}

void MainMapDebuggerWindows::Draw() {
  ImGui::TextUnformatted("Environment Information");
  ButtonPage::Draw();
}
