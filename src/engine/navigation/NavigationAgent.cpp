#include "engine/navigation/NavigationAgent.h"

#include "engine/navigation/Navigation.h"

NavigationAgent::NavigationAgent(Navigation& navigation) : navigation(navigation) {
  auto& all = navigation.agents;
  id = static_cast<int>(std::find(all.begin(), all.end(), nullptr) - all.begin());
  if (id == static_cast<int>(all.size())) all.push_back(nullptr);
  all[id] = this;
}

NavigationAgent::~NavigationAgent() {
  SetEnabled(false);
  navigation.agents[id] = nullptr;
}

void NavigationAgent::SetEnabled(bool enabled) {
  if (isEnabled == enabled) return;
  isEnabled = enabled;
  hasDestination = false;
  status = PathStatus::Complete;
  if (!enabled) navigation.Forget(*this);
  Place(position);
}

bool NavigationAgent::IsPathStale() const {
  return hasDestination && wasDestinationFree && !navigation.ground.IsWalkable(destination);
}

void NavigationAgent::Place(Vec3 to) {
  position = to;
  velocity = walk = heading = {};
  mustDecide = true;
  groundVersion = -1;
  navigation.UpdateGrid(*this);
}

void NavigationAgent::Move(Vec3 offset) {
  if (!isEnabled) return;
  position = navigation.ground.Walk(position, offset);
  navigation.UpdateGrid(*this);
}

void NavigationAgent::SetDestination(Vec3 point) {
  if (!isEnabled) return;
  destination = point;
  hasDestination = true;
  hasArrived = false;
  wasDestinationFree = navigation.ground.IsWalkable(point);
  navigation.ChooseTarget(*this);
  corner = target;
}
