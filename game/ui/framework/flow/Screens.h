#pragma once

#include "game/cellar/SingleUseCallback.h"
#include "game/ui/framework/UILayer.h"

// Opens and closes screens that fill the view, with a fade through black.
class Screens {
 public:
  using Arguments = std::vector<std::pair<std::string_view, std::string>>;  // names and values

  static void Open(std::string_view uiKey, UILayerEnums layer, const Arguments& arguments = {});
  static std::string Address(std::string_view uiKey, UILayerEnums layer, const Arguments& arguments = {});
  static void Leave(std::string_view uiKey, SingleUseCallback<> onLeft = {});
  static bool IsLeaving(std::string_view uiKey);
};
