#include "json/CompiledWriter.h"

#include "json/Compiler.h"

namespace Json {

using Tag = CompiledValueType;

CompiledWriter::CompiledWriter(uint32_t fileVersion, uint32_t salt) : _file(compiledMagic) {
  Put(fileVersion);
  Put(salt);
  Put(uint32_t{0});  // the root's position
  Put(uint32_t{0});  // the hash
}

uint32_t CompiledWriter::Position() const {
  if (_file.size() > std::numeric_limits<uint32_t>::max())
    throw std::length_error("A compiled file is too large");
  return static_cast<uint32_t>(_file.size());
}

void CompiledWriter::PutText(std::string_view text, uint32_t hash) {
  Put(hash);
  Put(static_cast<uint32_t>(text.size()));
  PutBytes(text);
}

std::string CompiledWriter::Finish() {
  uint32_t fileVersion;
  std::memcpy(&fileVersion, _file.data() + versionPosition, sizeof fileVersion);
  PutAt(hashPosition, HashCompiled(_file, fileVersion));
  return std::move(_file);
}

// Numbers at the limits of a width use the next wider one.
void CompiledWriter::PutWhole(int64_t number, bool isInt) {
  const auto fits = [number](int64_t limit) { return number > -limit && number < limit - 1; };
  if (fits(128))
    Put(Tag::Byte, static_cast<int8_t>(number));
  else if (fits(32768))
    Put(Tag::Short, static_cast<int16_t>(number));
  else if (isInt || fits(int64_t{1} << 31))
    Put(Tag::Int, static_cast<int32_t>(number));
  else
    Put(Tag::Long, number);
}

// The two wider forms of a tag have the next two numbers.
void CompiledWriter::PutCount(Tag narrow, size_t count) {
  const auto wider = [narrow](int by) { return static_cast<Tag>(static_cast<int>(narrow) + by); };
  if (count <= 254)
    Put(narrow, static_cast<uint8_t>(count));
  else if (count <= 65534)
    Put(wider(1), static_cast<uint16_t>(count));
  else
    Put(wider(2), static_cast<uint32_t>(count));
}

uint32_t CompiledWriter::PutSlots(size_t count) {
  const uint32_t first = Position();
  _file.append(4 * count, '\0');
  return first;
}

uint32_t HashCompiled(std::string_view file, uint32_t fileVersion) {
  const auto read = [file](uint32_t position) {
    uint32_t number;
    std::memcpy(&number, file.data() + position, sizeof number);
    return number;
  };
  const uint32_t root = read(rootPosition);
  const uint32_t version = Compiler::FnvHash32UInt(fileVersion, read(saltPosition));
  const uint32_t table = Compiler::FnvHash32Data(file.substr(headerSize, root - headerSize), version);
  const uint32_t middle = Compiler::FnvHash32UInt(root, Compiler::FnvHash32UInt(table, version));
  return Compiler::FnvHash32Data(file.substr(root), middle);
}

}  // namespace Json
