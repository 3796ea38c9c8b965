#include "json/StringlyTypedJsonHelper.h"

#include "json/Text.h"

using Json::Value;

namespace {

std::string Escape(std::string_view text) {
  constexpr int32_t longest = 32766;
  if (Json::Utf16Length(text) > longest) throw std::invalid_argument("A text is too long for an address");
  return Json::EscapeUrl(text);
}

}  // namespace

std::string StringlyTypedJsonHelper::JsonObjectToQueryString(const Value& json, bool addLeadingAmpersand) {
  std::string query;
  for (const auto& [key, value] : json.Members()) {
    const std::optional<std::string> text = value.IsNull() ? "" : value.AsString();
    if (!text) throw std::invalid_argument("\"" + std::string(key) + "\" cannot be part of an address");
    if (!query.empty()) query += '&';
    query += Escape(key) + "=" + Escape(*text);
  }
  return addLeadingAmpersand && !query.empty() ? "&" + query : query;
}

Value StringlyTypedJsonHelper::QueryStringToJsonObject(std::string_view queryString) {
  Value json = Value::Object();
  while (true) {
    const std::string_view piece = queryString.substr(0, queryString.find('&'));
    const size_t equals = piece.find('=');
    json.SetItem(
        piece.substr(0, equals),
        equals == piece.npos ? Value() : JsonValueFromString(Json::UnescapeUrl(piece.substr(equals + 1))));
    if (piece.size() == queryString.size()) return json;
    queryString.remove_prefix(piece.size() + 1);
  }
}

Value StringlyTypedJsonHelper::QueryStringToJsonObject(
    const std::vector<std::pair<std::string, std::string>>& pairs) {
  Value json = Value::Object();
  for (const auto& [key, value] : pairs) {
    if (json.Has(key)) throw std::invalid_argument("\"" + key + "\" is there twice");
    json.SetItem(key, JsonValueFromString(Json::UnescapeUrl(value)));
  }
  return json;
}

Value StringlyTypedJsonHelper::JsonValueFromString(const std::string& value) {
  const auto is = [&value](std::string_view word) {
    return std::ranges::equal(value, word, {}, [](char c) { return c >= 'A' && c <= 'Z' ? c + 32 : c; });
  };
  if (is("true")) return true;
  if (is("false")) return false;
  return value;
}
