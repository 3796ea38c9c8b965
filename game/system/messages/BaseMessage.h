#pragma once

#include "json/Value.h"

class LocalizationManager;
class ProtoDBManager;

// A title and a text about something that has happened to the player, caused by other players or by the
// world. Both are empty if the game does not know the type of the message.
class BaseMessage {
 public:
  // A message that does not match its template counts as an unknown type.
  BaseMessage(const Json::Value& record, bool isValid);
  static bool IsKnown(std::string_view type);

  bool Seen = false;
  std::string ID, Type, Username, From, To, Subject, Body, Icon;
  int64_t Timestamp = 0;

  std::string ToTitle(const LocalizationManager& texts) const;
  std::string ToBody(const LocalizationManager& texts, const ProtoDBManager& protoDB) const;

 private:
  struct Kind;
  static const Kind kinds[];
  static const Kind* KindOf(std::string_view type);
  std::string Field(const std::string& name) const;

  Json::Value _record;
  const Kind* _kind;
};
