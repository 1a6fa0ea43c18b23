#pragma once
// Short text files that play the game like a player: one step a line, run inside the frame loop.
//
//   scene Gallery
//   tap Gallery/panel/m_btnOk
//   wait text Gallery/title is "Hello" within 2
//   expect node hero
//
// A step is a verb; `wait` and `expect` take a condition. Any source file can define more verbs and conditions:
//
//   SCRIPT_VERB(tap, args) { ... co_return; }
//   SCRIPT_CONDITION(node, args) { return World::Find(args.Next()) != nullptr; }
#include <fmt/core.h>

#include <stdexcept>
#include <string>
#include <string_view>

#include "base/Record.h"
#include "base/Task.h"

// The words of one step after its name. A missing or wrong word fails the step with its file and line.
class ScriptArgs {
 public:
  explicit ScriptArgs(std::string line) : line(std::move(line)), rest(this->line) {}
  ScriptArgs(const ScriptArgs& o) : ScriptArgs(std::string(o.rest)) {}
  bool IsEmpty() const;
  std::string Next();  // throws when there is none
  template <class T>
  T Next() {
    return ReadText<T>(Next());
  }
  // Consumes `word` if it comes next.
  bool Skip(std::string_view word);

  // Conditions say here what there is instead: `the text is "Hello"`.
  std::string found = "the condition is false";

 private:
  std::string line;
  std::string_view rest;
};

template <class... A>
[[noreturn]] void FailStep(fmt::format_string<A...> f, A&&... a) {
  throw std::runtime_error(fmt::format(f, std::forward<A>(a)...));
}

class Node;
// Fails the step when there is none: "there is no node 'UIBag/lsit'; UIBag has title list".
Node& NodeAt(std::string_view path);
std::string MissingNode(std::string_view path);  // that message

class Script {
 public:
  using Verb = Task<> (*)(ScriptArgs);
  using Condition = bool (*)(ScriptArgs&);
  static bool AddVerb(std::string name, Verb verb);
  static bool AddCondition(std::string name, Condition condition);
  static bool Holds(ScriptArgs& args);  // "no node hero", "text a/b is Hello"

  // Runs the file; throws "file:line: step: reason" at the first step that fails. A step may end the game: the main
  // loop then starts the next one and calls this again with the line that was reached.
  static Task<> Run(std::string path, int* line = nullptr);
};

#define SCRIPT_VERB(name, args)                                                                       \
  static Task<> ScriptVerb_##name(ScriptArgs);                                                        \
  [[maybe_unused]] static const bool isVerbKnown_##name = Script::AddVerb(#name, &ScriptVerb_##name); \
  static Task<> ScriptVerb_##name([[maybe_unused]] ScriptArgs args)
#define SCRIPT_CONDITION(name, args)                                                                                 \
  static bool ScriptCondition_##name(ScriptArgs&);                                                                   \
  [[maybe_unused]] static const bool isConditionKnown_##name = Script::AddCondition(#name, &ScriptCondition_##name); \
  static bool ScriptCondition_##name([[maybe_unused]] ScriptArgs& args)

// A hash of game time, the names of all active nodes, and the places of those outside the canvas. Two runs of one
// script with one seed must give the same.
uint64_t StateHash();
