#pragma once

#include "engine/base/Tracked.h"
#include "game/cellar/Parameter.h"

// The name of an event, together with the type of what it carries:
//
//   static constexpr EventName<HealthChange> HealthChanged{"HealthChanged"};
//   bus.QueueEvent(HealthChanged, HealthChange{id, 5});
//   if (const HealthChange* change = event.Read(HealthChanged)) ...
template <class T = void>
struct EventName {
  std::string_view name;
};

class IEvent {
 public:
  virtual ~IEvent() = default;
  virtual const std::string& GetName() const = 0;
  virtual const std::any& GetData() const = 0;

  template <class T>
  bool Is(EventName<T> name) const {
    return GetName() == name.name;
  }
  // What the event carries, if it has this name. Null if the name differs, or if the event carries nothing.
  // If it carries another type, this returns null and logs an error.
  template <class T>
  const T* Read(EventName<T> name, const char* reader = __builtin_FILE()) const {
    return Is(name) ? Parameter::Read<T>(GetData(), reader) : nullptr;
  }
};

class ObjectEvent final : public IEvent {
 public:
  explicit ObjectEvent(std::string name, std::any payload = {})
      : _name(std::move(name)), _object(std::move(payload)) {}
  explicit ObjectEvent(EventName<> name) : _name(name.name) {}
  template <class T>
  ObjectEvent(EventName<T> name, T payload) : _name(name.name), _object(std::move(payload)) {}

  const std::string& GetName() const override { return _name; }
  const std::any& GetData() const override { return _object; }

 private:
  std::string _name;
  std::any _object;
};

// A listener must also be Tracked, so that the bus can skip it once it is gone.
class IEventListener {
 public:
  virtual ~IEventListener() = default;
  // True means handled: the remaining listeners do not get the event.
  virtual bool HandleEvent(const IEvent& event) = 0;
};
