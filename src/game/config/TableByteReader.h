#pragma once
// The binary form of the design data. A table file is a record count and the records; a record is its fields one after
// another, without names or types, so both sides need the same RECORD lists. Integers take one to nine bytes, by size.
#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>

struct Type;

// A file that ends too early or breaks a rule of its table.
struct TableDataError : std::runtime_error {
  explicit TableDataError(const char* message = "the table file ends too early") : std::runtime_error(message) {}
};

class TableByteReader {
 public:
  explicit TableByteReader(std::span<const uint8_t> bytes) : rest(bytes) {}

  int ReadInt();
  int64_t ReadLong();
  float ReadFloat();
  bool ReadBool();
  std::string ReadString();
  size_t BytesLeft() const { return rest.size(); }
  // Any value, by its description.
  void Read(const Type& type, void* value);

 private:
  const uint8_t* Take(size_t count);  // throws before anything moves
  int64_t ReadBigEndian(size_t count, uint8_t firstBits);
  std::span<const uint8_t> rest;
};

class TableByteWriter {
 public:
  void WriteInt(int value);
  void WriteLong(int64_t value);
  void Write(const Type& type, const void* value);
  std::string bytes;

 private:
  void WriteBigEndian(uint64_t value, size_t count);
};
