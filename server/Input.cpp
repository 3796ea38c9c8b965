#include "server/Input.h"

#include "server/Text.h"

void Input::Refuse(const std::string& expected) const {
  throw Refusal("\"" + _place + "\" must be " + expected);
}

Input Input::operator[](std::string_view member) const {
  if (IsGiven() && !_value.IsObject()) Refuse("an object");
  return Input(_value[member], (_place.empty() ? "" : _place + ".") + Printable(member));
}

std::string Input::Text(size_t longest) const {
  if (!_value.IsString() || _value.View().size() > longest)
    Refuse("a text of at most " + std::to_string(longest) + " bytes");
  return _value.Text();
}

std::string Input::Line(size_t longest) const {
  std::string text = Text(longest);
  std::ranges::replace(text, '\n', ' ');
  return text;
}

int64_t Input::Number(int64_t lowest, int64_t highest) const {
  if (!(_value.IsInt() || _value.IsLong()) || _value.AsLong() < lowest || _value.AsLong() > highest)
    Refuse("a number from " + std::to_string(lowest) + " to " + std::to_string(highest));
  return _value.AsLong();
}

int32_t Input::Int(int32_t lowest, int32_t highest) const {
  return static_cast<int32_t>(Number(lowest, highest));
}

bool Input::Flag() const {
  if (IsGiven() && !_value.IsBoolean()) Refuse("true or false");
  return _value.AsBoolean();
}

std::vector<Input> Input::List(int32_t most) const {
  if (IsGiven() && (!_value.IsArray() || _value.Size() > most))
    Refuse("a list of at most " + std::to_string(most));
  std::vector<Input> items;
  for (const Json::Value item : _value.Elements())
    items.emplace_back(item, _place + "[" + std::to_string(items.size()) + "]");
  return items;
}

std::vector<std::pair<std::string, Input>> Input::Members(int32_t most) const {
  constexpr size_t longestName = 200;
  if (IsGiven() && (!_value.IsObject() || _value.Size() > most))
    Refuse("an object of at most " + std::to_string(most) + " members");
  std::vector<std::pair<std::string, Input>> members;
  for (const auto& [name, value] : _value.Members()) {
    if (name.size() > longestName) Refuse("an object with shorter names");
    members.emplace_back(name, (*this)[name]);
  }
  return members;
}

Json::Value Input::Whole(size_t longest) const {
  if (WriteJson(_value).size() > longest) Refuse("at most " + std::to_string(longest) + " bytes long");
  return _value;
}
