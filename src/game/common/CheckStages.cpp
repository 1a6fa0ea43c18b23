#include "game/common/CheckStages.h"

#include <fmt/format.h>

#include <set>

#include "engine/Content.h"
#include "engine/Node.h"
#include "game/common/GameConstant.h"
#include "game/common/StageInfo.h"
#include "game/config/Activity.h"
#include "game/config/Endless.h"
#include "game/config/SecretRealm.h"
#include "game/config/Stage.h"
#include "game/config/StageType.h"
#include "game/config/Wave.h"

namespace {
using Fail = std::function<void(const std::string&)>;
using namespace Tables;

std::string NameOf(const Config::StageData& stage) {
  return fmt::format("stage {}-{} {}", stage.Chapter, stage.Id, WriteText(stage.StageType));
}

void CheckRow(const Config::StageData& stage, const Fail& fail) {
  if (stage.WaveInfo_Ref && stage.WaveDetail_Ref &&
      stage.WaveInfo_Ref->Wave.size() != stage.WaveDetail_Ref->Wave.size())
    fail(NameOf(stage) + " has different numbers of waves in wavedetaildata and waveinfo");
  if (stage.Chapter >= TowerStage.ChapterNo) return;
  if (stage.Id && stage.StageTask.size() != 3) fail(NameOf(stage) + " needs 3 goals in StageTask");
  if (stage.StageType == StageType::Bonus && !TbSecretStageInfo.GetOrDefault(stage.Chapter))
    fail(NameOf(stage) + ": its chapter has no row in secretstageinfo");
  if (stage.StageType != StageType::Bonus && !TbChapterInfo.GetOrDefault(stage.Chapter))
    fail(NameOf(stage) + ": its chapter has no row in chapterinfo");
}

// A first win opens the next stage, and the next difficulty.
void CheckWay(const Config::StageData& stage, const Fail& fail) {
  if (stage.StageType != StageType::Normal || !stage.Id) return;
  for (StageType next : {StageType::Middle, StageType::Hard})
    if (!TbStageData.Get(stage.Chapter, stage.Id, next)) fail(NameOf(stage) + " has no row for " + WriteText(next));
  if (stage.Id > 1 && !TbStageData.Get(stage.Chapter, stage.Id - 1, StageType::Normal))
    fail(NameOf(stage) + " would never open: there is no stage before it");
}

void CheckRows(const Fail& fail) {
  for (const Config::StageData& stage : TbStageData.DataList()) {
    CheckRow(stage, fail);
    CheckWay(stage, fail);
  }
  for (const Config::EndlessStageInfo& floor : TbEndlessStageInfo.DataList())
    if (floor.TimeConfig.size() != 3) fail(fmt::format("floor {} needs 3 entries in TimeConfig", floor.Floor));
}

// Where waves land and buildings stand from the beginning: scenes and the names of places in them.
using Places = std::set<std::pair<std::string, std::string>>;

void AddWaves(const std::string& scene, const Config::WaveDetailData* waves, Places& places) {
  if (!waves) return;
  for (const Config::WaveDetail& wave : waves->Wave)
    for (const Config::SpawnOnceBean& group : wave.WaveData) places.emplace(scene, group.BornPoint);
}
void AddBuildings(const std::string& scene, const auto* built, Places& places) {
  if (!built) return;
  for (const Config::PreBuildingBean& building : built->PreData) places.emplace(scene, building.PlaceHolderName);
}

// A stage without a place on the island can never be entered, and blocks the way to those after it.
void CheckIsland(const Fail& fail, const std::string& scene, bool isWhole) {
  const Node* island = Content::Has(scene) ? Content::FindScene(scene) : nullptr;
  if (!island) return;
  std::set<std::pair<int, int>> places;
  for (const Component* place : island->GetAllInChildren<Component>()) {
    auto number = [&](const char* field) {
      return *static_cast<const int*>(FindField(*place->Class().type, field)->In(place));
    };
    if (place->Class().name == "MainMapBattlePoint") places.emplace(number("chapter"), number("level"));
  }
  for (const Config::StageData& stage : TbStageData.DataList())
    if (stage.StageType == StageType::Normal && stage.Id && (isWhole || stage.Chapter == 1) &&
        !places.erase({stage.Chapter, stage.Id}))
      fail(fmt::format("{}.tree: stage {}-{} needs a HubStagePoint", scene, stage.Chapter, stage.Id));
  for (const auto& [chapter, level] : places)
    fail(fmt::format("{}.tree: there is no stage {}-{} for its HubStagePoint", scene, chapter, level));
}
void CheckIslands(const Fail& fail) {
  CheckIsland(fail, GameConstant::SceneMainMap, true);
  CheckIsland(fail, GameConstant::SceneMainMapFirst, false);  // until chapter 1 is won
}

void CheckPlaces(const Fail& fail) {
  Places places;
  for (const Config::StageData& stage : TbStageData.DataList()) {
    AddWaves(stage.StageSceneName, stage.WaveDetail_Ref, places);
    AddBuildings(stage.StageSceneName, TbStagePreGeneration.GetOrDefault(stage.WaveInfo), places);
  }
  for (const auto& evening : TbActivityStageDetail.DataList())
    AddWaves(evening.StageSceneName, evening.WaveDetail_Ref, places);
  for (const auto& bed : TbSecretStageDifficulty.DataList())
    if (const auto* stage = TbStageData.Get(bed.Chapter, 0, StageType::Bonus))
      AddWaves(stage->StageSceneName, bed.WaveDetail_Ref, places);
  for (const Config::EndlessStageInfo& floor : TbEndlessStageInfo.DataList())
    AddBuildings(floor.StageSceneName, floor.PreGenBuilding_Ref, places);
  for (const auto& [scene, name] : places) {
    const Node* nodes = Content::Has(scene) ? Content::FindScene(scene) : nullptr;
    if (nodes && !nodes->Find("LevelDesign/" + name))
      fail(
          fmt::format("{}.tree: there is no place '{}' below LevelDesign, but waves or buildings use it", scene, name));
  }
}
}  // namespace

void CheckStages(const Fail& fail) {
  CheckRows(fail);
  CheckPlaces(fail);
  CheckIslands(fail);
}
