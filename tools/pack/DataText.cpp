#include "tools/pack/Data.h"

namespace {

void WriteString(std::string& text, std::string_view string) {
  constexpr char digits[] = "0123456789abcdef";
  text += '"';
  for (const char c : string) {
    if (c >= 0 && c < ' ') {
      text += {'\\', 'u', '0', '0', digits[c >> 4], digits[c & 15]};
      continue;
    }
    if (c == '"' || c == '\\') text += '\\';
    text += c;
  }
  text += '"';
}

void WriteValue(std::string& text, const Json::Value& value) {
  const char* separator = "";
  if (value.IsArray()) {
    text += '[';
    for (const Json::Value item : value.Elements()) WriteValue(text += std::exchange(separator, ","), item);
    text += ']';
  } else if (value.IsObject()) {
    text += '{';
    for (const auto [key, item] : value.Members()) {
      WriteString(text += std::exchange(separator, ","), key);
      WriteValue(text += ':', item);
    }
    text += '}';
  } else if (value.IsString()) {
    WriteString(text, value.View());
  } else {
    const std::string word = value.AsString().value_or("null");
    text += word;
    if (value.IsFloat() && word.find_first_of(".E") == word.npos) text += ".0";
  }
}

}  // namespace

std::string DataText(const Json::Value& table) {
  std::string text;
  WriteValue(text, table);
  return text;
}
