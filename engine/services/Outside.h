#pragma once

#include "engine/base/Action.h"

// What the device's own versions of outside services share. They answer in a later frame, with everything
// else that comes from outside, and note what was asked of them. Keys and tokens are never noted.
class Outside {
 public:
  static void Answer(Action<> answer);

  static void Note(std::string call);  // "GamesPlatform.Authenticate"
  static const std::vector<std::string>& Calls();
  static void ForgetCalls();
};
