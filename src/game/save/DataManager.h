#pragma once
// Collects the data objects that changed in a frame and writes each once into the save document when the frame ends.
#include "game/save/GameDataBase.h"

namespace DataManager {
inline std::vector<Ref<GameDataBase>> pendingSaveData;  // each once, in the order in which they changed first
inline bool hasChanged = false;                         // anything, since the last OnRedDotRefresh

void AddToPendingSave(GameDataBase& data);
bool WritePending();  // into the document; false when there was nothing to write
void SaveNow();       // called at the end of the frame: the same, then writes the file on the worker thread
}  // namespace DataManager
