#pragma once

#include "game/cellar/DataLoader.h"
#include "game/data/records/Prototype.h"

// The design records by id. The database is read in place and a record is built when it is first asked for,
// so that loading takes no longer as the world grows.
class ProtoDBManager : public Tracked {
 public:
  // Calls back with the error text, "" for success; before that `failed`, if it failed. Lists of all records
  // cost their building, so the game itself goes without them.
  void Load(const DataLoader& load, const std::string& protoDBFile, Action<const std::string&> loaded,
            bool allowFullCategoryListsAtRuntime = false, Action<> failed = {});
  // Takes a database that is read already. No record is built.
  void Open(const Json::Value& database);
  void Teardown();
  bool IsLoaded() const { return _isLoaded; }  // also after a failure

  // The name under which a class of records stands in the database, and the other way round: null for none.
  template <class T>
  static constexpr std::string_view GetCategory() {
    return Id<T>::What();
  }
  static const Json::TypeInfo* ClassOf(std::string_view category);

  // Null if there is no such record. The case of the id does not matter.
  template <class T>
  std::shared_ptr<const T> GetPrototype(std::string_view protoId) const {
    return GetPrototype<T>(GetCategory<T>(), protoId);
  }
  template <class T>
  std::shared_ptr<const T> GetPrototype(std::string_view category, std::string_view protoId) const {
    return std::dynamic_pointer_cast<const T>(Find(category, LowerCase(std::string(protoId))));
  }

  // --- nobody asks these yet
  bool IsBundleLoadInProgress() const { return _bundleLoadInProgress; }
  std::vector<std::string> GetAllProtoIDs() const;
  std::vector<std::string> GetAllProtoIDsForCategory(std::string_view category) const;
  template <class T>
  std::vector<std::shared_ptr<const T>> GetAllPrototypesForCategory() const {
    std::vector<std::shared_ptr<const T>> records;
    for (const std::string& id : GetAllProtoIDsForCategory(GetCategory<T>())) {
      records.push_back(std::dynamic_pointer_cast<const T>(Find(GetCategory<T>(), id)));
    }
    return records;
  }

 private:
  struct Category {
    std::string name;
    const Json::TypeInfo* type;  // null if the game knows no such records
    Json::Value records;
    mutable std::unordered_map<std::string, std::shared_ptr<const Prototype>> built;
  };

  void OnFileLoaded(const DataFile& file);
  const Category* FindCategory(std::string_view name) const;
  std::shared_ptr<const Prototype> Find(std::string_view category, const std::string& protoId) const;
  std::shared_ptr<const Prototype> Build(const Category& category, const std::string& protoId) const;
  bool ListsAllowed() const;

  std::vector<Category> _categories;
  Action<const std::string&> _loadedCallback;
  Action<> _errorCallback;
  bool _bundleLoadInProgress = false;
  bool _isLoaded = false;
  bool _allowFullLists = true;
};
