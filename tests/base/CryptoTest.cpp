#include <gtest/gtest.h>

#include <regex>

#include "base/Crypto.h"

using namespace Crypto;

// Published values: FIPS 180, RFC 4648, NIST SP 800-38A.
TEST(Crypto, Digests) {
  EXPECT_EQ(Hex(Sha1("abc")), "a9993e364706816aba3e25717850c26c9cd0d89d");
  EXPECT_EQ(Hex(Sha256("")), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
  EXPECT_EQ(Crc32("123456789"), 0xCBF43926u);
  EXPECT_EQ(Crc32(""), 0u);
}

TEST(Crypto, Base64GoesThereAndBack) {
  const char* pairs[][2] = {{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foobar", "Zm9vYmFy"}};
  for (auto [data, text] : pairs) {
    EXPECT_EQ(Base64(data), text);
    EXPECT_EQ(FromBase64(text), data);
  }
  for (const char* wrong : {"Zg=", "Zg", "Z*==", "="}) EXPECT_FALSE(FromBase64(wrong)) << wrong;
}

TEST(Crypto, Encryption) {
  std::string key = "\x2b\x7e\x15\x16\x28\xae\xd2\xa6\xab\xf7\x15\x88\x09\xcf\x4f\x3c", start(16, 0);
  for (int i = 0; i < 16; i++) start[i] = static_cast<char>(i);
  std::string data = "\x6b\xc1\xbe\xe2\x2e\x40\x9f\x96\xe9\x3d\x7e\x11\x73\x93\x17\x2a";
  std::string secret = Encrypt(key, start, data);
  EXPECT_EQ(Hex(secret).substr(0, 32), "7649abac8119b246cee98e9b12e9197d");
  EXPECT_EQ(secret.size(), 32u) << "a full block of padding follows a full block";
  EXPECT_EQ(Decrypt(key, start, secret), data);
  EXPECT_FALSE(Decrypt(key, start, secret.substr(0, 31)));
  EXPECT_FALSE(Decrypt(key, start, ""));
  EXPECT_THROW(Encrypt("short", start, data), std::invalid_argument);
}

TEST(Crypto, GuidsAreRandomAndWellFormed) {
  EXPECT_TRUE(
      std::regex_match(Guid(), std::regex("[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}")));
  EXPECT_EQ(GuidDigits().size(), 32u);
  EXPECT_NE(Guid(), Guid());
}
