#pragma once

#include "tools/check/ContentReading.h"

// A rule for the values at a path of an element (see ContentReading::Select). Unless it is nullable, none of
// them may be missing or empty; a rule without a test checks nothing else. A rule without a path checks the
// whole element, for example how its members fit together.
struct ValidateElement {
  using Test = std::function<void(ContentReading& content, const Json::Value& value)>;

  ValidateElement(const char* path, bool mayBeNull = false, Test sound = {}, bool readsIt = false)
      : elementPath(path), nullable(mayBeNull), test(std::move(sound)), readsAll(readsIt) {}
  void Validate(ContentReading& content, const Json::Value& element) const;

  std::string elementPath;
  bool nullable;
  Test test;
  bool readsAll;  // the test checks every member that an element may have
};

inline constexpr bool Nullable = true, ReadsAll = true;

ValidateElement ValidateBoolean(const char* elementPath, bool nullable = false);
ValidateElement ValidateEnum(const Json::EnumTable& enumeration, const char* elementPath,
                             bool nullable = false);
ValidateElement ValidateStringArrayElement(std::vector<std::string> allowed, const char* elementPath,
                                           bool nullable = false);
ValidateElement ValidateLocStringElement(const char* elementPath, bool nullable = false);
ValidateElement ValidateAssetManifestElement(const char* elementPath, bool nullable = false);
struct Range {
  double least, most = std::numeric_limits<double>::infinity();
};
inline constexpr Range anyNumber{-std::numeric_limits<double>::infinity()};
ValidateElement ValidateNumber(const char* elementPath, Range range, bool nullable = false);
// The value must be a name from these sources (NameLists or categories of records): "Mapset or Map".
ValidateElement ValidateDataSourceReference(const char* dataSourceTypes, const char* elementPath,
                                            bool nullable = false);
ValidateElement ValidateCost(const char* elementPath, bool nullable = false);     // {"Energy": 6}
ValidateElement ValidateRewards(const char* elementPath, bool nullable = false);  // a list of rewards
// The value must be a valid T; all its fields are read.
template <class T>
ValidateElement ValidateRecord(const char* elementPath, bool nullable = false) {
  return {elementPath, nullable,
          [](ContentReading& content, const Json::Value& value) { content.Read<T>(value); }, ReadsAll};
}

// Rules for data that no class describes, or that needs more rules than the types of its fields. `file` is a
// table, or a file in content/ with its folder ("server/Letters.json"); a "*" at its end stands for all files
// that begin like this. `elements` is the path to the checked elements. The rules for a file must name all
// its members: any other is a mistake, unless a class reads it. Write one static object for each, beside the
// checks of its feature:
//
//   const DataSource shelves("Shelf", "Shop", "shelves/*", {ValidateLocStringElement("Title")});
struct DataSource {
  DataSource(const char* sourceName, const char* file, const char* elements,
             std::vector<ValidateElement> rules);

  std::string sourceName, file, elements;
  std::vector<ValidateElement> rules;
};
