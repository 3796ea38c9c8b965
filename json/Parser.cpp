#include "json/Parser.h"

#include <charconv>
#include <fstream>
#include <sstream>

#include "json/Text.h"

namespace Json {
namespace {

constexpr int deepest = 512;

// Columns and the excerpt count UTF-16 units.
std::string Place(std::string_view text, size_t position) {
  const int32_t length = Utf16Length(text);
  const int32_t at = Utf16Length(text.substr(0, position));
  const size_t lineStart = text.substr(0, position).rfind('\n') + 1;
  const int64_t line = 1 + std::ranges::count(text.substr(0, position), '\n');
  const int32_t column = Utf16Length(text.substr(lineStart, position - lineStart)) + (line > 1);

  std::string excerpt;
  int32_t unit = -1;
  for (const char c : text) {
    const auto byte = static_cast<unsigned char>(c);
    unit += ((byte & 0xC0) != 0x80) + (byte >= 0xF0);
    if (unit >= at - 10 && unit < std::min(at + 10, length - 1)) excerpt += c;
  }
  return "Line " + std::to_string(line) + " Column " + std::to_string(column) + "\n" + excerpt + "\n";
}

void AppendUtf8(std::string& text, uint32_t character) {
  if (character < 0x80) {
    text += static_cast<char>(character);
  } else if (character < 0x800) {
    text += static_cast<char>(0xC0 | character >> 6);
    text += static_cast<char>(0x80 | (character & 0x3F));
  } else {
    text += static_cast<char>(0xE0 | character >> 12);
    text += static_cast<char>(0x80 | (character >> 6 & 0x3F));
    text += static_cast<char>(0x80 | (character & 0x3F));
  }
}

class TextReader {
 public:
  explicit TextReader(std::string_view text) : _text(text) {}

  Value ReadDocument() {
    Value value = ReadValue();
    SkipWhitespace();
    if (Peek() != '\0') throw ParseException("End of file not found.");
    return value;
  }

 private:
  char Peek() const { return _at < _text.size() ? _text[_at] : '\0'; }

  [[noreturn]] void Fail(const char* problem, size_t position) const {
    throw ParseException(problem + Place(_text, position));
  }

  void SkipWhitespace() {
    constexpr std::string_view wide[] = {"\u0085", "\u00A0", "\u1680", "\u2000", "\u2001", "\u2002", "\u2003",
                                         "\u2004", "\u2005", "\u2006", "\u2007", "\u2008", "\u2009", "\u200A",
                                         "\u2028", "\u2029", "\u202F", "\u205F", "\u3000"};
    while (_at < _text.size()) {
      const char c = _text[_at];
      if (c == ' ' || (c >= '\t' && c <= '\r')) {
        ++_at;
        continue;
      }
      if (static_cast<unsigned char>(c) < 0x80) return;
      const auto space =
          std::ranges::find_if(wide, [&](auto one) { return _text.substr(_at).starts_with(one); });
      if (space == std::end(wide)) return;
      _at += space->size();
    }
  }

  Value ReadValue() {
    SkipWhitespace();
    const size_t start = _at;
    switch (Peek()) {
      case '\0':
        throw ParseException("Unexpected end of file");
      case '{':
      case '[': {
        if (++_depth > deepest) Fail("Too many values inside each other at ", start);
        Value value = Peek() == '{' ? ReadObject() : ReadArray();
        --_depth;
        return value;
      }
      case '"':
        return Value(ReadString());
      case 't':
        Matches("true");
        _at += 4;
        return true;
      case 'f':
        Matches("false");
        _at += 5;
        return false;
      case 'n':
        Matches("null");
        _at += 4;
        return {};
      case '}':
      case ']':
      case ':':
      case ',':
        Fail("Invalid token at ", start);
      default:
        if (Peek() != '-' && (Peek() < '0' || Peek() > '9')) Fail("Failed to parse token at ", start);
        return ReadNumber();
    }
  }

  void Matches(std::string_view word) const {
    if (!_text.substr(_at).starts_with(word)) Fail("Failed to parse token at ", _at);
  }

  // Goes to the next token; what is none fails as such.
  char NextToken() {
    SkipWhitespace();
    const char c = Peek();
    constexpr std::string_view starts("{}[]:,-0123456789\0", 18);
    if (c == '"')
      FindStringEnd();
    else if (c == 't')
      Matches("true");
    else if (c == 'f')
      Matches("false");
    else if (c == 'n')
      Matches("null");
    else if (starts.find(c) == starts.npos)
      Fail("Failed to parse token at ", _at);
    return c;
  }

  Value ReadObject() {
    Value object = Value::Object();
    ++_at;
    if (NextToken() == '}') return ++_at, object;
    while (true) {
      if (NextToken() != '"') Fail("Malformed Object at ", _at);
      const std::string key = ReadString();
      if (NextToken() != ':') Fail("Missing ':' in Object at ", _at);
      ++_at;
      object.SetItem(key, ReadValue());
      const char token = NextToken();
      if (token != ',' && token != '}') Fail("Missing ',' or '}' in Object at ", _at);
      ++_at;
      if (token == '}') return object;
    }
  }

  Value ReadArray() {
    Value array = Value::Array();
    ++_at;
    SkipWhitespace();
    if (Peek() == ']') return ++_at, array;
    while (true) {
      array.Append(ReadValue());
      const char token = NextToken();
      if (token != ',' && token != ']') Fail("Missing ',' or ']' in Array at ", _at);
      ++_at;
      if (token == ']') return array;
    }
  }

  size_t FindStringEnd() const {
    size_t end = _at + 1;
    while (end < _text.size() && _text[end] != '"') end += _text[end] == '\\' ? 2 : 1;
    if (end >= _text.size()) Fail("Failed to parse token at ", _at);
    return end;
  }

  std::string ReadString() {
    const size_t end = FindStringEnd();
    ++_at;
    std::string text;
    text.reserve(end - _at);
    while (_at < end) {
      const char c = _text[_at++];
      if (c != '\\') {
        text += c;
        continue;
      }
      constexpr std::string_view escapes = "\"/\\bfnrt";
      constexpr std::string_view meanings = "\"/\\\b\f\n\r\t";
      const char escape = _text[_at++];
      if (escape == 'u') {
        ReadCode(text);
        continue;
      }
      const size_t known = escapes.find(escape);
      if (known == escapes.npos) Fail("Unknown escape sequence at ", _at);
      text += meanings[known];
    }
    _at = end + 1;
    return text;
  }

  void ReadCode(std::string& text) {
    if (Utf16Length(_text.substr(_at, 16)) < 4) return;
    const std::string_view digits = Trim(_text.substr(_at, 4));
    uint32_t code = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), code, 16);
    if (error != std::errc() || end != digits.data() + digits.size() || (code >= 0xD800 && code < 0xE000)) {
      Fail("Unknown character code at ", _at);
    }
    AppendUtf8(text, code);
    _at += 4;
  }

  Value ReadNumber() {
    const size_t start = _at;
    _at = std::min(_text.find_first_not_of("0123456789+-.eE", start), _text.size());
    const char* first = _text.data() + start;
    const char* last = _text.data() + _at;
    if (std::string_view(first + 1, last).find_first_of("+-.eE") == std::string_view::npos) {
      int64_t number = 0;
      const auto [end, error] = std::from_chars(first, last, number);
      if (error != std::errc() || end != last) Fail("Failed to parse Int at ", start);
      if (number == static_cast<int32_t>(number)) return static_cast<int32_t>(number);
      return number;
    }
    double number = 0;
    const auto [end, error] = std::from_chars(first, last, number);
    const auto narrow = static_cast<float>(number);
    const std::string_view token(first, last);
    const bool tiny = token.find("e-") != token.npos || token.find("E-") != token.npos;
    if (error == std::errc::result_out_of_range && tiny) return 0.f;
    if (error != std::errc() || end != last || std::isinf(narrow)) Fail("Failed to parse Float at ", start);
    return narrow;
  }

  std::string_view _text;
  size_t _at = 0;
  int _depth = 0;
};

}  // namespace

Value Parser::Parse(std::string_view text) {
  return text.empty() ? Value() : TextReader(text).ReadDocument();
}

Value Parser::ParseFile(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) throw std::runtime_error("Cannot read " + path);
  std::stringstream text;
  text << file.rdbuf();
  return Parse(text.str());
}

}  // namespace Json
