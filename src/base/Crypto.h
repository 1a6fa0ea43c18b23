#pragma once
// Digests, encryption and random bytes. Binary data travels in strings; Hex and Base64 make text of it.
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Crypto {
std::string Sha1(std::string_view data);    // 20 bytes
std::string Sha256(std::string_view data);  // 32 bytes
uint32_t Crc32(std::string_view data);      // as zlib's: detects damage, not tampering

// AES-128 in CBC mode with PKCS7 padding; key and start vector have 16 bytes. None when the data was damaged or made
// with another key, which this mode notices often but not always.
std::string Encrypt(std::string_view key, std::string_view start, std::string_view data);
std::optional<std::string> Decrypt(std::string_view key, std::string_view start, std::string_view data);

std::string Hex(std::string_view data);  // lower case
std::string Base64(std::string_view data);
std::optional<std::string> FromBase64(std::string_view text);

std::string RandomBytes(size_t count);  // fit for keys
std::string Guid();                     // 8-4-4-4-12 hexadecimal digits, lower case
std::string GuidDigits();               // the same without hyphens
}  // namespace Crypto
