#pragma once

#include "json/Type.h"

// Steps from numbers to texts: the first one whose limit lies above the number counts.
struct ProgressionData {
  struct ProgressionEntry {
    float Limit = 0;
    std::string Value;
    static void Describe(Type<ProgressionEntry>& type);
  };
  std::vector<ProgressionEntry> Progression;
  std::string Default;  // above all of them

  const std::string& GetValue(float limit) const;
  static void Describe(Type<ProgressionData>& type);
};

// Such lists by name, from the package's "Data/Progressions".
class ProgressionListManager {
 public:
  ProgressionListManager();
  std::string GetProgressionValue(std::string_view tableName, float value) const;  // "" for an unknown list

 private:
  Json::OrderedMap<ProgressionData> _lists;
};
