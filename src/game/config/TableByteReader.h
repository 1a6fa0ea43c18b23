#pragma once
// The binary form of the design data. A table file is a record count and the records; a record is its fields one after
// another, without names or types, so both sides need the same RECORD lists. Integers take one to nine bytes, by size:
// the leading ones of the first byte tell how many follow, and its other bits are the highest of the number, except in
// the longest form.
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

  int ReadInt() { return static_cast<int>(ReadWhole(4)); }
  int64_t ReadLong() { return static_cast<int64_t>(ReadWhole(8)); }
  float ReadFloat();
  bool ReadBool();
  std::string ReadString();
  size_t BytesLeft() const { return rest.size(); }
  // Any value, by its description.
  void Read(const Type& type, void* value);

 private:
  const uint8_t* Take(size_t count);  // throws before anything moves
  uint64_t ReadWhole(size_t most);    // a whole number of so many bytes after its first one
  size_t ReadCount();                 // of the elements of a list or map
  std::span<const uint8_t> rest;
};

class TableByteWriter {
 public:
  void WriteInt(int value) { WriteWhole(static_cast<uint32_t>(value), 4); }
  void WriteLong(int64_t value) { WriteWhole(static_cast<uint64_t>(value), 8); }
  void Write(const Type& type, const void* value);
  std::string bytes;

 private:
  void WriteWhole(uint64_t value, size_t most);
};
