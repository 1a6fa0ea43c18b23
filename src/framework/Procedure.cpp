#include "framework/Procedure.h"

#include <algorithm>
#include <utility>

#include "base/Log.h"
#include "base/Time.h"

ProcedureMachine Procedures;

void ProcedureMachine::Restart(List list) {
  Shutdown();
  procedures = std::move(list);
  for (size_t i = 0; i < procedures.size(); i++) Guarded("procedure", [&] { procedures[i]->OnInit(*this); });
  if (!procedures.empty()) Enter(procedures.front().get());
}

void ProcedureMachine::Change(std::type_index to) {
  if (isLeaving) return Log::Error("A procedure cannot change to another one in its OnLeave");
  auto isWanted = [&](const std::unique_ptr<Procedure>& p) {
    const Procedure& procedure = *p;
    return std::type_index(typeid(procedure)) == to;
  };
  auto next = std::ranges::find_if(procedures, isWanted);
  if (next == procedures.end()) return Log::Error("There is no procedure {}", to.name());
  Procedure* entered = next->get();
  Leave(false);
  Enter(entered);
}

void ProcedureMachine::Enter(Procedure* next) {
  current = next;
  Guarded("procedure", [&] { next->OnEnter(*this); });
}

void ProcedureMachine::Leave(bool isShutdown) {
  if (!current) return;
  isLeaving = true;
  Guarded("procedure", [&] { current->OnLeave(*this, isShutdown); });
  isLeaving = false;
  std::exchange(current, nullptr)->ExpireRefs();
}

void ProcedureMachine::Update() {
  if (current) Guarded("procedure", [&] { current->OnUpdate(*this, Time.delta, Time.realDelta); });
}

void ProcedureMachine::Shutdown() {
  Leave(true);
  for (auto& procedure : procedures) Guarded("procedure", [&] { procedure->OnDestroy(*this); });
  std::ranges::move(procedures, std::back_inserter(retired));
  procedures.clear();
  data.clear();
}
