#pragma once

#include <deque>
#include <set>

#include "engine/content/FileSet.h"
#include "json/Type.h"
#include "tools/check/ValidationReport.h"

// Reads the packed content and reports every mistake. It has lists of everything that can be named. Each
// problem is printed with the file in which it was written, and its place there.
//
// Records, layouts and the code are checked automatically: the type of a field says what it names (TextId,
// SpriteId, AssetId, Id<ArenaPrototype>). If a feature has a table, add a file to this folder, with a
// DataSource for rules about single values, and a Check for everything else:
//
//   const Check check([](ContentReading& content) { content.Read<Shop>(content.Open("Shop")); });
//   const NameList shelves("shelf", [](const ContentReading& content) { return ...; });
class ContentReading final : public Json::Reading {
 public:
  ContentReading(const std::string& content, const std::string& package, std::vector<std::string> code);
  bool RunChecks();  // true if there are no problems; writes the package's validation_log.txt

  const std::string& Package() const { return _package; }
  const std::vector<std::string>& Files() const { return _files; }  // of the content
  const std::vector<std::string>& CodeFolders() const { return _code; }
  std::vector<std::string> TableNames() const;
  Json::Value Table(const std::string& name) const;
  Json::Value Records(std::string_view category) const { return Table("ProtoDB")[category]; }
  Json::Value File(const std::string& file) const;

  // Opens a table or a file of the content. From now on, problems are reported for it.
  Json::Value Open(const std::string& table);
  Json::Value OpenFile(const std::string& file);
  void Blame(std::string path);  // the same for files that are not JSON, by their path in the repository

  // Reads all fields of a T. If members are missing, their default values must be valid, too.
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

  // The same for a file that only overrides some members: the defaults of all others are not checked.
  template <class T>
  T ReadWritten(const Json::Value& value) {
    _readsDefaults = false;
    T data = Read<T>(value);
    _readsDefaults = true;
    return data;
  }
  bool IsReadByClass(const std::string& file) const { return _readByClass.contains(file); }

  // All of these keep track of the place for problems. Each visits the members of an object or the elements
  // of a list; EachText visits all texts at any depth.
  using Visit = std::function<void(const Json::Value& value)>;
  void In(const Json::Value& object, std::string_view key, const Visit& visit);
  void Each(const Json::Value& parts, const Visit& visit);
  void EachText(const Json::Value& value, const Visit& visit);
  // Visits all values at a path. "=>" stands for every item of a list, and "*" for the rest of a member's
  // name: "Maps=>Name", "Nodes/Node*/Type". "" is the value itself. Missing members are visited as null.
  void Select(const Json::Value& value, std::string_view path, const Visit& visit);
  // Opens the database, and visits the items of this list in every record of a category.
  void EachInRecords(std::string_view category, std::string_view list, const Visit& visit);
  const std::string& Key() const { return _place.back(); }  // of the value that is being visited

  // Checks the value that is being visited, and counts it as an element of this source.
  void Validate(const std::string& source, const std::function<void()>& validate);

  // `what` is the name of a NameList, a category of records, or several of them: "Mapset or Map".
  using NameSet = std::set<std::string, std::less<>>;
  const NameSet& All(std::string_view what) const;
  bool IsThere(std::string_view what, const std::string& name) const;
  // Checks the name in a member, or all names if it is a list. The member may be missing or empty.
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
  std::set<std::string> _missed;  // so that each file reports a wrong name only once
  int32_t _problems = 0;
  ValidationReport _report;
};

// One static object for each check.
struct Check {
  explicit Check(void (*run)(ContentReading& content));
};

// One static object for each kind of thing that can be named. `what` is the same as in the What() of its ids.
struct NameList {
  using List = std::vector<std::string>;
  NameList(const char* what, List (*list)(const ContentReading& content));
};

// The same for things that have too many names for a list.
struct NameTest {
  NameTest(const char* what, bool (*isThere)(const ContentReading& content, const std::string& name));
};
