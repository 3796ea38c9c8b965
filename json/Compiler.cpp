#include "json/Compiler.h"

#include "json/CompiledWriter.h"
#include "json/FloatCompressor.h"

namespace Json {
namespace {

using Tag = CompiledValueType;

class FileWriter : CompiledWriter {
 public:
  FileWriter(uint32_t fileVersion, uint32_t salt) : CompiledWriter(fileVersion, salt), _salt(salt) {}

  std::string Write(const Value& value) {
    CollectTexts(value);
    StartValues();
    WriteValue(value);
    return Finish();
  }

 private:
  struct Entry {
    uint32_t position;
    uint32_t hash;
  };

  void CollectTexts(const Value& value) {
    if (value.IsString()) AddText(value.View());
    if (value.IsArray()) {
      ForEachElement(value, [this](const Value& item) { CollectTexts(item); });
    }
    if (value.IsObject()) {
      ForEachMember(value, [this](std::string_view key, const Value& item) {
        AddText(key);
        CollectTexts(item);
      });
    }
  }

  void AddText(std::string_view text) {
    if (text.empty()) return;
    const auto [entry, isNew] = _texts.try_emplace(text, Entry{Position(), 0});
    if (!isNew) return;
    entry->second.hash = Compiler::FnvHash32Data(text, _salt);
    PutText(text, entry->second.hash);
  }

  void WriteValue(const Value& value) {
    switch (value.Type()) {
      case ValueType::Null:
        return Put(Tag::Null);
      case ValueType::Boolean:
        return Put(value.AsBoolean() ? Tag::BooleanTrue : Tag::BooleanFalse);
      case ValueType::Int:
      case ValueType::Long:
        if (value.AsLong() == 0) return Put(Tag::IntZero);
        return PutWhole(value.AsLong(), value.IsInt());
      case ValueType::Float:
        return WriteReal(value.AsFloat());
      case ValueType::String:
        if (value.View().empty()) return Put(Tag::StringZero);
        return Put(Tag::String, _texts.at(value.View()).position);
      case ValueType::Data: {
        const std::string_view bytes = *value.AsData();
        if (bytes.empty()) return Put(Tag::DataZero);
        PutCount(Tag::Data8, bytes.size());
        return PutBytes(bytes);
      }
      case ValueType::Array:
        return WriteArray(value);
      case ValueType::Object:
        return WriteObject(value);
    }
  }

  void WriteReal(float number) {
    if (number == 0) return Put(Tag::FloatZero);
    const uint16_t half = FloatCompressor::Compress(number);
    if (FloatCompressor::Uncompress(half) == number) return Put(Tag::Float16, half);
    Put(Tag::Float, number);
  }

  void WriteArray(const Value& array) {
    const size_t count = array.Size();
    if (count == 0) return Put(Tag::ArrayZero);
    PutCount(Tag::Array8, count);
    uint32_t slot = PutSlots(count);
    ForEachElement(array, [&](const Value& item) {
      PutAt(std::exchange(slot, slot + 4), Position());
      WriteValue(item);
    });
  }

  void WriteObject(const Value& object) {
    std::vector<std::pair<Entry, Value>> members;
    for (const auto& [key, value] : object.Members()) {
      if (!key.empty()) members.emplace_back(_texts.at(key), value);
    }
    if (members.empty()) return Put(Tag::ObjectZero);
    std::ranges::stable_sort(members, {}, [](const auto& member) { return member.first.hash; });
    PutCount(Tag::Object8, members.size());
    uint32_t slot = PutSlots(2 * members.size());
    for (const auto& [key, value] : members) {
      PutAt(std::exchange(slot, slot + 4), key.position);
      PutAt(std::exchange(slot, slot + 4), Position());
      WriteValue(value);
    }
  }

  uint32_t _salt;
  std::unordered_map<std::string_view, Entry> _texts;
};

// Returns where the root is. Needs only the header of the file.
uint32_t CheckHeader(const FileNode& file, uint32_t fileVersion) {
  const auto magic = file.Read<uint32_t>(0);
  const auto version = file.Read<uint32_t>(versionPosition);
  const auto root = file.Read<uint32_t>(rootPosition);
  uint32_t expected;
  std::memcpy(&expected, compiledMagic.data(), sizeof expected);
  const auto fail = [](const char* problem, uint32_t found, uint32_t wanted) {
    throw Compiler::CompilerException(problem + std::to_string(found) + "  Expected " +
                                      std::to_string(wanted));
  };
  if (magic != expected) fail("Invalid Header: File ", magic, expected);
  if (version != fileVersion) {
    fail("Requested file version does not match version in file: File ", version, fileVersion);
  }
  if (root < headerSize || root >= file.bytes.size()) FileNode::ThrowOutside(root);
  return root;
}

Value RootOf(std::unique_ptr<FileNode> file, uint32_t root) {
  return Node::Make(Node::Tag::Compiled, file.release(), root);
}

}  // namespace

uint32_t Compiler::FnvHash32Data(std::string_view bytes, uint32_t start) {
  uint32_t hash = start;
  for (const char byte : bytes) hash = hash * 16777619 ^ static_cast<uint8_t>(byte);
  return hash;
}

uint32_t Compiler::FnvHash32UInt(uint32_t number, uint32_t start) {
  return FnvHash32Data({reinterpret_cast<const char*>(&number), sizeof number}, start);
}

std::string Compiler::Compile(const Value& value, uint32_t fileVersion, uint32_t stringHashSalt) {
  return FileWriter(fileVersion, stringHashSalt).Write(value);
}

Value ParseCompiled(std::shared_ptr<const std::string> bytes, uint32_t fileVersion, Dialect dialect) {
  auto file = std::make_unique<FileNode>(std::move(bytes), dialect);
  const uint32_t root = CheckHeader(*file, fileVersion);
  const uint32_t hash = HashCompiled(file->bytes, fileVersion);
  const auto stored = file->Read<uint32_t>(hashPosition);
  if (hash != stored) {
    throw Compiler::CompilerException("File hashes do not match: File " + std::to_string(hash) +
                                      "  Expected " + std::to_string(stored));
  }
  CheckCompiledValues(*file, root);
  return RootOf(std::move(file), root);
}

Value Compiler::Parse(std::string file, uint32_t fileVersion) {
  return Parse(std::make_shared<const std::string>(std::move(file)), fileVersion);
}

Value Compiler::Parse(std::shared_ptr<const std::string> file, uint32_t fileVersion) {
  return ParseCompiled(std::move(file), fileVersion, Dialect::Json);
}

}  // namespace Json
