#include "game/ui/framework/flow/OutsideLink.h"

#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/OstrelApp.h"
#include "json/StringlyTypedJsonHelper.h"
#include "json/Text.h"

namespace {

std::string waiting;  // outlives a restart

std::vector<std::string>& LinkedScreens() {
  static std::vector<std::string> keys;
  return keys;
}

bool OnlyShowsALinkedScreen(std::string_view command) {
  constexpr std::string_view show = "show?";
  if (!command.starts_with(show)) return false;
  command.remove_prefix(show.size());
  if (command.find_first_of("?#") != command.npos) return false;  // the command would read another query
  const Json::Value query = StringlyTypedJsonHelper::QueryStringToJsonObject(command);
  if (query.Has("uiflags") || query.Has("uilayer") || query["uirollback"].View() == "destructive")
    return false;
  return std::ranges::count(LinkedScreens(), query["uikey"].Text()) > 0;
}

bool IsAllowed(std::string_view url) {
  const size_t colon = url.find(':');
  if (colon == 0 || colon == url.npos || url.substr(colon, 3) != "://") return false;
  const std::string_view rest = url.substr(colon + 3);
  if (rest.empty() || rest.starts_with('?')) return false;
  return Json::AsciiLower(url.substr(0, colon)) != "ui" || OnlyShowsALinkedScreen(rest);
}

// The game's own links lead to places at home. In a battle, they would lead the player away from it. Only
// "vorsk://url?name=..." opens a web page.
bool LeadsHome(std::string_view url) {
  const std::string protocol = Json::AsciiLower(url.substr(0, url.find(':')));
  return protocol == "ui" || (protocol == "vorsk" && !url.substr(protocol.size()).starts_with("://url?"));
}

}  // namespace

OutsideLink::Screen::Screen(std::string_view uiKey) {
  LinkedScreens().emplace_back(uiKey);
}

void OutsideLink::Open(const std::string& url) {
  if (!IsAllowed(url)) return LoggingManager::LogWarning("A link may not do this: " + url);
  waiting = url;
  // If the screen is open already, this returns to it. A second one would leave the first without a top bar.
  if (Json::AsciiLower(url.substr(0, 3)) == "ui:") waiting += "&uirollback=safe";
  OpenWaiting();
}

void OutsideLink::OpenWaiting(bool isLastTry) {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (waiting.empty() || !app || app->AppNeedsRestart() || !app->IsInDeepestPhase()) return;
  const bool isHome = app->CurrentSceneID() == Files::launchScene && !app->GetNextTransition();
  if (LeadsHome(waiting) && !isHome) return;
  const std::string link = std::exchange(waiting, "");
  if (!app->GetURLHandler().HandleURL(link) && !isLastTry) waiting = link;
}
