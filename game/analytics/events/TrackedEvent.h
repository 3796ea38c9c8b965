#pragma once

#include "game/analytics/TrackingManager.h"
#include "game/analytics/UAConstants.h"

// Builds one event of the TrackingManager. It starts with the default data, and can be sent several times
// with different words.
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
  // Sets the publisher event, and replaces an earlier one.
  TrackedEvent& Publish(std::string_view name, Members members);
  TrackedEvent& PublishAlso(Members members);
  TrackedEvent& PublishWallet();
  // The publisher event "sink": the event's value was spent on the thing that the event is named after.
  TrackedEvent& PublishSink(const std::string& currencyType, const std::string& location);
  Json::Value Published() const { return data["tollanaData"]; }

  TrackedEvent& Send();
  // Sends the event once for each cost, with the currency as the third word and the amount as the value.
  TrackedEvent& SendForEach(TrackingManager::Costs costs, const std::function<void(TrackedEvent&)>& publish);

  // Sends a milestone to the attribution services, with the event's own words or with others.
  void Attribute(const char* token) const { Attribute(token, words); }
  void Attribute(const char* token, const Words& as) const;
  void AttributeAfterTutorial(const char* token, const Words& as) const;
  Json::Value Parameters(const Words& as) const;

 private:
  TrackingManager& _tracking;
};
