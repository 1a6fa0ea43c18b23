#pragma once
// Everything a designer edits, found by name. Scenes, object templates and layouts are trees in one text format:
//
//   - Tower : Building layer=targetable      # a node: name, the template it starts from, its own fields
//     Model figure=Tower_Bow                 # a component with its fields
//     - head at=(0,1.7,0)                    # a child node
//       CapsuleCollider radius=0.5
//
// Naming a node or component that came with the template changes it instead of adding another. docs/content.md tells
// the rest.
#include <string>
#include <string_view>
#include <vector>

class Node;

namespace Content {
// Reads the palette and learns the names of all files below the folder. Call again to begin anew.
void Open(const std::string& folder);
const std::string& Folder();
// From now on the tree of that name is read from another file, such as a downloaded one.
void Replace(const std::string& name, const std::string& path);

// The dormant tree of that name, from which living copies are made. Read at its first use; a name that does not exist
// is logged once and gives null.
const Node* Find(std::string_view name);
const Node* FindScene(std::string_view name);                // a node that holds all top nodes of that tree, or null
Node* Spawn(std::string_view name, Node* parent = nullptr);  // a living copy, or null
// Replaces the scene by the one of that name: false when it does not exist.
bool LoadScene(std::string_view name);
const std::string& SceneName();  // of the one that was loaded last

bool Has(std::string_view name);
std::vector<std::string> TreeNames();
// Reads every tree and returns the mistakes, each as "file:line: what is wrong", or without a line if it concerns the
// whole file.
std::vector<std::string> Check();
}  // namespace Content
