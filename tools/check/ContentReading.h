#pragma once

#include <deque>

#include "engine/content/FileSet.h"
#include "json/Type.h"

// Reads the packed data strictly. It knows all that there is to be named, and where it is reading: a problem
// is printed with the file that it was written in and its place there.
class ContentReading final : public Json::Reading {
 public:
  ContentReading(const std::string& content, const std::string& package);
  bool IsSound() const { return _problems == 0; }

  Json::Value Table(const std::string& name) const;
  Json::Value Records(std::string_view category) const { return _database[category]; }
  std::vector<std::string> Files() const { return _content.Names(); }
  // From here on, problems are those of that table or that file of the content, which is returned.
  Json::Value Open(const std::string& table);
  Json::Value OpenFile(const std::string& file);

  template <class T>
  T Read(const Json::Value& value) {
    T data{};
    Json::FieldOf<T>::Read(data, value, *this);
    return data;
  }

  // Both keep track of the place. Each visits the members of an object or the elements of a list.
  using Visit = std::function<void(const Json::Value& value)>;
  void In(const Json::Value& object, std::string_view key, const Visit& visit);
  void Each(const Json::Value& parts, const Visit& visit);
  const std::string& Key() const { return _place.back(); }  // of what is being visited

  bool IsThere(std::string_view what, const std::string& name) const;
  void Expect(bool holds, const std::string& problem);

  void Problem(const std::string& text) override;
  void Enter(std::string_view part) override { _place.emplace_back(part); }
  void Leave() override { _place.pop_back(); }
  void Names(std::string_view what, const std::string& name) override;

 private:
  const Folder _content, _tables;
  const Json::Value _origins, _database;
  std::map<std::string, std::unordered_set<std::string>, std::less<>>
      _known;  // besides records, by what they are

  std::string _table, _file;
  std::deque<std::string> _place;
  int32_t _problems = 0;
};
