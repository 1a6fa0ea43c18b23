#pragma once
// Where tests find what they read. Only Folders.cpp knows the paths, so that a test compiled in one clone serves all.
#include <string>

extern const std::string SourceFolder, ContentFolder, TableFolder, SoundFolder;
