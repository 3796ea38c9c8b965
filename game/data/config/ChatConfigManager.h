#pragma once

#include "game/cellar/DataLoader.h"
#include "json/Type.h"

struct ChatSettings {
  bool ChatEnabled = true;
  bool ChatFeedEnabled = true;  // shows the ticker
  std::string ChatSendSound;
  float ChatTickerDisplayTime = 5;
  int32_t ChatTickerLineCharacterCount = 125;
  int32_t ChatHubRefreshMessageAmount = 100;
  int32_t ChatHubMaxLines = 100;
  int32_t ChatHubLineCharacterCount = 125;
  Json::OrderedMap<std::string> Flag;       // sprites, by the language of a chat
  Json::OrderedMap<Json::Value> RoomRange;  // the lowest and the highest room of a group
  static void Describe(Type<ChatSettings>& type);
};

// How the chat behaves. Until its file has loaded there is none.
class ChatConfigManager : public Tracked {
 public:
  void ReloadData(const DataLoader& load);
  void Load(const Json::Value& root);
  void Teardown();

  const ChatSettings& Settings() const { return _settings; }
  std::optional<std::string> TryGetLocaleFlag(std::string_view locale) const;
  struct Rooms {
    int32_t lowest = 0;
    int32_t highest = 999;
  };
  std::optional<Rooms> TryGetRoomNumberRanges(std::string_view groupId) const;  // without one, Rooms() holds

 private:
  ChatSettings _settings{.ChatEnabled = false,
                         .ChatFeedEnabled = false,
                         .ChatTickerDisplayTime = 0,
                         .ChatTickerLineCharacterCount = 0,
                         .ChatHubRefreshMessageAmount = 0,
                         .ChatHubMaxLines = 0,
                         .ChatHubLineCharacterCount = 0};
};
