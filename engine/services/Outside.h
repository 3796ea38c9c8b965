#pragma once

#include <deque>

#include "engine/base/Action.h"
#include "json/Value.h"

// What the device's own versions of outside services share. They answer in a later frame, with everything
// else that comes from outside, and note what was asked of them. Keys and tokens are never noted.
class Outside {
 public:
  static void Answer(Action<> answer);

  static void Note(std::string call);  // "GamesPlatform.Authenticate"
  static const std::vector<std::string>& Calls();

  // What a service that counts things was told. The latest are kept, in memory only.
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
