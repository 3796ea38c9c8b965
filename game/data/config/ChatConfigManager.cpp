#include "game/data/config/ChatConfigManager.h"

#include "game/cellar/Fields.h"
#include "game/cellar/Files.h"
#include "game/data/config/ConfigFile.h"

void ChatSettings::Describe(Type<ChatSettings>& type) {
  JSON_FIELDS(ChatSettings, ChatEnabled, ChatFeedEnabled, ChatSendSound, ChatTickerDisplayTime,
              ChatTickerLineCharacterCount, ChatHubRefreshMessageAmount, ChatHubMaxLines,
              ChatHubLineCharacterCount, Flag, RoomRange);
}

void ChatConfigManager::ReloadData(const DataLoader& load) {
  LoadConfigFile(load, Files::chatConfigFile, {this, &ChatConfigManager::Load}, ConfigNeed::Optional);
}

void ChatConfigManager::Load(const Json::Value& root) {
  _settings = {};
  ReadPresent(_settings, root);
}

void ChatConfigManager::Teardown() {
  _settings.Flag.clear();
  _settings.RoomRange.clear();
}

std::optional<std::string> ChatConfigManager::TryGetLocaleFlag(std::string_view locale) const {
  const auto flag = _settings.Flag.find(locale);
  if (flag == _settings.Flag.end()) return std::nullopt;
  return flag->second;
}

std::optional<ChatConfigManager::Rooms> ChatConfigManager::TryGetRoomNumberRanges(
    std::string_view groupId) const {
  const auto range = _settings.RoomRange.find(groupId);
  if (range == _settings.RoomRange.end()) return std::nullopt;
  // The first member is the lowest room, whatever the two are called.
  std::vector<int32_t> ends;
  for (const auto [name, room] : range->second.Members()) ends.push_back(room.AsInt());
  ends.resize(2);
  return Rooms{ends[0], ends[1]};
}
