#include "engine/navigation/Navigation.h"

#include <utility>

#include "base/Prefetch.h"
#include "engine/navigation/Avoidance.h"

namespace {
constexpr int DecisionSteps = 4;   // steps between two decisions of one agent; more is cheaper and makes crowds clumsy
constexpr int LooksForCorner = 4;  // decisions between two looks at the way, unless a corner is near
constexpr float NearCorner = 1;    // metres
constexpr int MostWork = 3000;     // cells a step for all flow fields together: about half a millisecond
constexpr int MostFlowFields = 32;
constexpr float Acceleration = 8, Braking = 30;  // metres per second, each second
constexpr float Arrived = 0.1f;                  // metres to the destination that count as none
constexpr float StartAgain = 0.3f;               // metres to be pushed away before it walks back
// After Patience seconds without progress an agent stands for Rest seconds, instead of trembling in the crowd.
constexpr float Patience = 0.4f, Rest = 0.8f;
constexpr float Crawl = 0.25f;        // part of its speed that counts as progress
constexpr float FarthestGround = 50;  // metres in which it looks for a reachable point when there is no way

Vec3 Approach(Vec3 from, Vec3 to, float most) {
  Vec3 change = to - from;
  float length = change.Length();
  return length <= most ? to : from + change * (most / length);
}

float GroundDistance(Vec3 a, Vec3 b) { return (a - b).OnGround().Length(); }
}  // namespace

void Navigation::Step(float seconds) {
  step++;
  work = MostWork;
  for (size_t i = 0; i < agents.size(); i++) {
    Prefetch(agents, i);
    NavigationAgent* agent = agents[i];
    if (!agent || !agent->isEnabled) continue;
    if (agent->mustDecide || (agent->id + step) % DecisionSteps == 0) Decide(*agent);
    Advance(*agent, seconds);
  }
}

void Navigation::UpdateGrid(NavigationAgent& agent) {
  places.resize(agents.size());
  places[static_cast<size_t>(agent.id)] = agent.position;
  ColliderGrid::Place place;
  if (agent.isEnabled) place = grid.PlaceOf(agent.position, 0);
  if (place == agent.place) return;
  if (agent.place.level >= 0) grid.Remove(agent.id, agent.place);
  if (place.level >= 0) grid.Add(agent.id, place);
  agent.place = place;
}

// Neighbours are always enabled agents.
void Navigation::Forget(NavigationAgent& gone) {
  gone.neighbourCount = 0;
  for (NavigationAgent* agent : agents) {
    if (!agent) continue;
    int* end = agent->neighbours + agent->neighbourCount;
    agent->neighbourCount = static_cast<int>(std::remove(agent->neighbours, end, gone.id) - agent->neighbours);
  }
}

void Navigation::ChooseTarget(NavigationAgent& agent) {
  agent.groundVersion = ground.Version();
  agent.mustDecide = true;
  int region = ground.RegionOf(Footing(agent));
  std::optional<Vec3> nearest = ground.Nearest(agent.destination, FarthestGround);
  bool isReachable = nearest && ground.RegionOf(*nearest) == region;
  agent.status = isReachable ? PathStatus::Complete : PathStatus::Partial;
  if (!isReachable) nearest = ground.Nearest(agent.destination, FarthestGround, region);
  agent.target = nearest.value_or(agent.position);
}

void Navigation::Decide(NavigationAgent& agent) {
  FindNeighbours(agent);
  if (agent.hasDestination && agent.groundVersion != ground.Version()) ChooseTarget(agent);
  bool isFresh = std::exchange(agent.mustDecide, false);
  if (!agent.hasDestination) return;
  agent.hasArrived |= IsPlaceTaken(agent);
  if (agent.isStopped || agent.hasArrived) return;
  bool isNear = GroundDistance(agent.position, agent.corner) < NearCorner;
  if (isFresh || isNear || (agent.id + step / DecisionSteps) % LooksForCorner == 0) FindCorner(agent);
  ChooseHeading(agent);
}

void Navigation::FindCorner(NavigationAgent& agent) {
  if (ground.IsFree(agent.position, agent.target)) {
    agent.corner = agent.target;
    return;
  }
  int cell = ground.CellOf(Footing(agent));
  const FlowField* field = FindFlowField(cell, agent.target, GroundDistance(agent.position, agent.target));
  agent.mustDecide = !field;
  if (!field) return;  // until then it goes on as before
  int corner = field->NextCorner(cell), next = field->NextCorner(corner);
  agent.corner = ground.Center(ground.IsFree(agent.position, ground.Center(next)) ? next : corner);
}

// From afar a way that leads near the target will do; the last metres need their own, which is short. While that is
// being found, any way that is known from this cell is better than none.
const FlowField* Navigation::FindFlowField(int cell, Vec3 target, float distance) {
  constexpr float Deviation = 0.5f;  // of the distance
  SharedFlowField* field = NearestFlowField(target, distance * Deviation, -1);
  if (!field) field = &AddFlowField(target);
  field->lastUse = step;
  if (field->flow.Reach(cell, work)) return &field->flow;
  field = NearestFlowField(target, FarthestGround, cell);
  return field ? &field->flow : nullptr;
}

// The flow field whose goal is nearest to the target; only among those that have reached the cell, when one is given.
Navigation::SharedFlowField* Navigation::NearestFlowField(Vec3 target, float within, int cell) {
  SharedFlowField* best = nullptr;
  for (auto& field : flowFields) {
    if (field->groundVersion != ground.Version() || (cell >= 0 && !field->flow.IsReached(cell))) continue;
    float away = GroundDistance(field->goal, target);
    if (away < within) {
      within = away;
      best = field.get();
    }
  }
  return best;
}

Navigation::SharedFlowField& Navigation::AddFlowField(Vec3 target) {
  if (flowFields.size() < MostFlowFields) flowFields.push_back(std::make_unique<SharedFlowField>());
  SharedFlowField& field = **std::ranges::min_element(flowFields, {}, [](auto& w) { return w->lastUse; });
  int cell = ground.CellOf(target);
  field.flow.Begin(ground, cell);
  field.goal = ground.Center(cell);
  field.groundVersion = ground.Version();
  return field;
}

// The nearest few, nearest first.
void Navigation::FindNeighbours(NavigationAgent& agent) {
  constexpr float Sight = 0.6f, Largest = 1;  // seconds of its own walk; metres, radius of most others
  constexpr float Crowded = 1.25f;            // metres in which there are enough of them in a crowd
  float distances[NavigationAgent::MostNeighbours];
  int& count = agent.neighbourCount;
  const float farthest = agent.radius + Largest + (agent.hasArrived ? 0 : Sight * agent.speed);
  for (float reach : {std::min(Crowded, farthest), farthest}) {
    float nearer = reach * reach;
    count = 0;
    grid.ForEachNear(agent.position, agent.position, reach, [&](int id) {
      float distance = (places[id] - agent.position).SquaredLength();
      if (id == agent.id || distance >= nearer) return;
      int at = count < NavigationAgent::MostNeighbours ? count++ : count - 1;
      for (; at > 0 && distances[at - 1] > distance; at--) {
        distances[at] = distances[at - 1];
        agent.neighbours[at] = agent.neighbours[at - 1];
      }
      distances[at] = distance;
      agent.neighbours[at] = id;
      if (count == NavigationAgent::MostNeighbours) nearer = distances[count - 1];
    });
    if (count == NavigationAgent::MostNeighbours) return;
  }
}

void Navigation::ChooseHeading(NavigationAgent& agent) {
  Vec3 wanted = (agent.corner - agent.position).OnGround().Normalized() * agent.speed;
  agent.heading = wanted;
  if (agent.avoidanceQuality == 0 || wanted == Vec3{}) return;
  MovingObstacle obstacles[NavigationAgent::MostNeighbours];
  int count = 0;
  for (int id : std::span(agent.neighbours, agent.neighbourCount)) {
    const NavigationAgent& other = *agents[id];
    bool givesWay = other.Stands() || other.avoidancePriority <= agent.avoidancePriority;
    if (!givesWay) continue;
    obstacles[count++] = {(other.position - agent.position).OnGround(), other.velocity, agent.radius + other.radius};
  }
  agent.heading =
      AvoidOthers(ground, agent.position, wanted, agent.walk, agent.avoidanceQuality, {obstacles, obstacles + count});
}

// Another agent stands on its target, and it has come up to that agent.
bool Navigation::IsPlaceTaken(const NavigationAgent& agent) const {
  for (int id : std::span(agent.neighbours, agent.neighbourCount)) {
    const NavigationAgent& other = *agents[id];
    float room = agent.radius + other.radius;
    if (other.Stands() && GroundDistance(other.position, agent.target) < room &&
        GroundDistance(other.position, agent.position) < room + Arrived)
      return true;
  }
  return false;
}

void Navigation::Advance(NavigationAgent& agent, float seconds) {
  float left = GroundDistance(agent.position, agent.target), enough = std::max(agent.stoppingDistance, Arrived);
  if (left <= enough) agent.hasArrived = true;
  if (left > enough + StartAgain && agent.hasArrived && !IsPlaceTaken(agent)) agent.hasArrived = false;
  bool walks = agent.hasDestination && !agent.isStopped && !agent.hasArrived && !IsStuck(agent, seconds);
  Vec3 wanted;
  if (walks)
    wanted = agent.heading * std::min(1.f, (left - enough + Arrived) / (agent.speed * DecisionSteps * seconds));
  agent.walk = Approach(agent.walk, wanted, (walks ? Acceleration : Braking) * seconds);
  TurnTowardsWalk(agent, seconds);
  Vec3 before = agent.position;
  agent.position = ground.Walk(before, (agent.walk + Pressure(agent)) * seconds);
  agent.velocity = agent.Stands() ? Vec3{} : (agent.position - before).OnGround() / seconds;
  // Wedged between two edges: it jumps to the middle of the nearest walkable cell.
  if (agent.stuckTime > Patience && !ground.IsWalkable(before)) agent.position = ground.Center(ground.CellOf(before));
  UpdateGrid(agent);
}

bool Navigation::IsStuck(NavigationAgent& agent, float seconds) {
  bool comesForward = agent.velocity.Length() >= Crawl * agent.speed;  // also at speed 0: a stunned agent is in no jam
  agent.stuckTime = comesForward || agent.stuckTime > Patience + Rest ? 0 : agent.stuckTime + seconds;
  return agent.stuckTime > Patience;
}

// How fast others that overlap it push it away. A standing agent yields little, so that walkers flow round fighters.
Vec3 Navigation::Pressure(const NavigationAgent& agent) const {
  constexpr float Softness = 0.1f;  // seconds; shorter makes crowds tremble
  Vec3 sum;
  for (int id : std::span(agent.neighbours, agent.neighbourCount)) {
    const NavigationAgent& other = *agents[id];
    Vec3 away = (agent.position - other.position).OnGround();
    float room = agent.radius + other.radius, squared = away.SquaredLength();
    if (squared >= room * room) continue;
    float distance = std::sqrt(squared), share = agent.Stands() == other.Stands() ? 0.5f : agent.Stands() ? 0.1f : 0.9f;
    Vec3 out = distance > 1e-3f ? away / distance : Vec3{agent.id < id ? 1.f : -1.f, 0, 0};
    sum += out * ((room - distance) * share / Softness);
  }
  return sum;
}

void Navigation::TurnTowardsWalk(NavigationAgent& agent, float seconds) {
  constexpr float Slow = 0.1f;  // a walk slower than this has no direction
  if (!agent.turns || agent.walk.SquaredLength() < Slow * Slow) return;
  float wanted = Atan2(agent.walk.x, agent.walk.z) / DegreesToRadians;
  float change = std::remainder(wanted - agent.facing, 360.f), most = agent.angularSpeed * seconds;
  agent.facing = std::remainder(agent.facing + std::clamp(change, -most, most), 360.f);
}
