#pragma once

#include "game/analytics/TrackingManager.h"
#include "game/analytics/UAConstants.h"

// One event of the TrackingManager while it is put together. It begins with the default data, and may be sent
// more than once, with other words each time.
class TrackedEvent {
 public:
  using Members = std::initializer_list<Json::Member>;
  struct Words {
    std::string n, st1, st2, st3;
    int32_t v = 0;
  };

  TrackedEvent(TrackingManager& tracking, Words words, const BattleInstance* battle = nullptr);

  Words words;
  const int32_t level;
  const Json::Value data;

  TrackedEvent& With(Members members);
  // Gives it a publisher event, in place of the one it had.
  TrackedEvent& Publish(std::string_view name, Members members);
  TrackedEvent& PublishAlso(Members members);
  TrackedEvent& PublishWallet();
  // The publisher event "sink": the event's value was spent on what its name says.
  TrackedEvent& PublishSink(const std::string& currencyType, const std::string& location);
  Json::Value Published() const { return data["tollanaData"]; }

  TrackedEvent& Send();
  // Once for each of the costs, with its kind as the third word and its amount as the value.
  TrackedEvent& SendForEach(TrackingManager::Costs costs, const std::function<void(TrackedEvent&)>& publish);

  // A milestone for the attribution services, with the event's own words or with others.
  void Attribute(const char* token) const { Attribute(token, words); }
  void Attribute(const char* token, const Words& as) const;
  void AttributeAfterTutorial(const char* token, const Words& as) const;
  Json::Value Parameters(const Words& as) const;

 private:
  TrackingManager& _tracking;
};
