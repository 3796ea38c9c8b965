#include "game/cellar/Listening.h"

struct Listening::Ear final : Tracked, IEventListener {
  bool HandleEvent(const IEvent& event) override {
    hear(event);
    return false;
  }

  Ref<EventManager> events;
  std::string_view name;
  Action<const IEvent&> hear;
};

Listening::Listening() = default;
Listening::~Listening() {
  End();
}

void Listening::Add(EventManager& events, std::string_view name, Action<const IEvent&> hear) {
  Ear& ear = *_ears.emplace_back(std::make_unique<Ear>());
  ear.events = &events;
  ear.name = name;
  ear.hear = std::move(hear);
  events.AddListener(&ear, name);
}

void Listening::End() {
  // One of these callbacks may be running right now. Its Action keeps itself alive until it ends.
  for (const std::unique_ptr<Ear>& ear : std::exchange(_ears, {})) {
    if (ear->events) ear->events->DetachListener(ear.get(), ear->name);
  }
}
