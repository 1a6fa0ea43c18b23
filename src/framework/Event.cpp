#include "framework/Event.h"

namespace {
std::vector<AnyEvent*>& All() {
  static auto* all = new std::vector<AnyEvent*>;  // events are global and may be destroyed last
  return *all;
}
}  // namespace

AnyEvent::AnyEvent() { All().push_back(this); }
AnyEvent::~AnyEvent() { std::erase(All(), this); }

void AnyEvent::ClearAll() {
  for (AnyEvent* event : All()) event->Clear();
}
