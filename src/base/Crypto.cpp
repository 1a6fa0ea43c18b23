#include "base/Crypto.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <array>
#include <memory>
#include <stdexcept>

namespace {
const unsigned char* Bytes(std::string_view s) { return reinterpret_cast<const unsigned char*>(s.data()); }
unsigned char* Bytes(std::string& s) { return reinterpret_cast<unsigned char*>(s.data()); }

std::string Digest(const EVP_MD* kind, std::string_view data) {
  std::string out(EVP_MD_get_size(kind), 0);
  EVP_Digest(data.data(), data.size(), Bytes(out), nullptr, kind, nullptr);
  return out;
}

std::optional<std::string> Cipher(std::string_view key, std::string_view start, std::string_view data, bool encrypt) {
  if (key.size() != 16 || start.size() != 16)
    throw std::invalid_argument("AES-128 needs a key and an initialization vector of 16 bytes each");
  std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  std::string out(data.size() + 16, 0);
  int count = 0, rest = 0;
  bool isGood = EVP_CipherInit_ex(context.get(), EVP_aes_128_cbc(), nullptr, Bytes(key), Bytes(start), encrypt) &&
                EVP_CipherUpdate(context.get(), Bytes(out), &count, Bytes(data), static_cast<int>(data.size())) &&
                EVP_CipherFinal_ex(context.get(), Bytes(out) + count, &rest);
  if (!isGood) return std::nullopt;
  out.resize(count + rest);
  return out;
}

constexpr std::array<uint32_t, 256> CrcTable = [] {
  std::array<uint32_t, 256> table{};
  for (uint32_t i = 0; i < 256; i++) {
    uint32_t v = i;
    for (int bit = 0; bit < 8; bit++) v = v & 1 ? v >> 1 ^ 0xEDB88320u : v >> 1;
    table[i] = v;
  }
  return table;
}();
}  // namespace

std::string Crypto::Sha1(std::string_view data) { return Digest(EVP_sha1(), data); }
std::string Crypto::Sha256(std::string_view data) { return Digest(EVP_sha256(), data); }

uint32_t Crypto::Crc32(std::string_view data) {
  uint32_t crc = ~0u;
  for (unsigned char c : data) crc = CrcTable[(crc ^ c) & 255] ^ crc >> 8;
  return ~crc;
}

std::string Crypto::Encrypt(std::string_view key, std::string_view start, std::string_view data) {
  return Cipher(key, start, data, true).value();
}
std::optional<std::string> Crypto::Decrypt(std::string_view key, std::string_view start, std::string_view data) {
  return Cipher(key, start, data, false);
}

std::string Crypto::Hex(std::string_view data) {
  constexpr char Digits[] = "0123456789abcdef";
  std::string out;
  for (unsigned char c : data) out.append(1, Digits[c >> 4]).append(1, Digits[c & 15]);
  return out;
}

std::string Crypto::Base64(std::string_view data) {
  std::string out((data.size() + 2) / 3 * 4 + 1, 0);  // one more for the zero that the library appends
  out.resize(EVP_EncodeBlock(Bytes(out), Bytes(data), static_cast<int>(data.size())));
  return out;
}

std::optional<std::string> Crypto::FromBase64(std::string_view text) {
  if (text.empty()) return "";
  if (text.size() % 4) return std::nullopt;
  std::string out(text.size() / 4 * 3, 0);
  int count = EVP_DecodeBlock(Bytes(out), Bytes(text), static_cast<int>(text.size()));
  if (count < 0) return std::nullopt;
  out.resize(count - text.ends_with("=") - text.ends_with("=="));  // the library counts the padding as data
  return out;
}

std::string Crypto::RandomBytes(size_t count) {
  std::string out(count, 0);
  if (RAND_bytes(Bytes(out), static_cast<int>(count)) != 1)
    throw std::runtime_error("OpenSSL cannot generate random bytes");
  return out;
}

std::string Crypto::GuidDigits() {
  std::string bytes = RandomBytes(16);
  bytes[6] = static_cast<char>((bytes[6] & 0x0f) | 0x40);  // version 4: random
  bytes[8] = static_cast<char>((bytes[8] & 0x3f) | 0x80);
  return Hex(bytes);
}

std::string Crypto::Guid() {
  std::string text = GuidDigits();
  for (int place : {20, 16, 12, 8}) text.insert(place, 1, '-');
  return text;
}
