#include "json/local/LocalJson.h"

#include "json/CompiledWriter.h"
#include "json/Dialect.h"
#include "json/Merger.h"
#include "json/Parser.h"

namespace LocalJson {
namespace {

using Tag = Json::CompiledValueType;

// Visits the UTF-16 units of a text.
template <class Visit>
void ForEachUnit(std::string_view text, Visit visit) {
  for (size_t at = 0; at < text.size();) {
    const auto first = static_cast<uint8_t>(text[at++]);
    int following = first < 0xC0 ? 0 : first < 0xE0 ? 1 : first < 0xF0 ? 2 : 3;
    uint32_t character = following ? first & (0x3F >> following) : first;
    for (; following > 0 && at < text.size(); --following) character = character << 6 | (text[at++] & 0x3F);
    if (character >= 0x10000) {
      visit((character - 0x10000) >> 10 | 0xD800);
      character = ((character - 0x10000) & 0x3FF) | 0xDC00;
    }
    visit(character);
  }
}

class FileWriter : Json::CompiledWriter {
 public:
  FileWriter(uint32_t fileVersion, uint32_t salt) : CompiledWriter(fileVersion, salt), _salt(salt) {}

  std::string Write(const Value& value) {
    CollectTexts(value);
    StartValues();
    WriteValue(value);
    return Finish();
  }

 private:
  void CollectTexts(const Value& value) {
    if (value.IsString()) AddText(*value.AsString());
    value.ForeachArray([this](int32_t, const Value& item) { CollectTexts(item); });
    value.ForeachObject([this](std::string_view key, const Value& item) {
      AddText(std::string(key));
      CollectTexts(item);
    });
  }

  void AddText(const std::string& text) {
    if (!_texts.try_emplace(text, Position()).second) return;
    PutText(text, Compiler::FnvHash32String(text, _salt));
  }

  void WriteValue(const Value& value) {
    switch (value.Type()) {
      case ValueType::Null:
        return Put(Tag::Null);
      case ValueType::Boolean:
        return Put(value.AsBoolean() ? Tag::BooleanTrue : Tag::BooleanFalse);
      case ValueType::Int:
      case ValueType::Long:
        return PutWhole(value.AsLong(), value.IsInt());
      case ValueType::Float:
        return Put(Tag::Float, value.AsFloat());
      case ValueType::String:
        return Put(Tag::String, _texts.at(*value.AsString()));
      case ValueType::Array: {
        PutCount(Tag::Array8, value.Size());
        uint32_t slot = PutSlots(value.Size());
        value.ForeachArray([&](int32_t, const Value& item) {
          PutAt(std::exchange(slot, slot + 4), Position());
          WriteValue(item);
        });
        return;
      }
      case ValueType::Object: {
        PutCount(Tag::Object8, value.Size());
        uint32_t slot = PutSlots(size_t{2} * value.Size());
        value.ForeachObject([&](std::string_view key, const Value& item) {
          PutAt(std::exchange(slot, slot + 4), _texts.at(std::string(key)));
          PutAt(std::exchange(slot, slot + 4), Position());
          WriteValue(item);
        });
        return;
      }
    }
  }

  uint32_t _salt;
  std::unordered_map<std::string, uint32_t> _texts;
};

}  // namespace

ValueType Value::Type() const {
  const auto type = static_cast<int32_t>(_value.Type());
  return static_cast<ValueType>(_value.IsArray() || _value.IsObject() ? type - 1 : type);
}

Value Value::Wrap(Json::Value value) {
  Value wrapped;
  wrapped._value = std::move(value);
  return wrapped;
}

const Value Factory::Null{};

Value Factory::CreateArray(const std::vector<Value>& items) {
  const Json::Value array = Json::Value::Array();
  for (const Value& item : items) array.Append(item._value);
  return Value::Wrap(array);
}

Value Factory::CreateObject(const std::vector<std::pair<std::string, Value>>& members) {
  const Value object = Value::Wrap(Json::Value::Object());
  for (const auto& [key, item] : members) object.SetItem(key, item);
  return object;
}

Builder::Builder(const Value& held) : _builder(held._value) {
  _value = _builder;
}

Builder::Place& Builder::Place::operator=(const Value& item) {
  _place = Builder(item)._builder;
  return *this;
}

Builder::Place::operator Builder() const {
  Builder builder;
  builder._value = builder._builder = _place.operator Json::Builder();
  return builder;
}

void Merger::Merge(Value& target, const Value& options) {
  Json::Merger::Merge(target._value, options._value);
}

Value Parser::Parse(std::string_view text) {
  try {
    return Value::Wrap(Json::ParseText(text, Json::Dialect::Local));
  } catch (const Json::ParseException& exception) {
    throw ParseException(exception.what());
  }
}

std::string Writer::Write(const Value& value, bool prettyPrint, std::string_view tab,
                          int32_t startingCapacity) {
  return Json::WriteText(value._value, prettyPrint, tab, startingCapacity, Json::Dialect::Local);
}

std::string Compiler::Compile(const Value& value, uint32_t fileVersion, uint32_t stringHashSalt) {
  return FileWriter(fileVersion, stringHashSalt).Write(value);
}

Value Compiler::Parse(std::string file, uint32_t fileVersion) {
  try {
    auto bytes = std::make_shared<const std::string>(std::move(file));
    return Value::Wrap(Json::ParseCompiled(std::move(bytes), fileVersion, Json::Dialect::Local));
  } catch (const Json::Compiler::CompilerException& exception) {
    const std::string message = exception.what();  // without the numbers that follow
    throw CompilerException(message.substr(0, message.find(": File ")));
  }
}

uint32_t Compiler::FnvHash32String(std::string_view text, uint32_t seed) {
  uint32_t hash = seed;
  ForEachUnit(text, [&hash](uint32_t unit) { hash = hash * 16777619 ^ unit; });
  return hash;
}

}  // namespace LocalJson
