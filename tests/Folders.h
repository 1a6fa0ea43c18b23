#pragma once
// Folders that tests read from. Only Folders.cpp contains the paths, so that clones can share compiled tests.
#include <string>

extern const std::string SourceFolder, ContentFolder, TableFolder, SoundFolder;
