#include "engine/device/KeyValueFile.h"

#include <charconv>

#include <fcntl.h>
#include <unistd.h>

#include "engine/base/Log.h"
#include "engine/content/FileSet.h"
#include "engine/device/Device.h"

// A line is "int\tkey\tvalue\n", with "float", "text" or "gone" in place of "int".
namespace {

std::string Escape(const std::string& text) {
  std::string escaped;
  for (const char c : text) {
    if (c == '\\') {
      escaped += "\\\\";
    } else if (c == '\t') {
      escaped += "\\t";
    } else if (c == '\n') {
      escaped += "\\n";
    } else {
      escaped += c;
    }
  }
  return escaped;
}

std::string Unescape(std::string_view text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] != '\\' || i + 1 == text.size()) {
      plain += text[i];
      continue;
    }
    const char c = text[++i];
    plain += c == 't' ? '\t' : c == 'n' ? '\n' : c;
  }
  return plain;
}

template <class T>
std::string Digits(T number) {
  char digits[32];
  return {digits, std::to_chars(digits, std::end(digits), number).ptr};
}

template <class T>
std::optional<KeyValueFile::Value> Number(std::string_view digits) {
  T number{};
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
  if (error != std::errc() || end != digits.data() + digits.size()) return std::nullopt;
  return number;
}

std::string Line(const std::string& key, const KeyValueFile::Value& value) {
  if (const int32_t* number = std::get_if<int32_t>(&value)) {
    return "int\t" + Escape(key) + "\t" + Digits(*number) + "\n";
  }
  if (const float* number = std::get_if<float>(&value)) {
    return "float\t" + Escape(key) + "\t" + Digits(*number) + "\n";
  }
  return "text\t" + Escape(key) + "\t" + Escape(std::get<std::string>(value)) + "\n";
}

}  // namespace

void KeyValueFile::Apply(std::string_view line) {
  const size_t first = line.find('\t');
  if (first == std::string_view::npos) return;
  const size_t second = line.find('\t', first + 1);
  const std::string_view kind = line.substr(0, first);
  const std::string key = Unescape(line.substr(first + 1, second - first - 1));
  if (kind == "gone") _values.erase(key);
  if (second == std::string_view::npos) return;

  const std::string_view rest = line.substr(second + 1);
  std::optional<Value> value;
  if (kind == "int") value = Number<int32_t>(rest);
  if (kind == "float") value = Number<float>(rest);
  if (kind == "text") value = Unescape(rest);
  if (value) _values[key] = std::move(*value);
}

void KeyValueFile::Open() {
  if (_opened) return;
  _opened = true;
  if (Device::DataFolder().empty()) return;
  const std::string path = Device::DataFolder() + "/" + _name;

  const std::string history = ReadFile(path).value_or("");
  size_t lines = 0;
  size_t begin = 0;
  for (size_t end; (end = history.find('\n', begin)) != std::string::npos; begin = end + 1) {
    Apply(std::string_view(history).substr(begin, end - begin));
    ++lines;
  }
  // Rewrites the file if its last line was cut off, or if a long history makes it slow to read.
  if (begin != history.size() || lines > 2 * _values.size() + 200) {
    std::string present;
    for (const auto& [key, value] : _values) present += Line(key, value);
    WriteFile(path, present, _mode);
  }
  _journal = open(path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, _mode);
  if (_journal < 0) Log::Error("Cannot open " + path + ": " + std::strerror(errno));
}

void KeyValueFile::Append(const std::string& line) {
  if (_journal < 0) return;
  _unwritten += line;
  const off_t before = lseek(_journal, 0, SEEK_END);
  const ssize_t written = write(_journal, _unwritten.data(), _unwritten.size());
  if (written == std::ssize(_unwritten)) return _unwritten.clear();
  // A full disk is only a warning: the application tells the player, who can do something about it.
  const std::string text = "A change could not be stored in " + _name;
  written >= 0 || errno == ENOSPC ? Log::Warning(text + ": the disk is full")
                                  : Log::Error(text + ": " + std::strerror(errno));
  // Half a line would also spoil the next one.
  if (ftruncate(_journal, before) != 0) Log::Error(_name + " is damaged: " + std::strerror(errno));
}

const KeyValueFile::Value* KeyValueFile::Get(const std::string& key) {
  Open();
  const auto known = _values.find(key);
  return known == _values.end() ? nullptr : &known->second;
}

void KeyValueFile::Set(const std::string& key, Value value) {
  Open();
  const auto known = _values.find(key);
  if (known != _values.end() && known->second == value) return;
  Append(Line(key, value));
  _values[key] = std::move(value);
}

void KeyValueFile::Delete(const std::string& key) {
  Open();
  if (_values.erase(key)) Append("gone\t" + Escape(key) + "\n");
}

void KeyValueFile::DeleteAll() {
  Open();
  _values.clear();
  _unwritten.clear();
  if (_journal >= 0 && ftruncate(_journal, 0) != 0) Log::Error(_name + " could not be emptied");
}

void KeyValueFile::Save() {
  if (!_unwritten.empty()) Append("");
  if (_journal >= 0) fsync(_journal);
}

void KeyValueFile::Reload() {
  if (_journal >= 0) close(_journal);
  _journal = -1;
  _opened = false;
  _values.clear();
  _unwritten.clear();
}
