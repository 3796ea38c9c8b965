#pragma once

#include "game/cellar/EventManager.h"

// What its holder hears of a bus, until End or until the holder is gone:
//
//   _heard.On(events, HeroEvents::LevelUp, {this, &HeroLibraryHub::ShowHeroes});
//
// Whoever takes an event away from others is an IEventListener.
class Listening {
 public:
  Listening();
  Listening(const Listening&) = delete;
  ~Listening();

  template <class T>
  void On(EventManager& events, EventName<T> name, std::type_identity_t<Action<const T&>> heard,
          const char* reader = __builtin_FILE()) {
    Add(events, name.name, [name, heard = std::move(heard), reader](const IEvent& event) {
      if (const T* payload = event.Read(name, reader)) heard(*payload);
    });
  }
  void On(EventManager& events, EventName<> name, Action<> heard) {
    Add(events, name.name, [heard = std::move(heard)](const IEvent&) { heard(); });
  }
  // Any of them, whatever they carry.
  void OnAny(EventManager& events, std::initializer_list<std::string_view> names,
             const Action<const IEvent&>& heard) {
    for (const std::string_view name : names) Add(events, name, heard);
  }
  void End();

 private:
  struct Ear;  // one for each event, so that who leaves and comes back in one frame is not lost

  void Add(EventManager& events, std::string_view name, Action<const IEvent&> hear);

  std::vector<std::unique_ptr<Ear>> _ears;
};
