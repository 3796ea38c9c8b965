// What "ui://" URIs can do: show a screen, and go back.

#include "game/cellar/LoggingManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/FlowHelpers.h"
#include "game/ui/framework/tendrils/Tendril.h"
#include "json/Converter.h"
#include "json/StringlyTypedJsonHelper.h"

namespace {

constexpr std::string_view uiKeys[] = {"uikey",   "uirollback", "tcbound",
                                       "uilayer", "uiflags",    "uitransition"};

void ClearUIValuesFromJson(const Json::Value& json) {
  for (const std::string_view key : uiKeys) json.Remove(key);
}

const UITransition* TransitionOf(const Json::Value& query) {
  return UITransitionManager::GetTransition(
      Json::Converter::AsEnum<UITransitionManager::Transition>(query["uitransition"]));
}

// The names are joined by "+". Names that these flags do not have are ignored.
template <class T>
int32_t FlagsOf(std::string_view text) {
  int32_t flags = 0;
  for (size_t begin = 0; begin <= text.size();) {
    const size_t end = std::min(text.find('+', begin), text.size());
    flags |= static_cast<int32_t>(Json::Converter::AsEnum<T>(Json::Value(text.substr(begin, end - begin))));
    begin = end + 1;
  }
  return flags;
}

bool IsDestructive(const Json::Value& query) {
  return query["uirollback"].View() == "destructive";
}

}  // namespace

void UIManager::HandleUrl(const std::string& url, const URLHandler::Arguments&, bool& shouldSwallowUrl) {
  FlowHelpers::CreateHandleUiUriChain(*this, "Handle URL: " + url, url, true)->Commit();
  shouldSwallowUrl = true;
}

bool UIManager::HandleUiUrl(const std::string& url, SingleUseCallback<> onComplete) {
  const size_t scheme = url.find("://");
  std::string_view rest = scheme == url.npos || scheme == 0 ? "" : std::string_view(url).substr(scheme + 3);
  rest = rest.substr(0, rest.find('#'));
  const std::string_view command = rest.substr(0, rest.find_first_of("/?"));
  const size_t question = rest.find('?');
  std::string_view queryText = question == rest.npos ? "" : rest.substr(question);
  while (queryText.starts_with('?')) queryText.remove_prefix(1);
  while (queryText.ends_with('?')) queryText.remove_suffix(1);
  const Json::Value query = StringlyTypedJsonHelper::QueryStringToJsonObject(queryText);
  if (queryText.empty()) query.Remove("");

  if (command == "show") {
    InvokeShowUrl(url, query, std::move(onComplete));
  } else if (command == "gobackpast") {
    InvokeGoBackPastUrl(url, query, std::move(onComplete));
  } else if (command == "gobackto") {
    InvokeGoBackToUrl(url, query, std::move(onComplete));
  } else if (command == "gobackby") {
    InvokeGoBackByUrl(query, std::move(onComplete));
  } else {
    onComplete.Invoke();
    return false;
  }
  return true;
}

namespace {

// The key of the screen that the command is about. Without one, the command fails.
std::string RequireUIKey(const std::string& uri, const Json::Value& query,
                         const SingleUseCallback<>& onComplete) {
  std::string key = query["uikey"].Text();
  if (key.empty()) {
    LoggingManager::LogError("UI URI has no UI key: " + uri);
    onComplete.Invoke();
  }
  return key;
}

}  // namespace

void UIManager::InvokeShowUrl(const std::string& uri, const Json::Value& query,
                              SingleUseCallback<> onComplete) {
  const std::string panelId = RequireUIKey(uri, query, onComplete);
  if (panelId.empty()) return;
  const bool rollback = IsDestructive(query) || query["uirollback"].View() == "safe";
  const bool destructive = IsDestructive(query);
  const LayerIndex layer = query["uilayer"].IsNull()
                               ? UILayerEnums::DefaultScreenLayer
                               : Json::Converter::AsEnum<UILayerEnums>(query["uilayer"]);
  const std::string flags = query["uiflags"].Text();
  const auto showFlags = FlagsOf<UIGroupStack::ShowFlag>(flags);
  const auto tendrilFlags = FlagsOf<TendrilFlag>(flags);
  const UITransition* transition = TransitionOf(query);
  ClearUIValuesFromJson(query);
  if (rollback) {
    GoBackToUIWithNewDataOrCreate(panelId, query, showFlags, layer, !destructive, transition,
                                  std::move(onComplete), tendrilFlags);
  } else {
    Show(panelId, query, showFlags, layer, transition, std::move(onComplete), tendrilFlags);
  }
}

void UIManager::InvokeGoBackPastUrl(const std::string& uri, const Json::Value& query,
                                    SingleUseCallback<> onComplete) {
  const std::string panelId = RequireUIKey(uri, query, onComplete);
  if (panelId.empty()) return;
  GoBackToUI(panelId, std::max(1, query["n"].AsInt()), !IsDestructive(query), TransitionOf(query),
             std::move(onComplete));
}

void UIManager::InvokeGoBackToUrl(const std::string& uri, const Json::Value& query,
                                  SingleUseCallback<> onComplete) {
  const std::string panelId = RequireUIKey(uri, query, onComplete);
  if (panelId.empty()) return;
  const UITransition* transition = TransitionOf(query);
  const bool doNothingIfUIDoesNotExist = !IsDestructive(query);
  ClearUIValuesFromJson(query);
  const std::any data = query.IsEmpty() ? std::any() : std::any(query);
  GoBackToUIWithNewData(panelId, data, doNothingIfUIDoesNotExist, transition, std::move(onComplete));
}

void UIManager::InvokeGoBackByUrl(const Json::Value& query, SingleUseCallback<> onComplete) {
  GoBackBy(std::max(0, query["n"].AsInt()), TransitionOf(query), std::move(onComplete),
           query["tcbound"].AsBoolean());
}
