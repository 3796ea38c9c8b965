#pragma once

#include "tools/check/ContentReading.h"

size_t EndOfQuote(std::string_view code, size_t begin);
// Visits each quoted text in a line of code, with the code before and after it. Ignores comments.
using VisitQuote =
    std::function<void(std::string_view before, std::string_view name, std::string_view after)>;
void ForEachQuote(std::string_view line, const VisitQuote& visit);

// json["Name"]
inline bool IsMember(std::string_view before, std::string_view after) {
  return before.ends_with('[') && after.starts_with(']');
}

// Visits each file or each line in a folder of the code ("game"); "" stands for all folders.
using VisitSource = std::function<void(const std::string& path, const std::string& source)>;
void ForEachSource(const ContentReading& content, std::string_view folder, const VisitSource& visit);
using VisitLine = std::function<void(const std::string& path, int32_t number, std::string_view line)>;
void ForEachLine(const ContentReading& content, std::string_view folder, const VisitLine& visit);
