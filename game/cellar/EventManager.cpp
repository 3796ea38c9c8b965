#include "game/cellar/EventManager.h"

#include "engine/base/Clock.h"
#include "game/cellar/LoggingManager.h"
#include "json/Type.h"

void EventManager::Setup(BaseApp*) {
  _initialized = true;
}

void EventManager::Teardown(BaseApp*) {
  _callbackTable.clear();
  _listenerTable.clear();
  _toDelete.clear();
  _eventQueue.clear();
  _initialized = false;
}

bool EventManager::AddListener(IEventListener* listener, std::string_view name) {
  if (!listener) return false;
  Attached& attached = _listenerTable[std::string(name)];
  if (std::ranges::find(attached.places, listener, &Ref<IEventListener>::Get) != attached.places.end()) {
    LoggingManager::Log("Event Manager: Listener: " + Json::ClassName(typeid(*listener)) +
                        " is already in list for event: " + std::string(name));
    return false;
  }
  if (attached.freed.empty()) {
    attached.places.emplace_back(listener);
  } else {
    attached.places[attached.freed.back()] = listener;
    attached.freed.pop_back();
  }
  return true;
}

void EventManager::DetachListener(IEventListener* listener, std::string_view name) {
  if (_initialized && listener) _toDelete[std::string(name)].emplace_back(listener);
}

void EventManager::InternalDetachListeners() {
  for (const auto& [name, leaving] : _toDelete) {
    const auto attached = _listenerTable.find(name);
    if (attached == _listenerTable.end()) continue;
    Listeners& places = attached->second.places;
    for (const Ref<IEventListener>& listener : leaving) {
      const auto place = std::ranges::find(places, listener);
      if (place == places.end()) continue;
      *place = nullptr;
      attached->second.freed.push_back(static_cast<size_t>(place - places.begin()));
    }
  }
  _toDelete.clear();
}

bool EventManager::IsDetaching(const std::string& name, const Ref<IEventListener>& listener) const {
  const auto leaving = _toDelete.find(name);
  return leaving != _toDelete.end() && std::ranges::find(leaving->second, listener) != leaving->second.end();
}

bool EventManager::TriggerEvent(const IEvent& event) {
  TriggerFuzzyCoupledCallbacks(event);
  const auto attached = _listenerTable.find(event.GetName());
  if (attached == _listenerTable.end()) return false;

  Listeners snapshot;
  for (const Ref<IEventListener>& listener : attached->second.places) {
    if (listener && !IsDetaching(event.GetName(), listener)) snapshot.push_back(listener);
  }
  for (const Ref<IEventListener>& listener : snapshot) {
    if (listener && listener->HandleEvent(event)) break;
  }
  return true;
}

bool EventManager::QueueEvent(ObjectEvent event) {
  if (!_listenerTable.contains(event.GetName())) return false;
  _eventQueue.push_back(std::move(event));
  return true;
}

void EventManager::Update(BaseApp*) {
  InternalDetachListeners();
  if (testFireEvent && !testFireEventName.empty()) FireTestEvent();
  float spent = 0;
  while (!_eventQueue.empty() && (!LimitQueueProcesing || spent <= QueueProcessTime)) {
    const ObjectEvent event = std::move(_eventQueue.front());
    _eventQueue.pop_front();
    if (!TriggerEvent(event)) LoggingManager::LogWarning("Error when processing event: " + event.GetName());
    if (LimitQueueProcesing) spent += Clock::FrameTime();
  }
}

void EventManager::FireTestEvent() {
  testFireEvent = false;
  const std::string value = std::exchange(testFireEventValue, "");
  TriggerEvent(ObjectEvent(std::exchange(testFireEventName, ""), value.empty() ? std::any() : value));
}

void EventManager::OnNextEvent(std::string_view name, Action<const std::any&> callback, const void* context) {
  _callbackTable[std::string(name)].push_back({std::move(callback), context});
}

void EventManager::OnNextEvent(std::string_view name, Action<> callback, const void* context) {
  const auto withoutPayload = [callback = std::move(callback)](const std::any&) { callback(); };
  OnNextEvent(name, withoutPayload, context);
}

void EventManager::TriggerFuzzyCoupledCallbacks(const IEvent& event) {
  const auto waiting = _callbackTable.extract(event.GetName());
  if (waiting.empty()) return;
  for (const CallbackDef& callback : waiting.mapped()) callback.callback(event.GetData());
}

void EventManager::CancelAllCallbacksFor(const void* context) {
  for (auto& [name, callbacks] : _callbackTable) {
    std::erase_if(callbacks, [context](const CallbackDef& callback) { return callback.context == context; });
  }
}

std::vector<std::string> EventManager::GetListenerDebugString() const {
  std::vector<std::string> lines;
  for (const auto& [name, attached] : _listenerTable) {
    for (const Ref<IEventListener>& listener : attached.places) {
      if (listener) lines.push_back(Json::ClassName(typeid(*listener)) + " : " + name);
    }
  }
  return lines;
}
