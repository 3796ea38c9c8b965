#include "game/ui/framework/flow/FullScreen.h"

#include "engine/objects/World.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/floaters/FloatersUIController.h"

void FullScreen::Open(std::string_view uiKey, const std::string& layer, const std::string& arguments) {
  App().GetURLHandler().HandleURL("ui://show?uikey=" + std::string(uiKey) +
                                  "&uirollback=safe&uitransition=FadeOutInViaBlack&uilayer=" + layer +
                                  (arguments.empty() ? "" : "&" + arguments));
}

void FullScreen::Leave(std::string_view uiKey) {
  App().GetURLHandler().HandleURL("ui://gobackpast?uikey=" + std::string(uiKey) +
                                  "&n=1&uirollback=destructive&uitransition=FadeOutInViaBlack");
}

void FullScreen::HideFloaters() {
  if (const auto floaters = World::FindFirst<FloatersUIController>()) floaters->HideAll();
}

void FullScreen::ShowFloaters() {
  if (const auto floaters = World::FindFirst<FloatersUIController>()) floaters->ShowAll();
}
