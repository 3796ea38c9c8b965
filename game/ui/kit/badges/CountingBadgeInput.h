#pragma once

#include "game/ui/kit/badges/BadgeInput.h"

class OstrelApp;

// Counts when it is set up, and again after each of its events.
class CountingBadgeInput : public BadgeInput {
 protected:
  void CountOn(std::initializer_list<std::string_view> eventNames) {
    ListenTo(eventNames);
    Recount();
  }

 private:
  virtual int64_t Count(OstrelApp& app) const = 0;
  virtual bool Concerns(const IEvent&) const { return true; }

  void Recount();
  void OnEvent(const IEvent& event) final;
};
