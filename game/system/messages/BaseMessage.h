#pragma once

#include "json/Value.h"

class LocalizationManager;
class ProtoDBManager;

// Something that other players or the world have done to the player, as a title and a text. Of a kind that
// the game does not know it has neither.
class BaseMessage {
 public:
  // A message that does not fit its template is of no kind.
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
