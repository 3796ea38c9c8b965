#pragma once

#include "game/cellar/DataLoader.h"
#include "game/data/records/Prototype.h"

// The design records by id. Each record is created from the database when it is first needed, so loading does
// not take longer as the game grows.
class ProtoDBManager : public Tracked {
 public:
  // Calls `loaded` with the error text, or with "" if it worked. If not, it calls `failed` first. Lists of
  // all records would create every one of them, so the game itself does not allow them.
  void Load(const DataLoader& load, const std::string& protoDBFile, Action<const std::string&> loaded,
            bool allowFullCategoryListsAtRuntime = false, Action<> failed = {});
  // Uses a database that has already been read. This creates no records.
  void Open(const Json::Value& database);
  void Teardown();
  bool IsLoaded() const { return _isLoaded; }  // also after a failure

  // The name of a class of records in the database, and the reverse. Null for an unknown name.
  template <class T>
  static constexpr std::string_view GetCategory() {
    return Id<T>::What();
  }
  static const Json::TypeInfo* ClassOf(std::string_view category);

  // Null if there is no such record. Ignores the case of the id.
  template <class T>
  std::shared_ptr<const T> GetPrototype(std::string_view protoId) const {
    return GetPrototype<T>(GetCategory<T>(), protoId);
  }
  template <class T>
  std::shared_ptr<const T> GetPrototype(std::string_view category, std::string_view protoId) const {
    return std::dynamic_pointer_cast<const T>(Find(category, LowerCase(std::string(protoId))));
  }

  // --- used only by tests so far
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
    const Json::TypeInfo* type;  // null if the game has no class for them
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
