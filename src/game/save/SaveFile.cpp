#include "game/save/SaveFile.h"

#include <charconv>
#include <optional>
#include <stdexcept>

#include "base/Crypto.h"
#include "base/Log.h"

namespace {
// Set when the game is built (CMake: SAVE_PHRASE). A build with another phrase cannot read the saves of this one.
constexpr std::string_view Phrase = SAVE_PHRASE;

std::string KeyOf(std::string_view userId) {
  if (userId.empty()) return std::string(Phrase);
  return Crypto::Base64(Crypto::Sha256(std::string(userId) + "_" + std::string(Phrase)));
}

void Scramble(std::string& bytes, std::string_view key) {  // and back
  for (size_t start = 0; start < bytes.size(); start += key.size())
    for (size_t i = 0, count = std::min(key.size(), bytes.size() - start); i < count; i++) bytes[start + i] ^= key[i];
}
std::string Scrambled(std::string_view bytes, std::string_view key) {
  std::string out(bytes);
  Scramble(out, key);
  return out;
}

std::string Wrap(std::string_view version, std::string_view document, std::string_view key) {
  return Scrambled(fmt::format("{}{}|{}", version, Crypto::Crc32(document), document), key);
}
// The document of "vN|checksum|document"; none, and a logged error, when it is malformed or damaged.
std::optional<std::string> Unwrap(std::string_view text) {
  bool isNew = text.starts_with("v3|");
  auto fail = [&](const char* why) {
    Log::Error("{}{}", isNew ? "v3" : "", why);
    return std::nullopt;
  };
  size_t first = text.find('|'), second = text.find('|', first + 1);
  if (second == text.npos) return fail(isNew ? "存档格式错误" : "新版本存档格式错误");
  uint32_t checksum = 0;
  auto [end, error] = std::from_chars(text.data() + first + 1, text.data() + second, checksum);
  if (error != std::errc{} || end != text.data() + second) return fail("存档校验和格式错误");
  std::string_view document = text.substr(second + 1);
  if (Crypto::Crc32(document) != checksum) return fail("存档数据校验失败，可能被篡改");
  return std::string(document);
}
}  // namespace

std::string SaveFile::Encode(std::string_view document, std::string_view userId) {
  return Wrap("v3|", document, KeyOf(userId));
}
std::string SaveFile::EncodeV2(std::string_view document) { return Wrap("v2|", document, Phrase); }

std::string SaveFile::Decode(std::string_view bytes, std::string_view userId) {
  if (bytes.empty()) throw std::runtime_error("the file is empty");
  if (bytes.starts_with('{')) return std::string(bytes);  // scrambled ones never begin so
  for (const std::string& key : {KeyOf(userId), std::string(Phrase)}) {
    std::string text = Scrambled(bytes, key);
    if (!text.starts_with("v3|")) continue;
    if (auto document = Unwrap(text)) return *document;
  }
  std::string text = Scrambled(bytes, Phrase);
  if (text.starts_with('{')) return text;
  if (text.starts_with("v2|"))
    if (auto document = Unwrap(text)) return *document;
  throw std::runtime_error("the file is damaged or belongs to another user");
}
