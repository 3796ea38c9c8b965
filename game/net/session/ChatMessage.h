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
  // Depends on the author, the text and the time, but not on the index. An empty text counts as 0.
  size_t GetHashCode() const {
    const auto hash = [](const std::string& text) {
      return text.empty() ? size_t{0} : std::hash<std::string>()(text);
    };
    const auto time = static_cast<uint64_t>(timestamp);
    return hash(userID) ^ hash(username) ^ hash(message) ^ static_cast<uint32_t>(time ^ time >> 32);
  }
};
