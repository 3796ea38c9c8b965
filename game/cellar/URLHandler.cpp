#include "game/cellar/URLHandler.h"

#include "game/cellar/FileUtils.h"
#include "game/cellar/LoggingManager.h"

namespace {

std::string InSmallLetters(std::string text) {
  for (char& c : text) {
    if (c >= 'A' && c <= 'Z') c = static_cast<char>(c + 'a' - 'A');
  }
  return text;
}

}  // namespace

URLHandler::URLConfigHandle URLHandler::AddURLConfig(const std::string& protocol, std::string_view resource,
                                                     URLHandlerCallback callback) {
  _routes[InSmallLetters(protocol)].push_back({++_lastHash, std::string(resource), std::move(callback)});
  return {protocol, _lastHash};
}

void URLHandler::RemoveURLConfig(URLConfigHandle& handle) {
  std::erase_if(_routes[InSmallLetters(handle.protocol)],
                [&](const ResourceMapping& mapping) { return mapping.hash == handle.value; });
  handle = {};
}

bool URLHandler::HandleURL(const std::string& url) {
  const size_t colon = url.find(':');
  const std::string protocol = InSmallLetters(url.substr(0, colon));
  std::vector<std::string_view> pieces{""};
  if (colon != url.npos && url.size() >= colon + 3)
    pieces = FileUtils::Split(std::string_view(url).substr(colon + 3), '?');
  const std::string_view resource = pieces[0];
  if (protocol.empty() || resource.empty()) {
    LoggingManager::LogError("Malformed URL given to URLHandler: " + url);
    return false;
  }

  Arguments arguments;
  if (pieces.size() > 1) {
    for (const std::string_view pair : FileUtils::Split(pieces[1], '&')) {
      const std::vector<std::string_view> parts = FileUtils::Split(pair, '=');
      arguments.emplace_back(parts[0],
                             parts.size() > 1 ? std::optional<std::string>(parts[1]) : std::nullopt);
    }
  }

  // A callback may register or remove others, or remove all of them.
  bool handled = false;
  for (size_t i = 0; _routes.contains(protocol) && i < _routes[protocol].size(); ++i) {
    const ResourceMapping mapping = _routes[protocol][i];
    if (!mapping.callback) continue;  // its owner is gone
    if (mapping.resourceName != resource && mapping.resourceName != ALL_RESOURCES) continue;
    bool shouldSwallowURL = false;
    mapping.callback(url, arguments, shouldSwallowURL);
    handled = true;
    if (shouldSwallowURL) break;
  }
  if (!handled) LoggingManager::LogWarning("No handler registered to respond to url: " + url);
  return handled;
}

std::string URLHandler::FirstValue(const Arguments& query, std::string_view key) {
  const auto pair = std::ranges::find(query, key, &Arguments::value_type::first);
  return pair == query.end() ? "" : pair->second.value_or("");
}
