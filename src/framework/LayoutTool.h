#pragma once
// Checks and creates the layouts of window and widget classes.
#include <string>
#include <vector>

// Lists every bound node or component that a layout lacks, as "file: what". Skips widget classes without a layout of
// their own, which use nodes of other layouts.
std::vector<std::string> CheckLayouts();

// Writes a first layout that holds everything the class binds, stacked in rows and columns, to
// content/layouts/NAME.tree; NAME may begin with a folder: "common/UIConfirmDialog". Returns the file. Throws when
// there is no such class, or a layout of that name exists in any folder.
std::string MakeLayout(const std::string& name);
