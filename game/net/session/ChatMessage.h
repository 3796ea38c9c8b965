#pragma once

#include "json/Value.h"

struct ChatMessage {
  std::string userID;
  std::string username;
  std::string message;
  int64_t timestamp = 0;  // server time
  int64_t index = 0;      // in the channel's history
  std::string color;      // set by the chat screens

  static ChatMessage FromJson(const Json::Value& json) {
    return {json["userID"].Text(),      json["name"].Text(),    json["msg"].Text(),
            json["timestamp"].AsLong(), json["index"].AsLong(), ""};
  }
};
