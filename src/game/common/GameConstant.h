#pragma once
// Names that subsystems share.
#include "engine/Layer.h"

namespace GameConstant {
inline constexpr char SceneMainMapFirst[] = "MainMapFirst";  // the hub while chapter 1 is not finished
inline constexpr char SceneMainMap[] = "MainMap";

// What one procedure hands to the next (Procedures.SetData).
inline constexpr char ProcedureNextSceneName[] = "ProcedureNextSceneName";      // std::string
inline constexpr char ProcedureNextProcedure[] = "ProcedureNextProcedure";      // std::type_index
inline constexpr char DataChooseStageInfo[] = "DataChooseStageInfo";            // StageInfo
inline constexpr char DataChooseDifficulty[] = "DataChooseDifficulty";          // int, of the secret realm
inline constexpr char DataChooseStar[] = "DataChooseStar";                      // int, of the secret realm
inline constexpr char DataChooseFloor[] = "DataChooseFloor";                    // int, of the endless mode
inline constexpr char DataGuideReportStageInfo[] = "DataGuideReportStageInfo";  // StageInfo

// Groups of the entity module.
namespace EntityGroup {
inline constexpr char Default[] = "Default";
inline constexpr char Indicator[] = "Indicator";
inline constexpr char HpBar[] = "HpBar";
inline constexpr char Loot[] = "Loot";
}  // namespace EntityGroup

// Numbers of layers; MaskOf(...) makes the masks of physics queries.
namespace LayerMask {
inline constexpr int Targetable = static_cast<int>(Layer::targetable);
inline constexpr int Ground = static_cast<int>(Layer::ground);
inline constexpr int Wall = static_cast<int>(Layer::wall);
}  // namespace LayerMask
}  // namespace GameConstant
