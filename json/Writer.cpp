#include "json/Writer.h"

#include <charconv>
#include <ostream>

#include "json/Base64.h"
#include "json/Dialect.h"
#include "json/Nodes.h"
#include "json/Scan.h"
#include "json/Text.h"

namespace Json {
namespace {

class TextWriter {
 public:
  TextWriter(int32_t capacity, bool pretty, std::string_view tab, Dialect dialect)
      : _dialect(dialect), _pretty(pretty), _tab(tab), _lineStart("\n") {
    NextPiece(std::clamp<size_t>(capacity, 64, Block::usualSize));
  }

  std::string Write(const Value& value) {
    WriteValue(value);
    _pieces.back().length = _at - _pieces.back().Start();
    size_t length = 0;
    for (const Piece& piece : _pieces) length += piece.length;
    std::string text;
    text.reserve(length);
    for (const Piece& piece : _pieces) text.append(piece.Start(), piece.length);
    return text;
  }

 private:
  struct FreeBlock {
    void operator()(Block* block) const { Block::Free(block); }
  };
  struct Piece {
    std::unique_ptr<Block, FreeBlock> block;
    size_t length;
    char* Start() const { return reinterpret_cast<char*>(block.get() + 1); }
  };

  // Always gets 16 bytes more than asked for, so that the next short write need not call this.
  void MakeRoom(size_t size) {
    if (static_cast<size_t>(_end - _at) < size + scanWidth)
      NextPiece(std::max<size_t>(size + scanWidth, Block::usualSize));
  }

  void NextPiece(size_t size) {
    if (!_pieces.empty()) _pieces.back().length = _at - _pieces.back().Start();
    _pieces.push_back({std::unique_ptr<Block, FreeBlock>(Block::Make(size)), 0});
    _at = _pieces.back().Start();
    _end = _at + size;
  }

  void Put(char c) { *_at++ = c; }
  void Put(std::string_view text) {
    MakeRoom(text.size());
    std::memcpy(_at, text.data(), text.size());
    _at += text.size();
  }

  template <class T>
  void PutNumber(T number) {
    _at = std::to_chars(_at, _at + 20, number).ptr;
  }

  void WriteValue(const Value& value) {
    MakeRoom(32);
    switch (value.Type()) {
      case ValueType::Null:
        return Put("null");
      case ValueType::Boolean:
        return Put(value.AsBoolean() ? "true" : "false");
      case ValueType::Int:
        return PutNumber(value.AsInt());
      case ValueType::Long:
        return PutNumber(value.AsLong());
      case ValueType::Float:
        _at = FormatFloat(_at, value.AsFloat());
        return;
      case ValueType::String:
        return WriteString(value.View());
      case ValueType::Data:
        Put('<');
        Put(ToBase64(*value.AsData()));
        Put('>');
        return;
      case ValueType::Array: {
        bool empty = true;
        Put('[');
        ForEachElement(value, [&](const Value& item) {
          Separate(empty);
          WriteValue(item);
        });
        return Close(empty, ']');
      }
      case ValueType::Object: {
        bool empty = true;
        Put('{');
        ForEachMember(value, [&](std::string_view key, const Value& item) {
          Separate(empty);
          WriteName(key);
          Put(_pretty ? " : " : ":");
          WriteValue(item);
        });
        return Close(empty, '}');
      }
    }
  }

  // Indents each line by one tab for every container around it.
  void Separate(bool& first) {
    MakeRoom(2);
    if (!first) Put(',');
    if (!_pretty) {
      first = false;
      return;
    }
    if (first) _lineStart += _tab;
    first = false;
    Put(_lineStart);
  }

  void Close(bool empty, char bracket) {
    if (_pretty && !empty) {
      _lineStart.resize(_lineStart.size() - _tab.size());
      Put(_lineStart);
    }
    MakeRoom(1);
    Put(bracket);
  }

  void WriteString(std::string_view text) {
    const char* from = text.data();
    const char* const end = from + text.size();
    MakeRoom(text.size() + 2);
    Put('"');
    while (true) {
      while (end - from >= scanWidth) {
        const int plain = CountUnescaped(from);
        std::memcpy(_at, from, scanWidth);
        _at += plain;
        from += plain;
        if (plain < scanWidth) break;
      }
      while (from < end && !IsEscaped(*from)) Put(*from++);
      if (from == end) break;
      // Makes room for twice as much, or a long text would need a new piece for each escape.
      const size_t rest = end - from + 7;
      if (static_cast<size_t>(_end - _at) < rest + scanWidth) MakeRoom(2 * rest);
      PutEscaped(*from++);
    }
    Put('"');
  }

  void WriteName(std::string_view name) {
    if (_dialect == Dialect::Json) return WriteString(name);
    Put('"');
    Put(name);
    Put('"');
  }

  void PutEscaped(char c) {
    if (_dialect == Dialect::Local && c != '"') return Put(c);
    Put('\\');
    if (c == '"' || c == '\\') return Put(c);
    if (c == '\n' || c == '\r' || c == '\t') return Put(c == '\n' ? 'n' : c == '\r' ? 'r' : 't');
    for (const char digit : {'u', '0', '0', "01"[c >> 4], "0123456789abcdef"[c & 15]}) Put(digit);
  }

  std::vector<Piece> _pieces;
  char* _at;
  char* _end;
  Dialect _dialect;
  bool _pretty;
  std::string_view _tab;
  std::string _lineStart;
};

void Send(const std::string& text, std::ostream& stream) {
  stream << text << std::flush;
  if (!stream) throw std::ios_base::failure("A JSON text could not be written");
}

}  // namespace

std::string WriteText(const Value& value, bool pretty, std::string_view tab, int32_t capacity,
                      Dialect dialect) {
  return TextWriter(capacity, pretty, tab, dialect).Write(value);
}

std::string Writer::Write(const Value& value, bool prettyPrint, std::string_view tab,
                          int32_t startingCapacity) {
  return WriteText(value, prettyPrint, tab, startingCapacity, Dialect::Json);
}

void Writer::Write(const Value& value, std::ostream& stream, bool prettyPrint, std::string_view tab,
                   int32_t startingCapacity) {
  Send(Write(value, prettyPrint, tab, startingCapacity), stream);
}

std::future<void> Writer::WriteAsync(const Value& value, std::function<void(std::string)> callback,
                                     bool prettyPrint, std::string tab, int32_t startingCapacity) {
  return std::async(std::launch::async, [=, own = Factory::Clone(value), tab = std::move(tab)] {
    std::string text = Write(own, prettyPrint, tab, startingCapacity);
    if (callback) callback(std::move(text));
  });
}

std::future<void> Writer::WriteAsync(const Value& value, std::ostream& stream, std::function<void()> callback,
                                     bool prettyPrint, std::string tab, int32_t startingCapacity) {
  const auto send = [&stream, callback = std::move(callback)](const std::string& text) {
    Send(text, stream);
    if (callback) callback();
  };
  return WriteAsync(value, send, prettyPrint, std::move(tab), startingCapacity);
}

}  // namespace Json
