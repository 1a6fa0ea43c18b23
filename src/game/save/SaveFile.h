#pragma once
// The save file's form: "v3|", the checksum of the document, "|" and the document, scrambled with a key that follows
// from the user's id. This hides the content and detects damage; it does not protect against tampering. Older games
// wrote "v2|", or the bare document, both scrambled with the phrase of the build alone. A plain document is read as
// well.
#include <string>
#include <string_view>

namespace SaveFile {
std::string Encode(std::string_view document, std::string_view userId);
std::string EncodeV2(std::string_view document);  // for a game that knows no newer form
// Throws std::runtime_error when the file is damaged or belongs to another user.
std::string Decode(std::string_view bytes, std::string_view userId);
}  // namespace SaveFile
