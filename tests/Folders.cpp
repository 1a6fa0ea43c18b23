#include "tests/Folders.h"

const std::string SourceFolder = SOURCE_FOLDER, ContentFolder = SOURCE_FOLDER "/content", TableFolder = TABLE_FOLDER,
                  SoundFolder = SOUND_FOLDER;
