#include "tools/check/ValidationReport.h"

void ValidationReport::Log(ValidationErrorType type, const std::string& line) {
  auto kind = std::ranges::find(_log, type, [](const auto& lines) { return lines.first; });
  if (kind == _log.end()) kind = _log.insert(kind, {type, {}});
  kind->second.push_back(line);
}

void ValidationReport::Count(const std::string& source, const std::string& element, bool valid) {
  bool& isValid = _elements[source].try_emplace(element, true).first->second;
  isValid = isValid && valid;
}

std::string ValidationReport::Summary() const {
  std::string text;
  for (const auto& [type, lines] : _log) {
    text += std::to_string(lines.size()) + " " + std::string(Json::NameOf(type)) + " validation errors\n";
  }
  return text;
}

std::string ValidationReport::Text() const {
  std::string text = Summary() + "\n\nPrototype Summary:\n";
  for (const auto& [source, elements] : _elements) {
    const auto valid = std::ranges::count_if(elements, [](const auto& element) { return element.second; });
    text += std::to_string(valid) + "/" + std::to_string(elements.size()) + " valid " + source + "\n";
  }
  text += "\n\n";
  for (const auto& [type, lines] : _log) {
    text += std::string(Json::NameOf(type)) + " Errors\n" + std::string(65, '=') + "\n";
    for (const std::string& line : lines) text += line + "\n";
    text += "\n";
  }
  return text;
}
