#pragma once
// What a player could tap on the screen, and what they see there.
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/Task.h"
#include "framework/Window.h"

std::vector<Window*> OpenWindows();  // the uppermost first
std::set<std::string> OpenNames();

// A control in an open window.
struct Spot {
  Ref<Node> node;
  std::string window;
  std::string path;   // the same in all cells of a list
  std::string place;  // tells them apart
  size_t mode = 0;    // of its window: a hash of its buttons
};
std::vector<Spot> FindSpots();
bool LeadsOut(const Spot& spot);  // by its name: it closes its window, or leaves the place

bool IsInReach(Node& node);       // it can be tapped, at least after moving the lists around it
Task<> ScrollTo(Ref<Node> node);  // a finger drags these lists

// A hash of how each visible node looks: the differences tell whether a tap has done anything.
using Look = std::unordered_map<const Node*, size_t>;
Look SeeAll();
std::set<const Node*> Differences(const Look& before, const Look& now);
