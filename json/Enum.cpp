#include "json/Enum.h"

#include "json/Text.h"

namespace Json {
namespace {

thread_local std::vector<int32_t> noted;

}  // namespace

EnumMemberValue::EnumMemberValue() : EnumMemberValue(noted.empty() ? 0 : noted.back() + 1) {}
EnumMemberValue::EnumMemberValue(int32_t value) : _value(value) {
  noted.push_back(value);
}

EnumTable::EnumTable(std::string_view name, std::string_view members) : _name(name) {
  int depth = 0;
  size_t start = 0;
  for (size_t i = 0; i <= members.size(); ++i) {
    const char c = i < members.size() ? members[i] : ',';
    depth += (c == '(') - (c == ')');
    if (c != ',' || depth > 0) continue;
    const std::string_view member = members.substr(start, i - start);
    _members.push_back({Trim(member.substr(0, member.find('='))), noted.at(_members.size())});
    start = i + 1;
  }
  noted.clear();
}

std::string EnumTable::Expected() const {
  std::string text = "a name of " + std::string(_name) + " is expected";
  for (const Member& member : _members)
    text.append(&member == &_members.front() ? ": " : ", ").append(member.name);
  return text;
}

std::string_view EnumTable::NameOf(int32_t value) const {
  const auto found = std::ranges::find(_members, value, &Member::value);
  return found == _members.end() ? std::string_view() : found->name;
}

std::optional<int32_t> EnumTable::Find(std::string_view name) const {
  const auto found = std::ranges::find(_members, name, &Member::name);
  if (found == _members.end()) return std::nullopt;
  return found->value;
}

std::optional<int32_t> EnumTable::Read(std::string_view text) const {
  text = Trim(text);
  if (const std::optional<int32_t> value = Find(text)) return value;
  if (text.find(',') == text.npos) {
    return ParseInteger(text, std::numeric_limits<int32_t>::min(), std::numeric_limits<int32_t>::max());
  }
  int32_t together = 0;
  while (true) {
    const size_t comma = text.find(',');
    const std::optional<int32_t> value = Find(Trim(text.substr(0, comma)));
    if (!value) return std::nullopt;
    together |= *value;
    if (comma == text.npos) return together;
    text.remove_prefix(comma + 1);
  }
}

}  // namespace Json
