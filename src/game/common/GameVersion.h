#pragma once
// Of the program itself, as players report it. The version of its content is the resource package's.
inline constexpr char GameVersion[] = "1.0.0";
