#include "game/ui/framework/flow/Screens.h"

#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"
#include "json/Text.h"

void Screens::Open(std::string_view uiKey, UILayerEnums layer, const Arguments& arguments) {
  App().GetURLHandler().HandleURL(Address(uiKey, layer, arguments));
}

std::string Screens::Address(std::string_view uiKey, UILayerEnums layer, const Arguments& arguments) {
  std::string address =
      "ui://show?uikey=" + std::string(uiKey) +
      "&uirollback=safe&uitransition=FadeOutInViaBlack&uilayer=" + std::string(Json::NameOf(layer));
  for (const auto& [name, value] : arguments) {
    address += "&" + std::string(name) + "=" + Json::EscapeUrl(value);
  }
  return address;
}

void Screens::Leave(std::string_view uiKey, SingleUseCallback<> onLeft) {
  App().GetUIManager().Leave(std::string(uiKey), UITransitionManager::FadeOutInViaBlack(), std::move(onLeft));
}

bool Screens::IsLeaving(std::string_view uiKey) {
  return App().GetUIManager().IsLeaving(uiKey);
}
