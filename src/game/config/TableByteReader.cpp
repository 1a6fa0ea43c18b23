#include "game/config/TableByteReader.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "base/Record.h"

const uint8_t* TableByteReader::Take(size_t count) {
  if (count > rest.size()) throw TableDataError();
  const uint8_t* taken = rest.data();
  rest = rest.subspan(count);
  return taken;
}

uint64_t TableByteReader::ReadWhole(size_t most) {
  if (rest.empty()) throw TableDataError();
  const size_t more = std::min(static_cast<size_t>(std::countl_one(rest[0])), most);
  const uint8_t* bytes = Take(more + 1);
  uint64_t value = more == most ? 0 : bytes[0] & 0x7F >> more;
  for (size_t i = 1; i <= more; i++) value = value << 8 | bytes[i];
  return value;
}

// Every element takes a byte at least: a damaged count cannot make more than the file could fill.
size_t TableByteReader::ReadCount() {
  const int count = ReadInt();
  if (count < 0) throw TableDataError("a list or map has a negative length");
  return std::min(static_cast<size_t>(count), BytesLeft());
}

float TableByteReader::ReadFloat() {
  float value;
  std::memcpy(&value, Take(sizeof value), sizeof value);
  return value;
}

bool TableByteReader::ReadBool() { return *Take(1) != 0; }

std::string TableByteReader::ReadString() {
  int length = ReadInt();
  if (length < 1) return {};
  const uint8_t* text = Take(static_cast<size_t>(length));
  return {reinterpret_cast<const char*>(text), static_cast<size_t>(length)};  // broken UTF-8 shows as such
}

void TableByteReader::Read(const Type& type, void* value) {
  switch (type.kind) {
    case Type::Bool:
      *static_cast<bool*>(value) = ReadBool();
      break;
    case Type::Int:
      if (type.size == sizeof(int64_t))
        *static_cast<int64_t*>(value) = ReadLong();
      else
        *static_cast<int*>(value) = ReadInt();
      break;
    case Type::Enum:
      *static_cast<int*>(value) = ReadInt();
      break;
    case Type::Float:
      *static_cast<float*>(value) = ReadFloat();
      break;
    case Type::Floats:
      std::memcpy(value, Take(type.size), type.size);
      break;
    case Type::Text:
      *static_cast<std::string*>(value) = ReadString();
      break;
    case Type::Record:
      for (const Field& field : type.fields) Read(field.type(), field.In(value));
      break;
    case Type::Optional:
      if (!ReadBool()) break;
      Read(type.element(), type.at(value, 0));
      // An empty name counts as none, so that callers have only one case to handle.
      if (type.element().kind == Type::Text && static_cast<std::string*>(type.at(value, 0))->empty()) type.clear(value);
      break;
    case Type::List:
      for (size_t i = 0, count = ReadCount(); i < count; i++) Read(type.element(), type.at(value, i));
      break;
    case Type::Map:
      for (size_t i = 0, count = ReadCount(); i < count; i++) {
        int key = ReadInt();
        Read(type.element(), type.entry(value, &key));
        if (type.count(value) != i + 1) throw TableDataError("a map has one key twice");
      }
      break;
    default:
      throw TableDataError("a field has a type that tables do not support");
  }
}

void TableByteWriter::WriteWhole(uint64_t value, size_t most) {
  size_t more = 0;
  while (more < most && value >> (7 + 7 * more)) more++;
  const uint64_t ones = 0xFF00 >> more & 0xFF, highest = more == most ? 0 : value >> (8 * more);
  bytes += static_cast<char>(ones | highest);
  while (more--) bytes += static_cast<char>(value >> (8 * more));
}

void TableByteWriter::Write(const Type& type, const void* value) {
  switch (type.kind) {
    case Type::Bool:
      bytes += static_cast<char>(*static_cast<const bool*>(value));
      break;
    case Type::Int:
      if (type.size == sizeof(int64_t))
        WriteLong(*static_cast<const int64_t*>(value));
      else
        WriteInt(*static_cast<const int*>(value));
      break;
    case Type::Enum:
      WriteInt(*static_cast<const int*>(value));
      break;
    case Type::Float:
    case Type::Floats:
      bytes.append(static_cast<const char*>(value), type.size);
      break;
    case Type::Text: {
      const auto& text = *static_cast<const std::string*>(value);
      WriteInt(static_cast<int>(text.size()));
      bytes += text;
      break;
    }
    case Type::Record:
      for (const Field& field : type.fields) Write(field.type(), field.In(value));
      break;
    case Type::Optional:  // its one byte reads as a bool
    case Type::List:
      WriteInt(static_cast<int>(type.count(value)));
      for (size_t i = 0; i < type.count(value); i++) Write(type.element(), type.at(const_cast<void*>(value), i));
      break;
    case Type::Map:
      WriteInt(static_cast<int>(type.count(value)));
      EachEntry(type, value, [&](const void* key, const void* element) {
        Write(type.key(), key);
        Write(type.element(), element);
      });
      break;
    default:
      throw TableDataError("a field has a type that tables do not support");
  }
}
