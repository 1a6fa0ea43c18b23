#pragma once
// The top-level states of the game (start-up steps, loading, hub, battle), one at a time. A procedure object lives
// until Restart or Shutdown and is entered and left many times; its tasks and its listeners end when it is left.
//
//   Procedures.Restart<OnLoadingProcedure, MainMapProcedure, BattleProcedure>();
//   Procedures.SetData("ProcedureNextSceneName", "Stage1");
//   Procedures.Change<OnLoadingProcedure>();
#include <any>
#include <map>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "base/Ref.h"

class ProcedureMachine;

class Procedure : public Referable {
 public:
  virtual void OnInit(ProcedureMachine&) {}
  virtual void OnEnter(ProcedureMachine&) {}
  virtual void OnUpdate(ProcedureMachine&, [[maybe_unused]] float elapsed, [[maybe_unused]] float realElapsed) {}
  virtual void OnLeave(ProcedureMachine&, [[maybe_unused]] bool isShutdown) {}
  virtual void OnDestroy(ProcedureMachine&) {}
};

class ProcedureMachine {
 public:
  // Leaves and destroys the old procedures, forgets their data and enters the first new one. All of it happens in the
  // call, which may come from an old procedure's own update: the old objects stay in memory until the frame ends.
  template <class... T>
  void Restart() {
    List list;
    (list.push_back(std::make_unique<T>()), ...);
    Restart(std::move(list));
  }
  // Leaves the current procedure and enters the other before it returns. Refused with an error in an OnLeave.
  template <class T>
  void Change() {
    Change(typeid(T));
  }
  void Change(std::type_index to);
  Procedure* Current() const { return current; }
  bool IsLeaving() const { return isLeaving; }

  // Named values that one procedure passes to the next, kept until replaced or removed. Texts are stored as
  // std::string, a procedure to enter later as std::type_index (typeid(T)).
  void SetData(const std::string& key, std::string text) { data[key] = std::move(text); }
  void SetData(const std::string& key, const char* text) { data[key] = std::string(text); }
  template <class T>
  void SetData(const std::string& key, T value) {
    data[key] = std::move(value);
  }
  template <class T>
  const T* GetData(const std::string& key) const {  // null when there is none, or one of another type
    auto found = data.find(key);
    return found == data.end() ? nullptr : std::any_cast<T>(&found->second);
  }
  void RemoveData(const std::string& key) { data.erase(key); }

  // For the frame loop.
  void Update();
  void FreeRetired() { retired.clear(); }
  void Shutdown();

 private:
  using List = std::vector<std::unique_ptr<Procedure>>;
  void Restart(List list);
  void Enter(Procedure* next);
  void Leave(bool isShutdown);

  List procedures, retired;
  std::map<std::string, std::any> data;
  Procedure* current = nullptr;
  bool isLeaving = false;
};
extern ProcedureMachine Procedures;
