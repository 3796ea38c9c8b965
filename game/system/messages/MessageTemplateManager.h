#pragma once

#include "game/cellar/DataLoader.h"
#include "game/system/messages/BaseMessage.h"

// Which fields a message of each type must have. One that does not fit is kept, and says nothing.
class MessageTemplateManager final : public Tracked {
 public:
  void ReloadData(const DataLoader& load);
  bool IsLoaded() const { return _isLoaded; }  // also with a file that does not read

  std::shared_ptr<BaseMessage> GenereateMessage(const Json::Value& message) const;
  bool ValidateMessageType(const std::string& messageType, const Json::Value& message) const;

 private:
  void OnMessageTemplatesFileLoaded(const DataFile& file);

  Json::Value _templates;
  bool _isLoaded = false;
};
