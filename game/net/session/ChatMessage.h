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

  std::strong_ordering CompareTo(const ChatMessage& other) const { return index <=> other.index; }
  // Of who said what and when, wherever it stands.
  size_t GetHashCode() const {
    const std::hash<std::string> hash;
    return hash(userID) ^ hash(username) ^ hash(message) ^ std::hash<int64_t>()(timestamp);
  }
};
