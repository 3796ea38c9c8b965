#pragma once

#include "game/cellar/SingleUseCallback.h"

// How a screen that fills the view comes and goes: through black.
class Screens {
 public:
  // The arguments are a query, such as "tab=Packs".
  static void Open(std::string_view uiKey, const std::string& layer, const std::string& arguments = "");
  static void Leave(std::string_view uiKey, SingleUseCallback<> onLeft = {});
  static bool IsLeaving(std::string_view uiKey);
};
