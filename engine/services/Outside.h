#pragma once

#include <deque>

#include "engine/base/Action.h"
#include "json/Value.h"

// Shared by the built-in versions of outside services. Their answers arrive in a later frame, together with
// all other input from outside. Calls are noted, but never keys and tokens.
class Outside {
 public:
  static void Answer(Action<> answer);

  static void Note(std::string call);  // "GamesPlatform.Authenticate"
  static const std::vector<std::string>& Calls();

  // Something that was reported to a service that counts things. Only the latest are kept, in memory.
  struct Report {
    std::string call;
    std::string name;  // of the event or the item
    Json::Value details;
    std::optional<double> amount;
    std::string currency;
  };
  static void Keep(Report report);
  static const std::deque<Report>& Reports();

  static void ForgetCalls();  // and the reports
};
