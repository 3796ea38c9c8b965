#include "game/system/messages/ServerMessageManager.h"

#include "game/common/Managed.h"

static const Managed<ServerMessageManager> managed({.tearDown = &ServerMessageManager::Teardown});

ServerMessageManager& OstrelApp::GetServerMessageManager() const {
  return managed.Of(*this);
}

void ServerMessageManager::Teardown() {
  _defaultCallback = {};
  _notifiers.clear();
}

void ServerMessageManager::Register(const std::string& type, const ServerMessageCallback& callback) {
  _notifiers[type].push_back(callback);
}

void ServerMessageManager::Unregister(const std::string& type, const ServerMessageCallback& callback) {
  std::vector<ServerMessageCallback>& callbacks = _notifiers[type];
  const auto found = std::ranges::find(callbacks, callback);
  if (found != callbacks.end()) callbacks.erase(found);
}

void ServerMessageManager::HandleMessages(const Json::Value& messages) {
  for (const Json::Value& message : messages.Elements()) Notify(ServerMessage(message));
}

// Also calls callbacks that are added in the meantime.
void ServerMessageManager::Notify(const ServerMessage& message) {
  const std::vector<ServerMessageCallback>& callbacks = _notifiers[message.type];
  if (callbacks.empty()) return _defaultCallback(message);
  for (size_t i = 0; i < callbacks.size(); ++i) callbacks[i](message);
}
