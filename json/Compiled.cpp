#include "json/Compiled.h"

#include "json/Compiler.h"
#include "json/FloatCompressor.h"
#include "json/Text.h"

namespace Json {

using enum CompiledValueType;

namespace {

// Visits the values in the order in which they were written, one after the other.
class ValueCheck {
 public:
  explicit ValueCheck(const FileNode& file) : _file(file) {}

  // Returns where the value ends, with all that is in it.
  size_t Check(size_t position, int depth) const {
    const size_t at = position + 1;
    switch (_file.TagAt(position)) {
      case Byte:
        return at + 1;
      case Short:
      case Float16:
        return at + 2;
      case Int:
      case Float:
        return at + 4;
      case Long:
      case Double:
        return at + 8;
      case String:
        _file.TableText(_file.Read<uint32_t>(at));
        return at + 4;
      case Data8:
        return at + 1 + _file.Read<uint8_t>(at);
      case Data16:
        return at + 2 + _file.Read<uint16_t>(at);
      case Data32:
        return at + 4 + _file.Read<uint32_t>(at);
      case Array8:
        return CheckParts(at + 1, _file.Read<uint8_t>(at), false, depth);
      case Array16:
        return CheckParts(at + 2, _file.Read<uint16_t>(at), false, depth);
      case Array32:
        return CheckParts(at + 4, _file.Read<uint32_t>(at), false, depth);
      case Object8:
        return CheckParts(at + 1, _file.Read<uint8_t>(at), true, depth);
      case Object16:
        return CheckParts(at + 2, _file.Read<uint16_t>(at), true, depth);
      case Object32:
        return CheckParts(at + 4, _file.Read<uint32_t>(at), true, depth);
      default:
        return at;
    }
  }

 private:
  size_t CheckParts(size_t slots, size_t count, bool haveKeys, int depth) const {
    if (depth == deepest)
      throw std::out_of_range("The compiled file holds too many values inside each other");
    const size_t width = haveKeys ? 8 : 4;
    size_t end = slots + count * width;
    for (size_t slot = slots; count > 0; --count, slot += width) {
      if (haveKeys) _file.TableText(_file.Read<uint32_t>(slot));
      const auto part = _file.Read<uint32_t>(slot + width - 4);
      if (part < end) throw std::out_of_range("Values of the compiled file lie over each other");
      end = Check(part, depth + 1);
    }
    return end;
  }

  const FileNode& _file;
};

}  // namespace

void CheckCompiledValues(const FileNode& file, uint32_t root) {
  const size_t end = ValueCheck(file).Check(root, 0);
  if (end > file.bytes.size()) FileNode::ThrowOutside(end);
}

void FileNode::ThrowOutside(size_t position) {
  throw std::out_of_range("Position " + std::to_string(position) + " lies outside the compiled file");
}

ValueType CompiledView::Type() const {
  constexpr ValueType types[] = {
      ValueType::Null,   ValueType::Boolean, ValueType::Boolean, ValueType::Int,    ValueType::Int,
      ValueType::Int,    ValueType::Long,    ValueType::Float,   ValueType::Float,  ValueType::String,
      ValueType::Array,  ValueType::Array,   ValueType::Array,   ValueType::Object, ValueType::Object,
      ValueType::Object, ValueType::Float,   ValueType::Int,     ValueType::Long,   ValueType::Float,
      ValueType::String, ValueType::Array,   ValueType::Object,  ValueType::Data,   ValueType::Data,
      ValueType::Data,   ValueType::Data,
  };
  const auto tag = static_cast<size_t>(_tag);
  return tag < std::size(types) ? types[tag] : ValueType::Null;
}

bool CompiledView::IsReal() const {
  return _tag == Float || _tag == Double || _tag == Float16;
}

double CompiledView::Real() const {
  if (_tag == Float) return _file.Read<float>(_position + 1);
  if (_tag == Double) return _file.Read<double>(_position + 1);
  return FloatCompressor::Uncompress(_file.Read<uint16_t>(_position + 1));
}

int64_t CompiledView::Whole() const {
  switch (_tag) {
    case BooleanTrue:
      return 1;
    case Byte:
      return _file.Read<int8_t>(_position + 1);
    case Short:
      return _file.Read<int16_t>(_position + 1);
    case Int:
      return _file.Read<int32_t>(_position + 1);
    case Long:
      return _file.Read<int64_t>(_position + 1);
    default:
      return 0;
  }
}

bool CompiledView::AsBoolean() const {
  if (IsReal()) return Real() != 0;
  if (_tag >= String && _tag <= Object32) return Size() != 0;
  return Whole() != 0;
}

int32_t CompiledView::AsInt() const {
  return IsReal() ? ToInt(Real()) : static_cast<int32_t>(Whole());
}
int64_t CompiledView::AsLong() const {
  return IsReal() ? ToLong(Real()) : Whole();
}
float CompiledView::AsFloat() const {
  return IsReal() ? static_cast<float>(Real()) : static_cast<float>(Whole());
}

std::optional<std::string> CompiledView::AsString() const {
  switch (Type()) {
    case ValueType::Boolean:
      return _tag == BooleanTrue ? "true" : "false";
    case ValueType::Int:
    case ValueType::Long:
      return std::to_string(Whole());
    case ValueType::Float:
      if (_tag == Double) return FormatDouble(Real());
      return FormatFloat(AsFloat());
    case ValueType::String:
      return RepairUtf8(Text());
    default:
      return std::nullopt;
  }
}

std::string_view CompiledView::Text() const {
  return _tag == String ? _file.TableText(_file.Read<uint32_t>(_position + 1)) : std::string_view();
}

std::string_view CompiledView::Data() const {
  if (_tag < Data8 || _tag > Data32) return {};
  return _file.Slice(_position + 1 + CountWidth(), Count());
}

int32_t CompiledView::Size() const {
  return static_cast<int32_t>(_tag == String ? Text().size() : Count());
}

uint32_t CompiledView::CountWidth() const {
  switch (_tag) {
    case Array8:
    case Object8:
    case Data8:
      return 1;
    case Array16:
    case Object16:
    case Data16:
      return 2;
    case Array32:
    case Object32:
    case Data32:
      return 4;
    default:
      return 0;
  }
}

uint32_t CompiledView::Count() const {
  switch (CountWidth()) {
    case 1:
      return _file.Read<uint8_t>(_position + 1);
    case 2:
      return _file.Read<uint16_t>(_position + 1);
    case 4:
      return _file.Read<uint32_t>(_position + 1);
    default:
      return 0;
  }
}

uint32_t CompiledView::Part(size_t offset) const {
  const auto part = _file.Read<uint32_t>(size_t{_position} + 1 + CountWidth() + offset);
  if (part <= _position || part >= _file.bytes.size()) FileNode::ThrowOutside(part);
  return part;
}

uint32_t CompiledView::Element(uint32_t index) const {
  return _tag >= Array8 && _tag <= Array32 && index < Count() ? Part(4 * size_t{index}) : 0;
}

uint32_t CompiledView::KeyEntry(uint32_t index) const {
  return _file.Read<uint32_t>(size_t{_position} + 1 + CountWidth() + 8 * size_t{index});
}

uint32_t CompiledView::Find(std::string_view key) const {
  if (_tag < Object8 || _tag > Object32) return 0;
  const uint32_t count = Count();
  uint32_t low = 0;
  if (_file.dialect == Dialect::Local) {  // not sorted
    while (low < count && Key(low) != key) ++low;
    return low < count ? Member(low) : 0;
  }

  const uint32_t hash = Compiler::FnvHash32Data(key, _file.Read<uint32_t>(saltPosition));
  const auto hashAt = [this](uint32_t index) { return _file.Read<uint32_t>(KeyEntry(index)); };
  for (uint32_t high = count; low < high;) {
    const uint32_t middle = low + (high - low) / 2;
    if (hashAt(middle) < hash)
      low = middle + 1;
    else
      high = middle;
  }
  for (; low < count && hashAt(low) == hash; ++low) {
    if (Key(low) == key) return Member(low);
  }
  return 0;
}

}  // namespace Json
