#include "json/Parser.h"

#include <charconv>

#include "json/Dialect.h"
#include "json/File.h"
#include "json/Nodes.h"
#include "json/Scan.h"
#include "json/Text.h"

namespace Json {
namespace {

// Columns and the excerpt count UTF-16 units. Those of the first line count from 0, all others from 1.
struct Place {
  int32_t line;
  int32_t column;
};

Place PlaceOf(std::string_view text, size_t position) {
  const std::string_view before = text.substr(0, position);
  const auto line = static_cast<int32_t>(1 + std::ranges::count(before, '\n'));
  return {line, Utf16Length(before.substr(before.rfind('\n') + 1)) + (line > 1)};
}

std::string ExcerptAround(std::string_view text, size_t position) {
  const int32_t length = Utf16Length(text);
  const int32_t at = Utf16Length(text.substr(0, position));
  std::string excerpt;
  int32_t unit = -1;
  for (const char c : text) {
    const auto byte = static_cast<unsigned char>(c);
    unit += ((byte & 0xC0) != 0x80) + (byte >= 0xF0);
    if (unit >= at - 10 && unit < std::min(at + 10, length - 1)) excerpt += c;
  }
  return excerpt;
}

bool IsDigit(char c) {
  return c >= '0' && c <= '9';
}
bool IsNumberPart(char c) {
  return IsDigit(c) || c == '.' || c == 'e' || c == 'E' || c == '+' || c == '-';
}

// The handles of everything that is still being read, innermost last.
class Pile {
 public:
  ~Pile() {
    Cut(0);
    std::free(static_cast<void*>(_values));
  }
  size_t Size() const { return _size; }
  Value* From(size_t start) { return _values + start; }
  Value& Last() { return _values[_size - 1]; }
  // Where the next value is to be made.
  void* Place() {
    if (_size == _capacity) Grow();
    return _values + _size++;
  }
  void Cut(size_t size) {
    while (_size > size) _values[--_size].~Value();
  }

 private:
  void Grow() {
    _capacity = _capacity ? _capacity * 2 : 256;
    void* larger = std::realloc(static_cast<void*>(_values), _capacity * sizeof(Value));
    if (!larger) throw std::bad_alloc();
    _values = static_cast<Value*>(larger);
  }

  Value* _values = nullptr;
  size_t _size = 0;
  size_t _capacity = 0;
};

class TextReader {
 public:
  TextReader(std::string_view text, Dialect dialect)
      : _text(text),
        _at(text.data()),
        _end(text.data() + text.size()),
        _dialect(dialect),
        _arena(2 * text.size()) {}

  Value ReadDocument() {
    ReadValue();
    CheckToken();
    if (Next() != '\0') FailBriefly("End of file not found.");
    return std::move(*_pile.From(0));
  }

 private:
  [[noreturn]] void Fail(const char* problem, const char* at) const {
    const auto [line, column] = PlaceOf(_text, at - _text.data());
    const std::string place = "Line " + std::to_string(line) + " Column " + std::to_string(column);
    throw ParseException(problem + place + "\n" + ExcerptAround(_text, at - _text.data()) + "\n", line,
                         column);
  }

  [[noreturn]] void FailBriefly(const char* problem) const {
    const auto [line, column] = PlaceOf(_text, _at - _text.data());
    throw ParseException(problem, line, column);
  }

  // The first character of the next token; '\0' at the end.
  char Next() {
    if (_at != _end && *_at > ' ') return *_at;
    SkipBlanks();
    return _at < _end ? *_at : '\0';
  }

  void SkipBlanks() {
    while (_end - _at >= scanWidth) {
      const int blanks = CountBlanks(_at);
      _at += blanks;
      if (blanks < scanWidth) break;
    }
    while (_at < _end && (*_at == ' ' || (*_at >= '\t' && *_at <= '\r'))) ++_at;
    if (_at < _end && static_cast<signed char>(*_at) < 0) _at = TrimFront({_at, _end}).data();
  }

  // Reports an invalid token as such, whatever was expected in its place.
  void CheckToken() {
    const char c = Next();
    if (c == '"')
      FindStringEnd();
    else if (c == 't')
      Match("true");
    else if (c == 'f')
      Match("false");
    else if (c == 'n')
      Match("null");
    else if (c != '-' && !IsDigit(c) && std::string_view("{}[]:,\0", 7).find(c) == std::string_view::npos) {
      Fail("Failed to parse token at ", _at);
    }
  }

  [[noreturn]] void FailAtToken(const char* problem) {
    CheckToken();
    Fail(problem, _at);
  }

  void Match(std::string_view word) const {
    if (!std::string_view(_at, _end).starts_with(word)) Fail("Failed to parse token at ", _at);
  }

  void ReadValue() {
    switch (Next()) {
      case '{':
        return ReadObject();
      case '[':
        return ReadArray();
      case '"':
        return ReadString();
      case 't':
        return ReadWord("true", true);
      case 'f':
        return ReadWord("false", false);
      case 'n':
        return ReadWord("null", Value());
      case '-':
      case '0':
      case '1':
      case '2':
      case '3':
      case '4':
      case '5':
      case '6':
      case '7':
      case '8':
      case '9':
        return ReadNumber();
      case '\0':
        FailBriefly("Unexpected end of file");
      default:
        CheckToken();
        if (_dialect != Dialect::Local) Fail("Invalid token at ", _at);
        ++_at;
        new (_pile.Place()) Value();
    }
  }

  void ReadWord(std::string_view word, Value value) {
    Match(word);
    _at += word.size();
    new (_pile.Place()) Value(std::move(value));
  }

  void Enter() {
    if (++_depth > deepest) Fail("Too many values inside each other at ", _at);
    ++_at;
  }

  void ReadArray() {
    Enter();
    const size_t start = _pile.Size();
    if (Next() == ']') {
      ++_at;
    } else {
      while (true) {
        ReadValue();
        const char token = Next();
        if (token != ',' && token != ']') FailAtToken("Missing ',' or ']' in Array at ");
        ++_at;
        if (token == ']') break;
      }
    }
    --_depth;
    Value array = _arena.MakeArray({_pile.From(start), _pile.Size() - start});
    _pile.Cut(start);
    new (_pile.Place()) Value(std::move(array));
  }

  void ReadObject() {
    Enter();
    const size_t start = _pile.Size();
    bool repeated = false;
    if (Next() == '}') {
      ++_at;
    } else {
      uint64_t seen = 0;
      while (true) {
        if (Next() != '"') FailAtToken("Malformed Object at ");
        ReadString();
        const uint64_t trace = TraceOf(_pile.Last().View());
        repeated = repeated || ((seen & trace) && IsRepeated(start));
        if (repeated && _dialect == Dialect::Written)
          Fail(("\"" + _pile.Last().Text() + "\" is there twice, at ").c_str(), _at);
        seen |= trace;
        if (Next() != ':') FailAtToken("Missing ':' in Object at ");
        ++_at;
        ReadValue();
        const char token = Next();
        if (token != ',' && token != '}') FailAtToken("Missing ',' or '}' in Object at ");
        ++_at;
        if (token == '}') break;
      }
    }
    --_depth;
    auto* members = reinterpret_cast<ObjectMember*>(_pile.From(start));
    Value object = _arena.MakeObject({members, (_pile.Size() - start) / 2});
    _pile.Cut(start);
    if (repeated) static_cast<ObjectNode*>(Node::Of(object))->UniteRepeated();
    new (_pile.Place()) Value(std::move(object));
  }

  // One bit for each name. As long as these bits differ within an object, no name is repeated.
  static uint64_t TraceOf(std::string_view name) {
    if (name.empty()) return 1;
    const auto at = [name](size_t place) { return static_cast<uint8_t>(name[place]); };
    return uint64_t{1} << ((name.size() * 11 + at(0) * 5 + at(name.size() / 2) * 3 + at(name.size() - 1)) &
                           63);
  }

  // Whether the last name was there before. Large objects are checked once they are complete.
  bool IsRepeated(size_t start) {
    const size_t last = _pile.Size() - 1;
    if (last - start > 64 && _dialect != Dialect::Written) return true;
    const std::string_view name = _pile.Last().View();
    for (size_t i = start; i < last; i += 2) {
      if (_pile.From(i)->View() == name) return true;
    }
    return false;
  }

  // The next quotation mark or backslash, or the end.
  const char* SkipPlain(const char* at) const {
    while (_end - at >= scanWidth) {
      const int plain = CountPlain(at);
      at += plain;
      if (plain < scanWidth) return at;
    }
    while (at < _end && *at != '"' && *at != '\\') ++at;
    return at;
  }

  const char* FindStringEnd() const {
    const char* end = SkipPlain(_at + 1);
    while (end < _end && *end == '\\') end = SkipPlain(std::min(end + 2, _end));
    if (end >= _end) Fail("Failed to parse token at ", _at);
    return end;
  }

  void ReadString() {
    const char* text = _at + 1;
    const char* end = SkipPlain(text);
    if (end >= _end || *end == '\\') return ReadEscaped();
    _at = end + 1;
    const size_t length = end - text;
    if (length < 16 && _end - text >= 16) {
      new (_pile.Place()) Value(_arena.MakeShortText(text, static_cast<uint32_t>(length)));
      return;
    }
    Value string = _arena.MakeText({text, length});
    new (_pile.Place()) Value(std::move(string));
  }

  void ReadEscaped() {
    const char* end = FindStringEnd();
    char* const text = _arena.PlaceText(end - _at);
    char* to = text;
    for (++_at; _at < end;) {
      const size_t plain = SkipPlain(_at) - _at;
      std::memcpy(to, _at, plain);
      to += plain;
      _at += plain;
      if (_at++ == end) break;
      const char escape = *_at++;
      constexpr std::string_view escapes = "\"/\\bfnrt";
      constexpr std::string_view meanings = "\"/\\\b\f\n\r\t";
      const size_t known = escapes.find(escape);
      if (known != escapes.npos)
        *to++ = meanings[known];
      else if (escape == 'u')
        to = ReadCode(to);
      else
        Fail("Unknown escape sequence at ", _at);
    }
    _at = end + 1;
    new (_pile.Place()) Value(_arena.FinishText(to - text));
  }

  // Four hexadecimal digits, of which the outer ones may be blank. Too close to the end, they are ignored.
  char* ReadCode(char* to) {
    if (Utf16Length({_at, std::min(_at + 16, _end)}) < 4) return to;
    const std::string_view digits = Trim({_at, 4});
    uint32_t code = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), code, 16);
    if (error != std::errc() || end != digits.data() + digits.size() || (code >= 0xD800 && code < 0xE000)) {
      Fail("Unknown character code at ", _at);
    }
    _at += 4;
    return WriteUtf8(to, code);
  }

  // Up to 19 digits, with or without a point, are read on the way; the rest is left to the standard library.
  void ReadNumber() {
    const char* const start = _at;
    const bool negative = *_at == '-';
    if (negative) ++_at;
    const char* const digits = _at;
    uint64_t number = ReadDigits(0);
    const char* const point = _at;
    if (_at > digits && _at < _end && *_at == '.') {
      ++_at;
      number = ReadDigits(number);
    }
    const auto count = _at - digits;  // with the point
    if (count == 0 || count > (_at == point ? 18 : 20) || (_at < _end && IsNumberPart(*_at)))
      return ReadRareNumber(start);
    if (_at == point)
      return AddWhole(negative ? -static_cast<int64_t>(number) : static_cast<int64_t>(number));

    constexpr double powers[] = {1e0,  1e1,  1e2,  1e3,  1e4,  1e5,  1e6,  1e7,  1e8,  1e9,
                                 1e10, 1e11, 1e12, 1e13, 1e14, 1e15, 1e16, 1e17, 1e18, 1e19};
    const double real = static_cast<double>(number) / powers[_at - point - 1];
    // With more digits than a double holds, the last bits are uncertain. This rarely changes the float.
    constexpr double doubt = 0x1p-51;
    if (number >> 53 && static_cast<float>(real * (1 - doubt)) != static_cast<float>(real * (1 + doubt)))
      return ReadRareNumber(start);
    new (_pile.Place()) Value(static_cast<float>(negative ? -real : real));
  }

  // Reads on, eight digits at a time while enough text is left.
  uint64_t ReadDigits(uint64_t number) {
    while (_end - _at >= 8) {
      uint64_t eight;
      std::memcpy(&eight, _at, sizeof eight);
      const int count = CountDigits(eight);
      if (count == 0) return number;
      number = number * wholePowers[count] + NumberOf(eight, count);
      _at += count;
      if (count < 8) return number;
    }
    while (_at < _end && IsDigit(*_at)) number = number * 10 + (*_at++ - '0');
    return number;
  }

  void AddWhole(int64_t number) {
    if (number == static_cast<int32_t>(number))
      new (_pile.Place()) Value(static_cast<int32_t>(number));
    else
      new (_pile.Place()) Value(number);
  }

  void ReadRareNumber(const char* start) {
    _at = start + 1;
    while (_at < _end && IsNumberPart(*_at)) ++_at;
    if (std::all_of(start + 1, _at, IsDigit)) {
      int64_t whole = 0;
      const auto [end, error] = std::from_chars(start, _at, whole);
      if (error != std::errc() || end != _at) Fail("Failed to parse Int at ", start);
      return AddWhole(whole);
    }
    double number = 0;
    const auto [end, error] = std::from_chars(start, _at, number);
    const std::string_view token(start, _at);
    const bool tiny = token.find("e-") != token.npos || token.find("E-") != token.npos;
    if (error != std::errc() && !(error == std::errc::result_out_of_range && tiny)) number = HUGE_VAL;
    const auto narrow = static_cast<float>(number);
    if (end != _at || std::isinf(narrow)) Fail("Failed to parse Float at ", start);
    new (_pile.Place()) Value(narrow);
  }

  std::string_view _text;
  const char* _at;
  const char* _end;
  Dialect _dialect;
  int _depth = 0;
  Arena _arena;
  Pile _pile;
};

}  // namespace

Value ParseText(std::string_view text, Dialect dialect) {
  if (text.empty()) return {};
  if (!IsUtf8(text)) {
    const std::string repaired = RepairUtf8(text);
    if (dialect != Dialect::Written) return ParseText(repaired, dialect);
    const auto [line, column] = PlaceOf(text, std::ranges::mismatch(text, repaired).in1 - text.begin());
    throw ParseException("this is no UTF-8", line, column);
  }
  return TextReader(text, dialect).ReadDocument();
}

Value Parser::Parse(std::string_view text) {
  return ParseText(text, Dialect::Json);
}

Value Parser::ParseWritten(std::string_view text) {
  return ParseText(text, Dialect::Written);
}

Value Parser::ParseFile(const std::string& path) {
  return Parse(DecodeFile(ReadFile(path)));
}

Parser::Task Parser::ParseAsync(std::string text, std::function<void(Value)> callback) {
  return {std::async(std::launch::async, [text = std::move(text)] { return Parse(text); }),
          std::move(callback)};
}

bool Parser::Task::Step() {
  if (result.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return false;
  callback(result.get());
  return true;
}

}  // namespace Json
