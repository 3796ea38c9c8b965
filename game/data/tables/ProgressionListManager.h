#pragma once

#include "json/Type.h"

struct ProgressionEntry {
  float Limit = 0;
  std::string Value;

  std::string DumpToString() const;
  static void Describe(Type<ProgressionEntry>& type);
};

// Texts for ranges of numbers. The first entry whose limit is above the number counts.
struct ProgressionData {
  std::vector<ProgressionEntry> Progression;
  std::string Default;  // for numbers above all limits

  const std::string& GetValue(float limit) const;
  std::string DumpToString() const;
};

// Lists of this kind by name, from "Data/Progressions" in the package. Without that file, there are none.
class ProgressionListManager {
 public:
  ProgressionListManager();  // throws Json::ParseException if the file is unreadable
  explicit ProgressionListManager(const Json::Value& lists);

  std::string GetProgressionValue(std::string_view tableName, float value) const;  // "" for an unknown list
  std::string DumpToString() const;

 private:
  Json::OrderedMap<ProgressionData> _lists;
};
