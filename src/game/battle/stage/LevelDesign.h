#pragma once
// The places of a stage scene: where enemies land, where the camp stands, what can be built where. Each is a marker
// below the node "LevelDesign"; waves and pre-built buildings call it by its node's name.
#include "engine/Component.h"
#include "game/config/BattleEnums.h"

class BuildHolder : public Component {
 public:
  PlaceHolderType placeHolderType = PlaceHolderType::None;
  std::string buildingName;        // of a stage trap; "": the one that the stage's row names
  int showLevel = 0;               // the camp level that opens the place
  std::string customTemplateName;  // the object to show in place of the building's own
  Ref<Node> parentHolder;          // another place that this one moves with
  bool CanBeTarget = true;         // enemies attack what stands there
  bool CanBuild = true;            // by the player
  RECORD(BuildHolder, placeHolderType, buildingName, showLevel, customTemplateName, parentHolder, CanBeTarget, CanBuild)

  void Started() override;
};

class LevelDesign : public Component {
 public:
  BuildHolder* GetHolder(std::string_view name) const;  // null when there is none
  void CreatePlaceHolder() const;                       // a build slot for each of them
  float Front() const;                                  // z of the one nearest to the viewer

  void Created() override;

 private:
  std::vector<Ref<BuildHolder>> holders;  // in the order of the scene
};
