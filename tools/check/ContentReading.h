#pragma once

#include <deque>
#include <set>

#include "engine/content/FileSet.h"
#include "json/Type.h"
#include "tools/check/ValidationReport.h"

// Reads the packed content strictly. It knows all that there is to be named, and where it is reading: a
// problem is printed with the file that it was written in and its place there.
//
// Records, layouts and the code need no check of their own: a field says what it names by its type (TextId,
// SpriteId, AssetId, Id<ArenaPrototype>). A feature with a table adds a file to this folder, with a
// DataSource for what can be said of single values, and otherwise with a Check:
//
//   const Check check([](ContentReading& content) { content.Read<Shop>(content.Open("Shop")); });
//   const NameList shelves("shelf", [](const ContentReading& content) { return ...; });
class ContentReading final : public Json::Reading {
 public:
  ContentReading(const std::string& content, const std::string& package, std::vector<std::string> code);
  bool RunChecks();  // true if all is sound; writes the package's validation_log.txt

  const std::string& Package() const { return _package; }
  const std::vector<std::string>& Files() const { return _files; }  // of the content
  const std::vector<std::string>& CodeFolders() const { return _code; }
  std::vector<std::string> TableNames() const;
  Json::Value Table(const std::string& name) const;
  Json::Value Records(std::string_view category) const { return Table("ProtoDB")[category]; }
  Json::Value File(const std::string& file) const;

  // From here on, problems are those of that table or that file of the content, which is returned.
  Json::Value Open(const std::string& table);
  Json::Value OpenFile(const std::string& file);
  void Blame(std::string path);  // the same for what is no JSON, by its path from the repository's root

  // By the list of T's fields. Members that are left out must be right, too, as they are then.
  template <class T>
  T Read(const Json::Value& value) {
    if (_place.empty()) _readByClass.insert(FileOfTable());
    T data{};
    Json::FieldOf<T>::Read(data, value, *this);
    return data;
  }
  template <class T>
  T Read(const Json::Value& object, std::string_view key) {
    Enter(key);
    T data = Read<T>(object[key]);
    Leave();
    return data;
  }

  // The same for a file that only changes what it names.
  template <class T>
  T ReadWritten(const Json::Value& value) {
    _readsDefaults = false;
    T data = Read<T>(value);
    _readsDefaults = true;
    return data;
  }
  bool IsReadByClass(const std::string& file) const { return _readByClass.contains(file); }

  // All keep track of the place. Each visits the members of an object or the elements of a list, EachText
  // the texts at any depth.
  using Visit = std::function<void(const Json::Value& value)>;
  void In(const Json::Value& object, std::string_view key, const Visit& visit);
  void Each(const Json::Value& parts, const Visit& visit);
  void EachText(const Json::Value& value, const Visit& visit);
  // Visits what a path leads to: "=>" is every item of a list, a name that ends with "*" every member that
  // begins so. "Maps=>Name", "Nodes/Node*/Type"; "" is the value itself. A missing member is visited as null.
  void Select(const Json::Value& value, std::string_view path, const Visit& visit);
  // Opens the database, and visits the items of that list in every record of a category.
  void EachInRecords(std::string_view category, std::string_view list, const Visit& visit);
  const std::string& Key() const { return _place.back(); }  // of what is being visited

  // Counts what is being visited among the elements of that source.
  void Validate(const std::string& source, const std::function<void()>& validate);

  // `what` is a NameList's, a category of records, or several: "Mapset or Map".
  using NameSet = std::set<std::string, std::less<>>;
  const NameSet& All(std::string_view what) const;
  bool IsThere(std::string_view what, const std::string& name) const;
  // What a member names, or each item if it is a list; it may be missing or empty.
  void NamesIn(const Json::Value& object, std::string_view key, std::string_view what);
  void Costs(const Json::Value& costs);  // {"Energy": 6}; it may be missing
  void Expect(bool holds, const std::string& problem);

  void Problem(ValidationErrorType type, const std::string& text);
  void Problem(const std::string& text) override { Problem(ValidationErrorType::Uncategorized, text); }
  const ValidationReport& Report() const { return _report; }
  void Enter(std::string_view part) override { _place.emplace_back(part); }
  void Leave() override { _place.pop_back(); }
  void Names(std::string_view what, const std::string& name) override;
  bool ReadsDefaults() const override { return _readsDefaults; }

 private:
  const std::string& FileOfTable() const { return _table.empty() ? _path : _table; }
  std::string Origin() const;
  std::string Place() const;  // with its file

  const std::string _package;
  const std::vector<std::string> _code;
  const Folder _content, _tableFiles;
  const std::vector<std::string> _files;
  const Json::Value _origins;
  mutable std::map<std::string, Json::Value> _tables;
  mutable std::map<std::string, NameSet, std::less<>> _names;

  std::string _table, _path;
  std::set<std::string> _readByClass;
  bool _readsDefaults = true;
  std::deque<std::string> _place;
  std::set<std::string> _missed;  // a file is told only once of a name
  int32_t _problems = 0;
  ValidationReport _report;
};

// One static object for each check.
struct Check {
  explicit Check(void (*run)(ContentReading& content));
};

// One static object for each kind of thing that can be named; `what` is what its ids say in their What().
struct NameList {
  using List = std::vector<std::string>;
  NameList(const char* what, List (*list)(const ContentReading& content));
};

// The same for what has too many names to list them.
struct NameTest {
  NameTest(const char* what, bool (*isThere)(const ContentReading& content, const std::string& name));
};
