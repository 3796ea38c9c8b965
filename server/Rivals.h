#pragma once

#include "server/Content.h"

// Leaders of companies whom the server makes up, so that nobody is alone with it. They are always the same
// ones, with a team for every strength that a player can have: number 0 is the weakest. Their names stand in
// the content's "Rivals".
struct Rivals {
  static constexpr int32_t count = 240;

  static std::string IdOf(int32_t number);                      // "rival-17"
  static std::optional<int32_t> NumberOf(std::string_view id);  // nothing for a real player

  // As others see a player: {userID, userName, Level, Characters}, the heroes as a player owns them and the
  // leader first.
  static Json::Value Card(const Content& content, int32_t number);

  static int32_t OfStrength(const Content& content, int64_t strength);  // the first who has that much

  // From 0 up to 1, always the same for the same question.
  static double Chance(std::string_view question, int64_t a, int64_t b = 0);
};

// What a team is worth, for comparing it with others.
int64_t StrengthOf(const Content& content, const Json::Value& heroes);
