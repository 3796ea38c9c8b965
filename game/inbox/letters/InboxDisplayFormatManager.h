#pragma once

#include "game/cellar/DataLoader.h"
#include "json/OrderedMap.h"

// What the body of a message is made of: each part shows one of its fields by one of the detail view's
// templates. A message names its format.
class InboxDisplayFormatManager final : public Tracked {
 public:
  static constexpr const char* DefaultFormat = "Default";

  struct Format {
    std::string Field;
    std::string Template;
    Json::Value Args = Json::Value::Object();

    static Format FromJson(const Json::Value& part);
  };
  using Formats = std::vector<Format>;

  void Setup(const DataLoader& load);
  bool IsLoaded() const { return _isLoaded; }  // also with a file that does not read
  void Teardown();

  const Formats& GetFormatsOrDefault(std::string_view formatIdentifier) const;

 private:
  void OnDataLoaded(const DataFile& file);

  Json::OrderedMap<Formats> _formats;
  bool _isLoaded = false;
};
