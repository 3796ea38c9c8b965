#include "game/inbox/letters/InboxDisplayFormatManager.h"

#include "game/cellar/Files.h"
#include "game/common/Managed.h"
#include "game/data/config/ConfigFile.h"

static const Managed<InboxDisplayFormatManager> formats({.loadData = &InboxDisplayFormatManager::Setup,
                                                         .isLoaded = &InboxDisplayFormatManager::IsLoaded,
                                                         .tearDown = &InboxDisplayFormatManager::Teardown});

InboxDisplayFormatManager& OstrelApp::GetInboxDisplayFormatManager() const {
  return formats.Of(*this);
}

InboxDisplayFormatManager::Format InboxDisplayFormatManager::Format::FromJson(const Json::Value& part) {
  return {part["field"].Text(), part["template"].Text(), part["args"]};
}

void InboxDisplayFormatManager::Setup(const DataLoader& load) {
  load(Files::InboxMessageDisplayFormatsFile, {this, &InboxDisplayFormatManager::OnDataLoaded});
}

void InboxDisplayFormatManager::Teardown() {
  _formats.clear();
  _isLoaded = false;
}

void InboxDisplayFormatManager::OnDataLoaded(const DataFile& file) {
  _formats.clear();
  const auto read = [this](const Json::Value& formats) {
    for (const auto& [name, parts] : formats.Members()) {
      Formats& format = _formats[name];
      for (const Json::Value& part : parts.Elements()) format.push_back(Format::FromJson(part));
    }
  };
  if (file.asset) ReadConfigFile(file, read);
  if (!_formats.contains(DefaultFormat)) {
    _formats[DefaultFormat] = {{"header", "headerTemplate"},
                               {"body", "textTemplate"},
                               {"image", "imageTemplate"},
                               {"rewards", "rewardsTemplate"}};
  }
  _isLoaded = true;
}

const InboxDisplayFormatManager::Formats& InboxDisplayFormatManager::GetFormatsOrDefault(
    std::string_view formatIdentifier) const {
  const auto format = _formats.find(formatIdentifier);
  return format == _formats.end() ? _formats.at(DefaultFormat) : format->second;
}
