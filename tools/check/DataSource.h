#pragma once

#include "tools/check/ContentReading.h"

// A rule for the values at a path of an element (see ContentReading::Select). Unless it is nullable, none may
// be missing or empty; a path alone asks for no more than that. One without a path is about the whole
// element: how its members go together, unless it reads them all.
struct ValidateElement {
  using Test = std::function<void(ContentReading& content, const Json::Value& value)>;

  ValidateElement(const char* path, bool mayBeNull = false, Test sound = {}, bool readsIt = false)
      : elementPath(path), nullable(mayBeNull), test(std::move(sound)), readsAll(readsIt) {}
  void Validate(ContentReading& content, const Json::Value& element) const;

  std::string elementPath;
  bool nullable;
  Test test;
  bool readsAll;  // it knows every member that there may be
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
// Names something of these sources, which are a NameList's or categories of records: "Mapset or Map".
ValidateElement ValidateDataSourceReference(const char* dataSourceTypes, const char* elementPath,
                                            bool nullable = false);
ValidateElement ValidateCost(const char* elementPath, bool nullable = false);     // {"Energy": 6}
ValidateElement ValidateRewards(const char* elementPath, bool nullable = false);  // a list of them
// Reads as a T, by the list of T's fields.
template <class T>
ValidateElement ValidateRecord(const char* elementPath, bool nullable = false) {
  return {elementPath, nullable,
          [](ContentReading& content, const Json::Value& value) { content.Read<T>(value); }, ReadsAll};
}

// Data that no class describes, or that must hold more than the types of their fields say. The file is a
// table, or one of content/ with its folder ("server/Letters.json"); with a "*" at its end it is every one
// that begins so. `elements` is the path to what the rules are for. All rules for a file together name its
// members: another one is a mistake, unless a class reads them. One static object for each, beside its
// feature's checks:
//
//   const DataSource shelves("Shelf", "Shop", "shelves/*", {ValidateLocStringElement("Title")});
struct DataSource {
  DataSource(const char* sourceName, const char* file, const char* elements,
             std::vector<ValidateElement> rules);

  std::string sourceName, file, elements;
  std::vector<ValidateElement> rules;
};
