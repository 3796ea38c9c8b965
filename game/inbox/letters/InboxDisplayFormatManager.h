#pragma once

#include "game/cellar/DataLoader.h"
#include "json/OrderedMap.h"

// The formats of letters. A format lists the parts of a letter's body, and each part shows one of the
// message's fields with one of the templates of the detail view. A message names its format.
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
  bool IsLoaded() const { return _isLoaded; }  // true even if the file could not be read
  void Teardown();

  const Formats& GetFormatsOrDefault(std::string_view formatIdentifier) const;

 private:
  void OnDataLoaded(const DataFile& file);

  Json::OrderedMap<Formats> _formats;
  bool _isLoaded = false;
};
