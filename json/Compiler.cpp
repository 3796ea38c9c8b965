#include "json/Compiler.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include "json/Compiled.h"
#include "json/FloatCompressor.h"

namespace Json {
namespace {

using Tag = CompiledValueType;

constexpr int deepest = 512;

class FileWriter {
 public:
  FileWriter(uint32_t fileVersion, uint32_t salt) : _salt(salt) {
    _file = compiledMagic;
    Put(fileVersion);
    Put(salt);
    Put(uint32_t{0});  // the root's position
    Put(uint32_t{0});  // the hash
  }

  std::string Write(const Value& value) {
    CollectTexts(value);
    PutAt(rootPosition, Position());
    WriteValue(value);
    return std::move(_file);
  }

 private:
  struct Entry {
    uint32_t position;
    uint32_t hash;
  };

  uint32_t Position() const {
    if (_file.size() > std::numeric_limits<uint32_t>::max())
      throw std::length_error("A compiled file is too large");
    return static_cast<uint32_t>(_file.size());
  }

  template <class T>
  void Put(T number) {
    _file.append(reinterpret_cast<const char*>(&number), sizeof number);
  }
  void PutAt(uint32_t position, uint32_t number) {
    std::memcpy(_file.data() + position, &number, sizeof number);
  }

  template <class T>
  void Put(Tag tag, T number) {
    Put(tag);
    Put(number);
  }

  void CollectTexts(const Value& value) {
    switch (value.Type()) {
      case ValueType::String:
        return AddText(value.View());
      case ValueType::Array:
        for (const Value& item : value.Elements()) CollectTexts(item);
        return;
      case ValueType::Object:
        for (const auto& [key, item] : value.Members()) {
          AddText(key);
          CollectTexts(item);
        }
        return;
      default:
        return;
    }
  }

  void AddText(std::string_view text) {
    if (text.empty()) return;
    const auto [entry, isNew] = _texts.try_emplace(text, Entry{Position(), 0});
    if (!isNew) return;
    entry->second.hash = Compiler::FnvHash32Data(text, _salt);
    Put(entry->second.hash);
    Put(static_cast<uint32_t>(text.size()));
    _file += text;
  }

  void WriteValue(const Value& value) {
    switch (value.Type()) {
      case ValueType::Null:
        return Put(Tag::Null);
      case ValueType::Boolean:
        return Put(value.AsBoolean() ? Tag::BooleanTrue : Tag::BooleanFalse);
      case ValueType::Int:
      case ValueType::Long:
        return WriteWhole(value.AsLong(), value.IsInt());
      case ValueType::Float:
        return WriteReal(value.AsFloat());
      case ValueType::String:
        if (value.View().empty()) return Put(Tag::StringZero);
        return Put(Tag::String, _texts.at(value.View()).position);
      case ValueType::Data: {
        const std::string_view bytes = *value.AsData();
        if (bytes.empty()) return Put(Tag::DataZero);
        WriteCount(Tag::Data8, bytes.size());
        _file += bytes;
        return;
      }
      case ValueType::Array:
        return WriteArray(value);
      case ValueType::Object:
        return WriteObject(value);
    }
  }

  // The limits of each width are left to the next wider one.
  void WriteWhole(int64_t number, bool isInt) {
    const auto fits = [number](int64_t limit) { return number > -limit && number < limit - 1; };
    if (number == 0)
      Put(Tag::IntZero);
    else if (fits(128))
      Put(Tag::Byte, static_cast<int8_t>(number));
    else if (fits(32768))
      Put(Tag::Short, static_cast<int16_t>(number));
    else if (isInt || fits(int64_t{1} << 31))
      Put(Tag::Int, static_cast<int32_t>(number));
    else
      Put(Tag::Long, number);
  }

  void WriteReal(float number) {
    if (number == 0) return Put(Tag::FloatZero);
    const uint16_t half = FloatCompressor::Compress(number);
    if (FloatCompressor::Uncompress(half) == number) return Put(Tag::Float16, half);
    Put(Tag::Float, number);
  }

  // The two wider forms of a tag follow it.
  void WriteCount(Tag narrow, size_t count) {
    const auto wider = [narrow](int by) { return static_cast<Tag>(static_cast<int>(narrow) + by); };
    if (count <= 254)
      Put(narrow, static_cast<uint8_t>(count));
    else if (count <= 65534)
      Put(wider(1), static_cast<uint16_t>(count));
    else
      Put(wider(2), static_cast<uint32_t>(count));
  }

  void WriteArray(const Value& array) {
    const int32_t count = array.Size();
    if (count == 0) return Put(Tag::ArrayZero);
    WriteCount(Tag::Array8, count);
    uint32_t slot = Position();
    _file.append(size_t{4} * count, '\0');
    for (const Value& item : array.Elements()) {
      PutAt(slot, Position());
      slot += 4;
      WriteValue(item);
    }
  }

  void WriteObject(const Value& object) {
    std::vector<std::pair<Entry, Value>> members;
    for (const auto& [key, value] : object.Members()) {
      if (!key.empty()) members.emplace_back(_texts.at(key), value);
    }
    if (members.empty()) return Put(Tag::ObjectZero);
    std::ranges::stable_sort(members, {}, [](const auto& member) { return member.first.hash; });
    WriteCount(Tag::Object8, members.size());
    uint32_t slot = Position();
    _file.append(8 * members.size(), '\0');
    for (const auto& [key, value] : members) {
      PutAt(slot, key.position);
      PutAt(slot + 4, Position());
      slot += 8;
      WriteValue(value);
    }
  }

  uint32_t _salt;
  std::string _file;
  std::unordered_map<std::string_view, Entry> _texts;
};

uint32_t HashFile(std::string_view file, uint32_t fileVersion, uint32_t salt, uint32_t root) {
  const uint32_t version = Compiler::FnvHash32UInt(fileVersion, salt);
  const uint32_t table = Compiler::FnvHash32Data(file.substr(headerSize, root - headerSize), version);
  const uint32_t middle = Compiler::FnvHash32UInt(root, Compiler::FnvHash32UInt(table, version));
  return Compiler::FnvHash32Data(file.substr(root), middle);
}

uint32_t CheckHeader(const FileNode& file, uint32_t fileVersion) {
  const auto magic = file.Read<uint32_t>(0);
  const auto version = file.Read<uint32_t>(4);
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

// Looks at every value once. A sound file holds at least a byte for each, so one that shares its values to
// grow without end when it is walked is found out as well.
void CheckValues(const FileNode& file, uint32_t position, int depth, size_t& left) {
  if (depth > deepest) throw std::out_of_range("The compiled file holds too many values inside each other");
  if (left-- == 0) throw std::out_of_range("The compiled file holds more values than bytes");
  const CompiledView view(file, position);
  view.AsBoolean();
  view.Text();
  view.Data();
  if (view.Type() == ValueType::Array) {
    for (uint32_t i = 0; i < view.Count(); ++i) CheckValues(file, view.Element(i), depth + 1, left);
  } else if (view.Type() == ValueType::Object) {
    for (uint32_t i = 0; i < view.Count(); ++i) {
      view.Key(i);
      CheckValues(file, view.Member(i), depth + 1, left);
    }
  }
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
  std::string file = FileWriter(fileVersion, stringHashSalt).Write(value);
  uint32_t root;
  std::memcpy(&root, file.data() + rootPosition, sizeof root);
  const uint32_t hash = HashFile(file, fileVersion, stringHashSalt, root);
  std::memcpy(file.data() + rootPosition + 4, &hash, sizeof hash);
  return file;
}

Value Compiler::Parse(std::string bytes, uint32_t fileVersion) {
  auto file = std::make_unique<FileNode>(std::move(bytes));
  const uint32_t root = CheckHeader(*file, fileVersion);
  const uint32_t hash = HashFile(file->bytes, fileVersion, file->Read<uint32_t>(saltPosition), root);
  const auto stored = file->Read<uint32_t>(rootPosition + 4);
  if (hash != stored) {
    throw CompilerException("File hashes do not match: File " + std::to_string(hash) + "  Expected " +
                            std::to_string(stored));
  }
  size_t left = file->bytes.size();
  CheckValues(*file, root, 0, left);
  return RootOf(std::move(file), root);
}

Value Compiler::Open(const std::string& path, uint32_t fileVersion) {
  const int descriptor = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  struct stat status {};
  void* memory = MAP_FAILED;
  if (descriptor >= 0 && fstat(descriptor, &status) == 0 && status.st_size > 0) {
    memory = mmap(nullptr, status.st_size, PROT_READ, MAP_PRIVATE, descriptor, 0);
  }
  if (descriptor >= 0) close(descriptor);
  if (memory == MAP_FAILED) throw std::runtime_error("Cannot read " + path);
  auto file = std::make_unique<FileNode>(std::string_view(static_cast<char*>(memory), status.st_size));
  const uint32_t root = CheckHeader(*file, fileVersion);
  return RootOf(std::move(file), root);
}

}  // namespace Json
