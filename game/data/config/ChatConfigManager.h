#pragma once

#include "game/cellar/DataLoader.h"
#include "game/cellar/Fields.h"

struct ChatSettings {
  bool ChatEnabled = true;
  bool ChatFeedEnabled = true;  // shows the ticker
  UISoundId ChatSendSound;
  AtLeast<1, float> ChatTickerDisplayTime{5};
  AtLeast<1> ChatTickerLineCharacterCount{125};
  AtLeast<1> ChatHubRefreshMessageAmount{100};
  AtLeast<1> ChatHubMaxLines{100};
  AtLeast<1> ChatHubLineCharacterCount{125};
  Json::OrderedMap<SpriteId> Flag;          // sprites, by the language of a chat
  Json::OrderedMap<Json::Value> RoomRange;  // the lowest and the highest room, by group
  static void Describe(Type<ChatSettings>& type);
};

// How the chat behaves. There is no chat until this file has loaded.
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
  std::optional<Rooms> TryGetRoomNumberRanges(std::string_view groupId) const;  // if empty, use Rooms()

 private:
  ChatSettings _settings{.ChatEnabled = false,
                         .ChatFeedEnabled = false,
                         .ChatTickerDisplayTime = {},
                         .ChatTickerLineCharacterCount = {},
                         .ChatHubRefreshMessageAmount = {},
                         .ChatHubMaxLines = {},
                         .ChatHubLineCharacterCount = {}};
};
