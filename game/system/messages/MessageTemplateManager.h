#pragma once

#include "game/cellar/DataLoader.h"
#include "game/system/messages/BaseMessage.h"

// Which fields each type of message must have. Messages without them are kept, but have no text.
class MessageTemplateManager final : public Tracked {
 public:
  void ReloadData(const DataLoader& load);
  bool IsLoaded() const { return _isLoaded; }  // also if the file was unreadable

  std::shared_ptr<BaseMessage> GenereateMessage(const Json::Value& message) const;
  bool ValidateMessageType(const std::string& messageType, const Json::Value& message) const;

 private:
  void OnMessageTemplatesFileLoaded(const DataFile& file);

  Json::Value _templates;
  bool _isLoaded = false;
};
