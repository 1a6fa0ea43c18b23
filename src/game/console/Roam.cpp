// Taps everything, to find buttons that do nothing, windows that cannot be closed, changes that are not saved, and
// errors in the log.
#include <set>
#include <unordered_map>

#include "base/Time.h"
#include "engine/World.h"
#include "framework/Script.h"
#include "framework/Windows.h"
#include "game/battle/stage/BattleControl.h"
#include "game/common/GameEvents.h"
#include "game/console/ScreenSpots.h"
#include "game/console/UnsavedChanges.h"
#include "ui/Pointer.h"

namespace {
constexpr float Calm = 0.4f, Patience = 1.5f;  // seconds: for a window to come in; until a tap must have done something
constexpr double Rest = 3, LongestWay = 20;    // seconds with nothing to tap: at the end, and between two places

// ---- Results of all taps of this run, in all steps

struct Record {
  int taps = 0;
  bool isIdle = false;  // no tap has done anything
  std::string reason;   // why it could not be tapped
};
std::map<std::string, Record> records;  // by the class of the widget and the path below it

bool IsOfButton(const BoundNode* field) { return field->KindName() == "Button" || field->KindName() == "Toggle"; }
// Without those that only show something: the buttons beside it belong to their owners.
void CollectWidgets(const Widget& widget, std::unordered_map<const Node*, const Widget*>& known) {
  if (std::ranges::any_of(widget.BoundNodes(), IsOfButton)) known[&widget.GetNode()] = &widget;
  for (const Widget* child : widget.Widgets()) CollectWidgets(*child, known);
}
Record& RecordOf(const Node& node) {
  std::unordered_map<const Node*, const Widget*> widgets;
  for (const Window* window : OpenWindows())
    if (node.IsAtOrBelow(window->GetNode())) CollectWidgets(*window, widgets);
  std::string path;
  const Node* at = &node;
  for (; at && !widgets.contains(at); at = at->Parent()) path = "/" + at->name + path;
  return records[(at ? widgets[at]->ClassName() : "") + path];
}
const bool isListening = [] {
  Pointer::onTap = [](const Node& node) { RecordOf(node).taps++; };
  return true;
}();

// ---- The player

class Roamer {
 public:
  Task<> Roam(bool isHere);

 private:
  static constexpr int Samples = 3, Returns = 6;  // of cells that are alike; to a button for the windows behind it
  static constexpr int Modes = 6;                 // of a window, in which the same button may do other things
  static constexpr int Tries = 3, MostWays = 60;  // taps on what has done nothing yet; ways out in a row

  struct Memory {
    int taps = 0, returns = 0;
    bool hasActed = false;
    bool isWayOut = false;         // has closed its window, and opened none
    bool isHopeless = false;       // was out of reach when its window was left
    std::set<std::string> opened;  // windows
    std::set<size_t> modes;        // of its own window, in which it was tapped
  };
  std::map<std::string, Memory> memories;                // by path
  std::set<std::string> done;                            // places
  std::map<std::string, std::set<std::string>> waiting;  // by window: paths that could be tapped and were not
  std::set<std::string> home, closable;  // windows: open at the beginning; closed by a tap at least once
  int ways = 0;                          // ways out tried in a row
  std::map<std::string, int> triedWays;  // by path: how often it was one of them
  std::vector<std::string> faults;
  std::set<std::string> unsaved;  // fields of the profile
  std::string last = "nothing";

  // Why a spot is tapped, the most urgent reason first. What has just appeared may be gone after the next choice. Ways
  // out come last, so that a window is known before it closes.
  enum class Wish {
    New,
    Fresh,   // a cell like others, or in another mode of its window
    Idle,    // did nothing so far: a tab that was open already, a cell that was chosen
    Return,  // to what lies behind it
    Out,
    None
  };

  bool LeadsOn(const std::string& path, std::set<std::string>& visited);
  Wish WishFor(const Spot& spot);
  const Spot* Choose(const std::vector<Spot>& spots);
  const Spot* WayOut(const std::vector<Spot>& spots);
  void GiveUpUnreachable(const std::vector<Spot>& spots);
  Task<> TapAll(bool isHere);
  Task<> Tap(Spot spot);
  void NoteUnsaved();
  void NoteWindows(const Spot& tapped, const std::set<std::string>& before);
};

// Whether a tap on what looked like `before` changes something in time, besides what moves by itself.
Task<bool> ShowsEffect(Look before, std::set<const Node*> restless) {
  for (const double end = Time.real + Patience; Time.real < end;) {
    for (int i = 0; i < 4; i++) co_await NextFrame();
    for (const Node* node : Differences(before, SeeAll()))
      if (!restless.contains(node)) co_return true;
  }
  co_return false;
}

// Whether a window that it has opened, or one behind that, still has something to tap.
bool Roamer::LeadsOn(const std::string& path, std::set<std::string>& visited) {
  return std::ranges::any_of(memories[path].opened, [&](const std::string& window) {
    if (!visited.insert(window).second) return false;
    if (!waiting[window].empty()) return true;
    for (auto at = memories.lower_bound(window + "/"); at != memories.end() && at->first.starts_with(window + "/");
         ++at)
      if (LeadsOn(at->first, visited)) return true;
    return false;
  });
}

Roamer::Wish Roamer::WishFor(const Spot& spot) {
  const Memory& memory = memories[spot.path];
  const bool isFresh = (memory.taps < Samples && !done.contains(spot.place)) ||
                       (memory.taps < Modes && !memory.modes.contains(spot.mode));
  if (LeadsOut(spot)) return isFresh ? Wish::Out : Wish::None;
  if (!memory.taps) return Wish::New;
  if (isFresh) return Wish::Fresh;
  if (!memory.hasActed && memory.taps < Tries) return Wish::Idle;
  std::set<std::string> visited{spot.window};
  return memory.returns < Returns && LeadsOn(spot.path, visited) ? Wish::Return : Wish::None;
}

const Spot* Roamer::Choose(const std::vector<Spot>& spots) {
  const int waysBefore = std::exchange(ways, 0);
  for (const Spot& spot : spots)
    if (const Memory& memory = memories[spot.path]; !memory.taps && !memory.isHopeless)
      waiting[spot.window].insert(spot.path);
  std::multimap<Wish, const Spot*> wishes;
  for (const Spot& spot : spots) wishes.emplace(WishFor(spot), &spot);
  wishes.erase(Wish::None);
  for (const auto& [wish, spot] : wishes) {
    if (!IsInReach(*spot->node)) continue;
    if (wish == Wish::Out) GiveUpUnreachable(spots);
    if (wish == Wish::Return) memories[spot->path].returns++;
    return spot;
  }
  GiveUpUnreachable(spots);
  ways = waysBefore + 1;
  return ways > MostWays ? nullptr : WayOut(spots);
}

void Roamer::GiveUpUnreachable(const std::vector<Spot>& spots) {
  for (const Spot& spot : spots) {
    Memory& memory = memories[spot.path];
    if (memory.taps || memory.isHopeless || IsInReach(*spot.node)) continue;
    RecordOf(*spot.node).reason = Pointer::Tap(*spot.node);
    memory.isHopeless = true;
    waiting[spot.window].erase(spot.path);
  }
}

// Out of the uppermost window that was not there at the beginning, by what has been tried least. When it goes in
// circles it tries all windows: the one to close may lie beside the others, not above them.
const Spot* Roamer::WayOut(const std::vector<Spot>& spots) {
  const Spot* out = nullptr;
  const bool isCircling = ways > MostWays / 4;
  auto rank = [&](const Spot& spot) {
    return memories[spot.path].isWayOut && !isCircling ? 0 : triedWays[spot.path] + (LeadsOut(spot) ? 1 : Samples);
  };
  for (const Spot& spot : spots)
    if (!home.contains(spot.window) &&
        (!out || ((isCircling || out->window == spot.window) && rank(spot) < rank(*out))) && IsInReach(*spot.node))
      out = &spot;
  return out;
}

Task<> Roamer::Tap(Spot spot) {
  const std::set<std::string> before = OpenNames();
  const Look earlier = SeeAll();
  last = spot.path;
  Memory& memory = memories[last];
  memory.taps++;
  if (!ways) triedWays.clear();
  triedWays[last]++;
  done.insert(spot.place);
  memory.modes.insert(spot.mode);
  waiting[spot.window].erase(spot.path);
  co_await ScrollTo(spot.node);
  co_await DelayReal(Calm / 2);
  if (!spot.node) co_return;
  const Look look = SeeAll();
  std::set<const Node*> restless = Differences(earlier, look);
  Record& record = RecordOf(*spot.node);
  const bool isOn = spot.node->Get<Control>()->IsInteractable();
  Log::Info("Roam taps {}", last);
  record.reason = Pointer::Tap(*spot.node);
  if (!record.reason.empty()) co_return;
  const bool hasActed = co_await ShowsEffect(look, std::move(restless));
  memory.hasActed = memory.hasActed || hasActed;
  record.isIdle = !hasActed && isOn && (record.isIdle || record.taps == 1);
  co_await DelayReal(Calm);
  NoteUnsaved();
  NoteWindows(spot, before);
}

void Roamer::NoteUnsaved() {
  const std::set<std::string> known = std::exchange(unsaved, UnsavedChanges());
  for (const std::string& field : unsaved)
    if (!known.contains(field)) faults.push_back(fmt::format("tapping {} changes {} without saving it", last, field));
}

// The windows that the tap has closed and opened.
void Roamer::NoteWindows(const Spot& tapped, const std::set<std::string>& before) {
  Memory& memory = memories[tapped.path];
  const std::set<std::string> after = OpenNames();
  memory.isWayOut = !after.contains(tapped.window) && !after.empty() && std::ranges::includes(before, after);
  if (memory.isWayOut) {
    home.erase(tapped.window);
    closable.insert(tapped.window);
  }
  std::ranges::set_difference(after, before, std::inserter(memory.opened, memory.opened.end()));
}

// Until nothing new is left and only the windows of the beginning are open, or, in a battle that it shall not leave,
// until that is over.
Task<> Roamer::TapAll(bool isHere) {
  const bool isInBattle = BattleControl::Instance.Get();
  for (double since = Time.real;;) {
    const bool isBack = isInBattle == (BattleControl::Instance.Get() != nullptr);
    if (isHere && !isBack) co_return;
    const std::vector<Spot> spots = FindSpots();
    const Spot* next = Choose(spots);
    const double idle = Time.real - since;
    if (next && (!LeadsOut(*next) || idle >= Calm)) {  // the upper window may still be closing
      co_await Tap(*next);
      since = Time.real;
      continue;
    }
    if (!next && isBack && idle > Rest && std::ranges::includes(home, OpenNames())) co_return;
    if (idle > LongestWay) {
      faults.push_back(fmt::format("after tapping {}, no button leads out of {}", last, fmt::join(OpenNames(), ", ")));
      co_return;
    }
    co_await DelayReal(Calm);
  }
}

Task<> Roamer::Roam(bool isHere) {
  auto canTap = [](const Spot& spot) { return Pointer::CanTap(*spot.node); };
  for (double end = Time.real + LongestWay; std::ranges::none_of(FindSpots(), canTap); co_await NextFrame())
    if (Time.real > end) FailStep("nothing can be tapped");
  co_await DelayReal(Rest);
  home = OpenNames();
  std::erase_if(home, [&](const std::string& window) { return closable.contains(window); });
  const Log::Listener listener([&](LogLevel level, std::string_view text) {
    if (level >= LogLevel::Error) faults.push_back(fmt::format("error after tapping {}: {}", last, text));
  });
  faults.clear();
  unsaved = UnsavedChanges();  // by steps of the script
  co_await TapAll(isHere);
  if (isHere && BattleControl::Instance) {
    BattleControl::Instance->TakeLoot();
    IBattleLogicEvent::BackToMainMap.Send();
  }
  if (!faults.empty()) FailStep("{} faults:\n{}", faults.size(), fmt::join(faults, "\n"));
}
}  // namespace

// roam: taps every button that can be reached from here and was not tapped before, and comes back
// roam again: also what was tapped before, for a player who owns more now
// roam here: only in this battle, which ends with it
SCRIPT_VERB(roam, args) {
  static Roamer roamer;
  if (args.Skip("again")) roamer = {};
  co_await roamer.Roam(args.Skip("here"));
}

// tapped: tells which buttons of all windows no tap of this run has reached, and why; one that did nothing at all fails
SCRIPT_VERB(tapped, ) {
  constexpr int Surely = 6;  // taps; fewer may all have met an empty cell, or the one that was chosen
  std::vector<std::string> idle;
  auto check = [&](const std::string& name, const Widget& widget) {
    for (const BoundNode* field : widget.BoundNodes()) {
      if (!IsOfButton(field)) continue;
      const std::string button = name + "/" + field->path;
      const Record& record = records[button];
      if (record.isIdle && record.taps >= Surely) idle.push_back(button);
      if (!record.taps) Log::Info("{}: {}", button, record.reason.empty() ? "was never shown" : record.reason);
    }
  };
  for (auto& [name, window] : ClassOf<Window>::All()) check(name, *std::unique_ptr<Window>(window->make()));
  for (auto& [name, widget] : ClassOf<Widget>::All()) check(name, *std::unique_ptr<Widget>(widget->make()));
  if (!idle.empty()) FailStep("these buttons do nothing: {}", fmt::join(idle, ", "));
  co_return;
}
