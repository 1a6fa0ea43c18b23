#include "server/Refusal.h"

#include "base/DateTime.h"

int64_t Now() { return Calendar::UtcNow().UnixSeconds(); }

std::string Plain(std::string text, size_t longest) {
  std::erase_if(text, [](unsigned char c) { return c < ' ' || c == '<' || c == '>'; });
  if (text.size() > longest) {
    while (longest > 0 && (static_cast<unsigned char>(text[longest]) & 0xC0) == 0x80) longest--;  // whole characters
    text.resize(longest);
  }
  return text;
}
