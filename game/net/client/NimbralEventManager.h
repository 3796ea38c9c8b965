#pragma once

#include "engine/base/Tracked.h"

// Events of the online services' client. NetworkManager passes them on to the game.
struct NimbralEvents {
  static constexpr std::string_view ReachabilityChanged = "ReachabilityChanged";      // a NimbralReachability
  static constexpr std::string_view PoorNetworkConnection = "PoorNetworkConnection";  // a transaction's id
};

class NimbralEvent {
 public:
  explicit NimbralEvent(std::string_view name, std::any param = {}) : _name(name), _param(std::move(param)) {}
  const std::string& Name() const { return _name; }
  const std::any& Param() const { return _param; }

 private:
  std::string _name;
  std::any _param;
};

class INimbralEventHandler {
 public:
  virtual ~INimbralEventHandler() = default;
  // Returns true to stop the event, so that later handlers do not get it.
  virtual bool HandleNimbralEvent(const NimbralEvent& event) = 0;
};

class NimbralEventManager : public Tracked {
 public:
  void AddHandler(INimbralEventHandler* handler, std::string_view eventName);
  // The handler still gets events until the next update.
  void RemoveHandler(INimbralEventHandler* handler, std::string_view eventName);

  void TriggerEvent(const NimbralEvent& event);
  void QueueEvent(NimbralEvent event) { _queuedEvents.push_back(std::move(event)); }
  void Update();

 private:
  using Handlers = std::vector<Ref<INimbralEventHandler>>;
  std::map<std::string, Handlers, std::less<>> _handlers;
  std::vector<std::pair<std::string, Ref<INimbralEventHandler>>> _handlersToRemove;
  std::vector<NimbralEvent> _queuedEvents;
};
