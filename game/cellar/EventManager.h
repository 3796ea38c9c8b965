#pragma once

#include <deque>

#include "engine/base/Action.h"
#include "game/cellar/Event.h"

class BaseApp;

// The application's only bus for named events. Main thread only; listeners and callbacks may trigger, queue,
// attach and detach while an event is being delivered.
class EventManager : public Tracked {
 public:
  // With this limit, a frame delivers events until the sum of their frame times exceeds QueueProcessTime.
  bool LimitQueueProcesing = false;
  float QueueProcessTime = 0;
  // For debugging: the next update triggers this event once, with the value if there is one.
  std::string testFireEventName, testFireEventValue;
  bool testFireEvent = false;

  void Setup(BaseApp* app);
  void Teardown(BaseApp* app);
  void Update(BaseApp* app);

  // False if the listener is attached already, even if its detachment is pending.
  bool AddListener(IEventListener* listener, std::string_view name);
  // Takes effect at once for new events; the place is freed at the next update.
  void DetachListener(IEventListener* listener, std::string_view name);
  template <class T>
  bool AddListener(IEventListener* listener, EventName<T> name) {
    return AddListener(listener, name.name);
  }
  template <class T>
  void DetachListener(IEventListener* listener, EventName<T> name) {
    DetachListener(listener, name.name);
  }

  // Delivers at once, until a listener has handled the event. False if nobody ever listened to this name.
  bool TriggerEvent(const IEvent& event);
  // Keeps the event for the next update, unless nobody ever listened to its name.
  bool QueueEvent(ObjectEvent event);
  template <class T>
  bool TriggerEvent(EventName<T> name, std::type_identity_t<T> payload) {
    return TriggerEvent(ObjectEvent(name, std::move(payload)));
  }
  template <class T>
  bool QueueEvent(EventName<T> name, std::type_identity_t<T> payload) {
    return QueueEvent(ObjectEvent(name, std::move(payload)));
  }
  bool TriggerEvent(EventName<> name) { return TriggerEvent(ObjectEvent(name)); }
  bool QueueEvent(EventName<> name) { return QueueEvent(ObjectEvent(name)); }

  // Whether anybody listens to this event. If not, events that occur often need not be created at all.
  template <class T>
  bool IsHeard(EventName<T> name) const {
    return _listenerTable.contains(name.name) || _callbackTable.contains(name.name);
  }

  // Runs once, on the next event of that name, before the listeners. All callbacks of a context can be
  // cancelled.
  void OnNextEvent(std::string_view name, Action<const std::any&> callback, const void* context);
  void OnNextEvent(std::string_view name, Action<> callback, const void* context);
  void CancelAllCallbacksFor(const void* context);

  // "class : event name" for each listener.
  std::vector<std::string> GetListenerDebugString() const;

 private:
  using Listeners = std::vector<Ref<IEventListener>>;  // a freed place is null until it is reused

  struct CallbackDef {
    Action<const std::any&> callback;
    const void* context;
  };

  void InternalDetachListeners();
  void FireTestEvent();
  void TriggerFuzzyCoupledCallbacks(const IEvent& event);
  bool IsDetaching(const std::string& name, const Ref<IEventListener>& listener) const;

  struct Attached {
    Listeners places;
    std::vector<size_t> freed;  // the last one is taken first
  };
  std::map<std::string, Attached, std::less<>> _listenerTable;
  std::map<std::string, Listeners, std::less<>> _toDelete;
  std::map<std::string, std::vector<CallbackDef>, std::less<>> _callbackTable;
  std::deque<ObjectEvent> _eventQueue;
  bool _initialized = false;
};
