#pragma once

#include "json/Dialect.h"
#include "json/Nodes.h"

// How compiled files are laid out and read. Only for the files of this folder.
namespace Json {

enum class CompiledValueType : uint8_t {
  Null,
  BooleanTrue,
  BooleanFalse,
  Byte,
  Short,
  Int,
  Long,
  Float,
  Double,
  String,
  Array8,
  Array16,
  Array32,
  Object8,
  Object16,
  Object32,
  Float16,
  IntZero,
  LongZero,
  FloatZero,
  StringZero,
  ArrayZero,
  ObjectZero,
  Data8,
  Data16,
  Data32,
  DataZero,
};

constexpr std::string_view compiledMagic = "QJSN";
constexpr uint32_t versionPosition = 4;
constexpr uint32_t saltPosition = 8;
constexpr uint32_t rootPosition = 12;
constexpr uint32_t hashPosition = 16;
constexpr uint32_t headerSize = 20;

struct FileNode : Node {
  std::shared_ptr<const std::string> owner;  // of the bytes
  std::string_view bytes;                    // of the whole file
  Dialect dialect = Dialect::Json;

  FileNode(std::shared_ptr<const std::string> file, Dialect dialect)
      : owner(std::move(file)), bytes(*owner), dialect(dialect) {}

  // Throws std::out_of_range instead of reading outside the file.
  template <class T>
  T Read(size_t position) const {
    if (position + sizeof(T) > bytes.size()) ThrowOutside(position);
    T number;
    std::memcpy(&number, bytes.data() + position, sizeof number);
    return number;
  }
  std::string_view Slice(size_t position, size_t length) const {
    if (position + length > bytes.size()) ThrowOutside(position);
    return bytes.substr(position, length);
  }
  // An entry of the table: the text's hash, its length, its bytes.
  std::string_view TableText(size_t entry) const { return Slice(entry + 8, Read<uint32_t>(entry + 4)); }
  // Null for a type that the file's dialect does not have.
  CompiledValueType TagAt(size_t position) const {
    const auto tag = Read<CompiledValueType>(position);
    return dialect == Dialect::Local && tag > CompiledValueType::Object32 ? CompiledValueType::Null : tag;
  }
  [[noreturn]] static void ThrowOutside(size_t position);
};

// One value of a file. The values in a container always come after it, so even a damaged file has no cycles.
class CompiledView {
 public:
  CompiledView(const FileNode& file, uint32_t position)
      : _file(file), _position(position), _tag(file.TagAt(position)) {}
  explicit CompiledView(const Value& value)
      : CompiledView(*static_cast<FileNode*>(Node::Of(value)), Node::OffsetOf(value)) {}

  ValueType Type() const;
  bool AsBoolean() const;
  int32_t AsInt() const;
  int64_t AsLong() const;
  float AsFloat() const;
  std::optional<std::string> AsString() const;
  std::string_view Text() const;
  std::string_view Data() const;
  int32_t Size() const;

  // Containers; the position of a part, or 0 if there is none.
  uint32_t Count() const;
  uint32_t Element(uint32_t index) const;
  uint32_t Member(uint32_t index) const { return Part(8 * size_t{index} + 4); }
  std::string_view Key(uint32_t index) const { return _file.TableText(KeyEntry(index)); }
  uint32_t Find(std::string_view key) const;

 private:
  bool IsReal() const;
  double Real() const;
  int64_t Whole() const;
  uint32_t CountWidth() const;
  uint32_t Part(size_t offset) const;
  uint32_t KeyEntry(uint32_t index) const;

  const FileNode& _file;
  uint32_t _position;
  CompiledValueType _tag;
};

// Throws std::out_of_range unless everything below the root is inside the file and can be visited: nothing is
// nested too deeply, and no value is part of two others, which would let a small file contain a huge tree.
void CheckCompiledValues(const FileNode& file, uint32_t root);

}  // namespace Json
