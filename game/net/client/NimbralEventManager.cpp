#include "game/net/client/NimbralEventManager.h"

void NimbralEventManager::AddHandler(INimbralEventHandler* handler, std::string_view eventName) {
  Handlers& handlers = _handlers[std::string(eventName)];
  if (std::ranges::find(handlers, handler, &Ref<INimbralEventHandler>::Get) == handlers.end())
    handlers.emplace_back(handler);
}

void NimbralEventManager::RemoveHandler(INimbralEventHandler* handler, std::string_view eventName) {
  _handlersToRemove.emplace_back(eventName, handler);
}

void NimbralEventManager::TriggerEvent(const NimbralEvent& event) {
  const auto found = _handlers.find(event.Name());
  if (found == _handlers.end()) return;
  const Handlers handlers = found->second;  // a handler may add another
  for (const Ref<INimbralEventHandler>& handler : handlers) {
    if (handler && handler->HandleNimbralEvent(event)) return;
  }
}

void NimbralEventManager::Update() {
  for (const auto& [name, leaving] : std::exchange(_handlersToRemove, {}))
    std::erase(_handlers[name], leaving);
  for (const NimbralEvent& event : std::exchange(_queuedEvents, {})) TriggerEvent(event);
}
