#pragma once

#include "tools/check/ContentReading.h"

size_t EndOfQuote(std::string_view code, size_t begin);
// What stands between quotes in a line of code that is no comment, with the text before and behind it.
using VisitQuote =
    std::function<void(std::string_view before, std::string_view name, std::string_view after)>;
void ForEachQuote(std::string_view line, const VisitQuote& visit);

// json["Name"]
inline bool IsMember(std::string_view before, std::string_view after) {
  return before.ends_with('[') && after.starts_with(']');
}

// Each file and each line of a folder of the code ("game") or, with "", of all.
using VisitSource = std::function<void(const std::string& path, const std::string& source)>;
void ForEachSource(const ContentReading& content, std::string_view folder, const VisitSource& visit);
using VisitLine = std::function<void(const std::string& path, int32_t number, std::string_view line)>;
void ForEachLine(const ContentReading& content, std::string_view folder, const VisitLine& visit);
