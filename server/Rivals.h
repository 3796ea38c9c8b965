#pragma once

#include "server/Content.h"

// Players that the server makes up, so that nobody plays alone. They are always the same ones, with a team
// for every strength that a player can have: number 0 is the weakest. Their names are in the content's
// "Rivals".
struct Rivals {
  static constexpr int32_t count = 240;

  static std::string IdOf(int32_t number);                      // "rival-17"
  static std::optional<int32_t> NumberOf(std::string_view id);  // empty for a real player

  // What others see of a player: {userID, userName, Level, Characters}. The heroes have the same format as
  // those that a player owns, and the leader comes first.
  static Json::Value Card(const Content& content, int32_t number);

  static int32_t OfStrength(const Content& content, int64_t strength);  // the first of at least this strength

  // A number from 0 up to 1, always the same for the same arguments.
  static double Chance(std::string_view question, int64_t a, int64_t b = 0);
};

// The strength of a team, for comparing it with others.
int64_t StrengthOf(const Content& content, const Json::Value& heroes);
