#pragma once

#include "game/cellar/EventManager.h"

// A callback for an event: a function that takes what the event carries, or one that takes nothing.
template <class... A>
struct Heard : Action<A...> {
  Heard(Action<A...> action) : Action<A...>(std::move(action)) {}
  template <class O, class F>
  requires((std::is_member_pointer_v<F> && std::is_invocable_v<F, O*, A...>) || std::is_invocable_v<F, A...>)
      Heard(O* owner, F function)
      : Action<A...>(owner, std::move(function)) {}
};

// Listens to events for the object that holds it, until End or until that object is gone:
//
//   _heard.On(events, HeroEvents::LevelUp, {this, &HeroLibraryHub::ShowHeroes});
//
// Two functions for one event both run: call End before you listen again. IEventListeners can take events
// away.
class Listening {
 public:
  Listening();
  Listening(const Listening&) = delete;
  ~Listening();

  template <class T>
  void On(EventManager& events, EventName<T> name, std::type_identity_t<Heard<const T&>> heard,
          const char* reader = __builtin_FILE()) {
    Add(events, name.name, [name, heard = std::move(heard), reader](const IEvent& event) {
      if (const T* payload = event.Read(name, reader)) heard(*payload);
    });
  }
  template <class T>
  void On(EventManager& events, EventName<T> name, const Heard<>& heard) {
    OnAny(events, {name.name}, heard);
  }
  // Any of these events, whatever they carry.
  void OnAny(EventManager& events, std::initializer_list<std::string_view> names,
             const Heard<const IEvent&>& heard) {
    for (const std::string_view name : names) Add(events, name, heard);
  }
  void OnAny(EventManager& events, std::initializer_list<std::string_view> names, const Heard<>& heard) {
    for (const std::string_view name : names) Add(events, name, [heard](const IEvent&) { heard(); });
  }
  void End();

 private:
  struct Ear;  // one per event, so that ending and listening again in the same frame works

  void Add(EventManager& events, std::string_view name, Action<const IEvent&> hear);

  std::vector<std::unique_ptr<Ear>> _ears;
};
