#include "framework/Script.h"

#include <filesystem>
#include <fstream>
#include <map>

#include "base/ContentLines.h"
#include "base/DateTime.h"
#include "base/Log.h"
#include "base/Time.h"
#include "base/Utf8.h"
#include "engine/Content.h"
#include "engine/World.h"
#include "framework/FrameLoop.h"
#include "ui/Canvas.h"
#include "ui/RectTransform.h"

namespace {
template <class F>
std::map<std::string, F>& Registry() {
  static std::map<std::string, F> known;
  return known;
}
// Throws at startup when a name is taken: one of the two would silently never run.
template <class F>
bool Register(std::string name, F f) {
  if (!Registry<F>().emplace(name, f).second)
    throw std::logic_error("two script verbs or conditions are named " + name);
  return true;
}
}  // namespace

bool ScriptArgs::IsEmpty() const { return rest.find_first_not_of(' ') == rest.npos; }

std::string ScriptArgs::Next() {
  std::string_view word;
  while (word.empty() && !rest.empty()) word = NextPart(rest, ' ');
  if (word.empty()) FailStep("an argument is missing");
  return ReadText<std::string>(word);
}

bool ScriptArgs::Skip(std::string_view word) {
  ScriptArgs ahead(*this);
  if (ahead.IsEmpty() || ahead.Next() != word) return false;
  Next();
  return true;
}

bool Script::AddVerb(std::string name, Verb verb) { return Register(std::move(name), verb); }
bool Script::AddCondition(std::string name, Condition condition) { return Register(std::move(name), condition); }

bool Script::Holds(ScriptArgs& args) {
  bool wanted = !args.Skip("no");
  std::string name = args.Next();
  auto condition = Registry<Condition>().find(name);
  if (condition == Registry<Condition>().end()) FailStep("there is no condition '{}'", name);
  return condition->second(args) == wanted;
}

Task<> Script::Run(std::string path, int* line) {
  std::ifstream file(path);
  if (!file || std::filesystem::is_directory(path)) throw std::runtime_error("Cannot open the script " + path);
  int number = 0, done = line ? *line : 0;
  for (std::string text; std::getline(file, text);) {
    if (++number <= done) continue;
    if (line) *line = number;
    ScriptArgs args{std::string(WithoutComment(text))};
    if (args.IsEmpty()) continue;
    std::string failure;
    try {
      std::string name = args.Next();
      auto verb = Registry<Verb>().find(name);
      if (verb == Registry<Verb>().end()) FailStep("there is no step '{}'", name);
      co_await verb->second(args);
    } catch (const std::exception& e) {
      failure = e.what();
    }
    if (!failure.empty())
      throw std::runtime_error(fmt::format("{}:{}: {}: {}", path, number, Trimmed(WithoutComment(text)), failure));
  }
}

std::string MissingNode(std::string_view path) {
  const size_t slash = path.rfind('/');
  std::string names;
  const auto add = [&](const Node& node) {
    if (node.IsActive()) names += " " + node.name;
  };
  if (slash == path.npos) {
    for (const EnumItem& layer : EnumItems(CanvasLayer{}))
      for (auto& window : Canvas::LayerNode(static_cast<CanvasLayer>(layer.value)).Children()) add(*window);
    for (auto& root : World::Roots())
      if (root->name != "Canvas") add(*root);
    return fmt::format("there is no node '{}'; there are{}", path, names.empty() ? " none" : names);
  }
  const std::string_view parent = path.substr(0, slash);
  const Node* node = World::Find(parent);
  if (!node) return MissingNode(parent);
  for (auto& child : node->Children()) names += " " + child->name;
  return fmt::format("there is no node '{}'; {} has{}", path, parent, names.empty() ? " none" : names);
}

Node& NodeAt(std::string_view path) {
  Node* node = World::Find(path);
  if (!node) FailStep("{}", MissingNode(path));
  return *node;
}

// ---- Steps that need nothing but the world

SCRIPT_VERB(scene, args) {
  std::string name = args.Next();
  if (!Content::LoadScene(name)) FailStep("there is no scene '{}'", name);
  co_return;
}

// later 24: advances the calendar by that many hours, but not the frame loop
SCRIPT_VERB(later, args) {
  Calendar::Skip(TimeSpan::FromSeconds(args.Next<float>() * 3600));
  co_return;
}

SCRIPT_VERB(sleep, args) { co_await DelayReal(args.Next<float>()); }

// Ends the game as if the player quit; the next steps run in a new game with the same profile.
SCRIPT_VERB(quit, args) {
  FrameLoop::Quit();
  co_await NextFrame();
}

SCRIPT_VERB(speed, args) {
  Time.speed = args.Next<float>();
  co_return;
}

SCRIPT_VERB(expect, args) {
  if (!Script::Holds(args)) FailStep("{}", args.found);
  co_return;
}

// wait CONDITION within SECONDS of real time
SCRIPT_VERB(wait, args) {
  std::string text;
  double seconds = 10;
  while (!args.IsEmpty()) {
    if (args.Skip("within"))
      seconds = args.Next<double>();
    else
      text += WriteText(args.Next()) + " ";
  }
  for (double end = Time.real + seconds;; co_await NextFrame()) {
    ScriptArgs condition(text);
    if (Script::Holds(condition)) co_return;
    if (Time.real >= end) FailStep("still after {} s, {}", seconds, condition.found);
  }
}

SCRIPT_CONDITION(node, args) {
  const std::string path = args.Next();
  const Node* node = World::Find(path);
  if (!node) args.found = MissingNode(path);
  return node && node->IsActiveInTree();
}

SCRIPT_CONDITION(errors, args) { return Log::ErrorCount() > 0; }

// near NODE x,y,z DISTANCE
SCRIPT_CONDITION(near, args) {
  const Node* node = World::Find(args.Next());
  Vec3 place = args.Next<Vec3>();
  return node && Distance(node->WorldPosition(), place) <= args.Next<float>();
}

// ---- State

namespace {
struct Hash {
  uint64_t value = 14695981039346656037u;
  void Add(const void* data, size_t size) {
    for (size_t i = 0; i < size; i++) value = (value ^ static_cast<const uint8_t*>(data)[i]) * 1099511628211u;
  }
  void Add(const Node& node, bool isOnCanvas = false) {
    if (!node.IsActiveInTree()) return;
    isOnCanvas = isOnCanvas || node.Get<RectTransform>();
    Add(node.name.data(), node.name.size());
    if (!isOnCanvas) AddPlace(node);
    for (auto& child : node.Children()) Add(*child, isOnCanvas);
  }
  void AddPlace(const Node& node) {
    Vec3 place = node.WorldPosition();
    Quat turn = node.WorldRotation();
    Add(&place, sizeof place);
    Add(&turn, sizeof turn);
  }
};
}  // namespace

uint64_t StateHash() {
  Hash hash;
  hash.Add(&Time.game, sizeof Time.game);
  for (auto& root : World::Roots()) hash.Add(*root);
  return hash.value;
}
