#pragma once

#include "server/Refusal.h"

// What a client has sent, or a part of it. Every read names the expected type and a limit. If the value does
// not fit, a Refusal names its place.
//
//   call.body["name"].Text(60)
//   for (const Input& id : call.body["ids"].List(100)) ... id.Text()
//   for (const auto& [item, count] : call.body["XPItems"].Members(50)) ... count.Number(0, 1000)
class Input {
 public:
  explicit Input(Json::Value value, std::string place = "")
      : _value(std::move(value)), _place(std::move(place)) {}

  Input operator[](std::string_view member) const;
  bool IsGiven() const { return !_value.IsNull(); }
  Input Or(Json::Value otherwise) const { return Input(IsGiven() ? _value : otherwise, _place); }

  std::string Text(size_t longest = 200) const;
  std::string Line(size_t longest) const;  // a text, with line breaks replaced by spaces
  int64_t Number(int64_t lowest, int64_t highest) const;
  int32_t Int(int32_t lowest = 0, int32_t highest = INT32_MAX) const;

  // If there is no value, these return false or an empty list.
  bool Flag() const;
  std::vector<Input> List(int32_t most) const;
  std::vector<std::pair<std::string, Input>> Members(int32_t most) const;

  // For data that the server only stores and returns: any value whose JSON has at most this many bytes.
  Json::Value Whole(size_t longest) const;

 private:
  [[noreturn]] void Refuse(const std::string& expected) const;

  Json::Value _value;
  std::string _place;
};
