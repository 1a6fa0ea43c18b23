#pragma once
// One saved area of the player's profile: the bag, the stages, the tasks. Game code changes an object in memory and
// calls SaveData; DataManager writes it once, at the end of the frame, under its key into the save document.
//
// player/SaveFormat.cpp lists the saved fields, the `Saved` list of a class the names that differ. Everything else that
// an object holds is working state and starts anew with every load.
#include <string>

#include "base/Record.h"

class GameDataBase : public Referable {
 public:
  std::string DataKey;  // its key in the save document; an object without one is never written

  // Reads the object from its member, or gives it its first defaults when there is none. Fields that cannot be read
  // keep their defaults; the member is then copied beside the save file before it is overwritten.
  template <class T>
  static void LoadData(T& data, const std::string& key) {
    data.Load(TypeOf<T>(), key);
  }

  virtual void SaveData();    // at the end of the frame, however often it is called
  virtual void Clear();       // removes its member from the document
  virtual void InitData() {}  // first defaults of a new profile
  void SaveDataReal();        // at once, into the document
  void Detach();              // ends its references and tasks; later changes no longer reach the document

  RECORD_DECLARE()

 private:
  void Load(const Type& type, const std::string& key);
  const Type* type = nullptr;
};
