#pragma once
// Layouts against the classes that use them, for whoever edits content.
#include <string>
#include <vector>

// Every window and widget class whose layout lacks a node or component that it binds, each as "file: what". A widget
// class without a layout of its own is skipped: it lives on nodes of others.
std::vector<std::string> CheckLayouts();

// Writes a first layout that holds everything the class binds, stacked in rows and columns, to
// content/layouts/NAME.tree; NAME may begin with a folder: "common/UIConfirmDialog". Returns the file. Throws when
// there is no such class, or a layout of that name anywhere.
std::string MakeLayout(const std::string& name);
