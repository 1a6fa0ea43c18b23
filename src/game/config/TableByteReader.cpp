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

// The first byte tells the length by its leading ones; the bits after them are the highest of the value.
int64_t TableByteReader::ReadBigEndian(size_t count, uint8_t firstBits) {
  const uint8_t* bytes = Take(count);
  uint64_t value = bytes[0] & firstBits;
  for (size_t i = 1; i < count; i++) value = value << 8 | bytes[i];
  return static_cast<int64_t>(value);
}

int TableByteReader::ReadInt() {
  if (rest.empty()) throw TableDataError();
  size_t more = std::min(std::countl_one(rest[0]), 4);  // the fifth form keeps nothing in its first byte
  return static_cast<int>(ReadBigEndian(more + 1, more == 4 ? 0 : static_cast<uint8_t>(0x7F >> more)));
}

int64_t TableByteReader::ReadLong() {
  if (rest.empty()) throw TableDataError();
  size_t more = static_cast<size_t>(std::countl_one(rest[0]));
  return ReadBigEndian(more + 1, static_cast<uint8_t>(0x7F >> more));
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
    case Type::List: {
      int count = ReadInt();
      if (count < 0) throw TableDataError("a list has a negative length");
      // Every element takes a byte at least: a damaged count cannot make more than the file could fill.
      size_t most = std::min(static_cast<size_t>(count), BytesLeft());
      for (size_t i = 0; i < most; i++) Read(type.element(), type.at(value, i));
      break;
    }
    case Type::Map: {
      int count = ReadInt();
      if (count < 0) throw TableDataError("a map has a negative length");
      for (size_t i = 0, most = std::min(static_cast<size_t>(count), BytesLeft()); i < most; i++) {
        int key = ReadInt();
        Read(type.element(), type.entry(value, &key));
        if (type.count(value) != i + 1) throw TableDataError("a map has one key twice");
      }
      break;
    }
    default:
      throw TableDataError("a field has a type that tables do not support");
  }
}

void TableByteWriter::WriteBigEndian(uint64_t value, size_t count) {
  while (count--) bytes += static_cast<char>(value >> (8 * count));
}

void TableByteWriter::WriteInt(int value) {
  auto bits = static_cast<uint32_t>(value);
  size_t more = 0;
  while (more < 4 && bits >> (7 + 7 * more)) more++;
  if (more == 4) {
    bytes += static_cast<char>(0xF0);
    WriteBigEndian(bits, 4);
  } else
    WriteBigEndian(bits | (0xFF00u >> more & 0xFFu) << (8 * more), more + 1);
}

void TableByteWriter::WriteLong(int64_t value) {
  auto bits = static_cast<uint64_t>(value);
  size_t more = 0;
  while (more < 8 && bits >> (7 + 7 * more)) more++;
  if (more == 8) {
    bytes += static_cast<char>(0xFF);
    WriteBigEndian(bits, 8);
  } else
    WriteBigEndian(bits | (0xFF00ull >> more & 0xFFull) << (8 * more), more + 1);
}

void TableByteWriter::Write(const Type& type, const void* value) {
  auto floats = [&] { bytes.append(static_cast<const char*>(value), type.size); };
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
      floats();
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
    case Type::Optional:
    case Type::List:
      if (type.kind == Type::List)
        WriteInt(static_cast<int>(type.count(value)));
      else
        bytes += static_cast<char>(type.count(value));
      for (size_t i = 0; i < type.count(value); i++) Write(type.element(), type.at(const_cast<void*>(value), i));
      break;
    case Type::Map: {
      WriteInt(static_cast<int>(type.count(value)));
      struct Context {
        TableByteWriter& writer;
        const Type& type;
      } context{*this, type};
      type.each(value, &context, [](void* c, const void* key, const void* v) {
        auto& [writer, map] = *static_cast<Context*>(c);
        writer.Write(map.key(), key);
        writer.Write(map.element(), v);
      });
      break;
    }
    default:
      throw TableDataError("a field has a type that tables do not support");
  }
}
