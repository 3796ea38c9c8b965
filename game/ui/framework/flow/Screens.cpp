#include "game/ui/framework/flow/Screens.h"

#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"

void Screens::Open(std::string_view uiKey, const std::string& layer, const std::string& arguments) {
  App().GetURLHandler().HandleURL("ui://show?uikey=" + std::string(uiKey) +
                                  "&uirollback=safe&uitransition=FadeOutInViaBlack&uilayer=" + layer +
                                  (arguments.empty() ? "" : "&" + arguments));
}

void Screens::Leave(std::string_view uiKey, SingleUseCallback<> onLeft) {
  App().GetUIManager().Leave(std::string(uiKey), UITransitionManager::FadeOutInViaBlack(), std::move(onLeft));
}

bool Screens::IsLeaving(std::string_view uiKey) {
  return App().GetUIManager().IsLeaving(uiKey);
}
