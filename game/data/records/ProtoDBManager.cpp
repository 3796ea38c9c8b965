#include "game/data/records/ProtoDBManager.h"

#include "game/cellar/LoggingManager.h"
#include "json/Compiler.h"

void ProtoDBManager::Load(const DataLoader& load, const std::string& protoDBFile,
                          Action<const std::string&> loaded, bool allowFullCategoryListsAtRuntime,
                          Action<> failed) {
  if (_bundleLoadInProgress) {
    LoggingManager::LogError("Attempting to load ProtoDB while another load is still in progress.");
    return;
  }
  Teardown();
  _allowFullLists = allowFullCategoryListsAtRuntime;
  _loadedCallback = std::move(loaded);
  _errorCallback = std::move(failed);
  _bundleLoadInProgress = true;
  load(protoDBFile, {this, &ProtoDBManager::OnFileLoaded});
}

void ProtoDBManager::Teardown() {
  _categories.clear();
  _loadedCallback = nullptr;
  _errorCallback = nullptr;
  _bundleLoadInProgress = false;
  _isLoaded = false;
}

void ProtoDBManager::OnFileLoaded(const DataFile& file) {
  if (!_bundleLoadInProgress) return;  // Teardown was called in the meantime
  std::string error;
  if (!file.asset) {
    LoggingManager::LogError("could not find asset " + file.path + " " + file.name);
    error = "Unable to load ProtoDB asset";
  } else {
    try {
      Open(Json::Compiler::Parse(file.asset->Bytes()));
    } catch (const std::exception& exception) {
      LoggingManager::LogError("could not parse asset " + file.path + " " + file.name +
                               " err:" + exception.what());
      error = "Unable to parse ProtoDB asset";
    }
  }
  if (!error.empty()) _errorCallback();
  _bundleLoadInProgress = false;
  std::exchange(_loadedCallback, nullptr)(error);
  _isLoaded = true;
}

const Json::TypeInfo* ProtoDBManager::ClassOf(std::string_view category) {
  const Json::TypeInfo* type = Json::TypeInfo::Find(std::string(category) + "Prototype");
  return type && type->Is(Json::TypeInfo::Of<Prototype>()) ? type : nullptr;
}

void ProtoDBManager::Open(const Json::Value& database) {
  _categories.reserve(database.Size());
  for (const auto [name, records] : database.Members()) {
    _categories.push_back({std::string(name), ClassOf(name), records, {}});
  }
}

const ProtoDBManager::Category* ProtoDBManager::FindCategory(std::string_view name) const {
  const auto found = std::ranges::find(_categories, name, &Category::name);
  return found == _categories.end() || !found->type ? nullptr : &*found;
}

std::shared_ptr<const Prototype> ProtoDBManager::Find(std::string_view categoryName,
                                                      const std::string& protoId) const {
  const Category* category = FindCategory(categoryName);
  if (!category) return nullptr;
  const auto built = category->built.find(protoId);
  return built == category->built.end() ? Build(*category, protoId) : built->second;
}

std::shared_ptr<const Prototype> ProtoDBManager::Build(const Category& category,
                                                       const std::string& protoId) const {
  const Json::Value data = category.records[protoId];
  if (data.IsNull()) return nullptr;
  void* object = category.type->Create();
  const std::shared_ptr<Prototype> record(
      static_cast<Prototype*>(category.type->Upcast(object, Json::TypeInfo::Of<Prototype>())));
  record->ProtoID = protoId;
  DataReading reading;
  category.type->Read(object, data, reading);
  record->OnSetup(data, *this);
  category.built.emplace(protoId, record);
  return record;
}

bool ProtoDBManager::ListsAllowed() const {
  if (!_allowFullLists) {
    LoggingManager::LogError("ProtoDBManager is not setup to allow full category listings at runtime");
  }
  return _allowFullLists;
}

std::vector<std::string> ProtoDBManager::GetAllProtoIDs() const {
  std::vector<std::string> ids;
  if (!ListsAllowed()) return ids;
  for (const Category& category : _categories) {
    if (category.type) std::ranges::move(category.records.MemberNames(), std::back_inserter(ids));
  }
  return ids;
}

std::vector<std::string> ProtoDBManager::GetAllProtoIDsForCategory(std::string_view name) const {
  if (!ListsAllowed()) return {};
  const Category* category = FindCategory(name);
  return category ? category->records.MemberNames() : std::vector<std::string>();
}
