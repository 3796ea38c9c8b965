#pragma once

#include "json/Type.h"

struct ProgressionEntry {
  float Limit = 0;
  std::string Value;

  std::string DumpToString() const;
  static void Describe(Type<ProgressionEntry>& type);
};

// Steps from numbers to texts: the first one whose limit lies above the number counts.
struct ProgressionData {
  std::vector<ProgressionEntry> Progression;
  std::string Default;  // above all of them

  const std::string& GetValue(float limit) const;
  std::string DumpToString() const;
};

// Such lists by name, from the package's "Data/Progressions". Without that file there are none.
class ProgressionListManager {
 public:
  ProgressionListManager();  // throws Json::ParseException if it does not read
  explicit ProgressionListManager(const Json::Value& lists);

  std::string GetProgressionValue(std::string_view tableName, float value) const;  // "" for an unknown list
  std::string DumpToString() const;

 private:
  Json::OrderedMap<ProgressionData> _lists;
};
