#include "json/Writer.h"

namespace Json {
namespace {

class TextWriter {
 public:
  TextWriter(std::string& text, std::string_view tab) : _text(text), _tab(tab) {}

  // A level of -1 is compact.
  void Write(const Value& value, int level) {
    switch (value.Type()) {
      case ValueType::Null:
        _text += "null";
        return;
      case ValueType::String:
        return WriteString(value.View());
      case ValueType::Data:
        return WriteData(*value.AsData());
      case ValueType::Array: {
        _text += '[';
        bool first = true;
        const int inner = level < 0 ? -1 : level + 1;
        for (const Value& item : value.Elements()) {
          Separate(first, inner);
          Write(item, inner);
        }
        return Close(first, level, ']');
      }
      case ValueType::Object: {
        _text += '{';
        bool first = true;
        const int inner = level < 0 ? -1 : level + 1;
        for (const auto& [key, item] : value.Members()) {
          Separate(first, inner);
          _text += '"';
          _text += key;
          _text += level < 0 ? "\":" : "\" : ";
          Write(item, inner);
        }
        return Close(first, level, '}');
      }
      default:
        _text += value.Text();
    }
  }

 private:
  void NewLine(int level) {
    if (level < 0) return;
    _text += '\n';
    for (int i = 0; i < level; ++i) _text += _tab;
  }

  void Separate(bool& first, int level) {
    if (!first) _text += ',';
    first = false;
    NewLine(level);
  }

  void Close(bool empty, int level, char bracket) {
    if (!empty) NewLine(level);
    _text += bracket;
  }

  void WriteString(std::string_view text) {
    _text += '"';
    for (const char c : text) {
      if (c == '"')
        _text += "\\\"";
      else if (c == '\n')
        _text += "\\n";
      else if (c == '\r')
        _text += "\\r";
      else if (c == '\t')
        _text += "\\t";
      else
        _text += c;
    }
    _text += '"';
  }

  void WriteData(std::string_view bytes) {
    constexpr char digits[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    _text += '<';
    for (size_t i = 0; i < bytes.size(); i += 3) {
      uint32_t three = 0;
      for (size_t j = 0; j < 3; ++j)
        three = three << 8 | (i + j < bytes.size() ? static_cast<uint8_t>(bytes[i + j]) : 0);
      for (size_t j = 0; j < 4; ++j) _text += i + j > bytes.size() ? '=' : digits[three >> (18 - 6 * j) & 63];
    }
    _text += '>';
  }

  std::string& _text;
  std::string_view _tab;
};

}  // namespace

std::string Writer::Write(const Value& value, bool prettyPrint, std::string_view tab,
                          int32_t startingCapacity) {
  std::string text;
  text.reserve(std::max(startingCapacity, 0));
  TextWriter(text, tab).Write(value, prettyPrint ? 0 : -1);
  return text;
}

}  // namespace Json
