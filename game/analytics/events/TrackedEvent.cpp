#include "game/analytics/events/TrackedEvent.h"

#include "game/analytics/UserAcquisitionManager.h"
#include "game/cellar/Fields.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/Currency.h"
#include "game/tutorial/FTUEManager.h"

TrackedEvent::TrackedEvent(TrackingManager& tracking, Words words, const BattleInstance* battle)
    : words(std::move(words)),
      level(tracking.GetPlayerLevel()),
      data(tracking.DefaultExtraData(battle)),
      _tracking(tracking) {}

TrackedEvent& TrackedEvent::With(Members members) {
  for (const Json::Member& member : members) data.SetItem(member.key, member.value);
  return *this;
}

TrackedEvent& TrackedEvent::Publish(std::string_view name, Members members) {
  data.SetItem("tollanaData", Json::Value::Object({{"event_name", name}}));
  return PublishAlso(members);
}

TrackedEvent& TrackedEvent::PublishAlso(Members members) {
  const Json::Value block = Published();
  for (const Json::Member& member : members) block.SetItem(member.key, member.value);
  return *this;
}

TrackedEvent& TrackedEvent::PublishWallet() {
  const Json::Value wallet = data["wallet"], block = Published();
  for (const auto [currency, amount] : wallet.Members()) {
    if (currency != "Trophies") block.SetItem("wallet_" + LowerCase(std::string(currency)), amount);
  }
  return *this;
}

TrackedEvent& TrackedEvent::PublishSink(const std::string& currencyType, const std::string& location) {
  Publish("sink", {{"purchase_target", words.n},
                   {"currency_change", words.v},
                   {"currency_type", currencyType},
                   {"purchase_location", location},
                   {"player_level", level}});
  return PublishWallet();
}

TrackedEvent& TrackedEvent::Send() {
  _tracking.Track(words.n, words.st1, words.st2, words.st3, words.v, static_cast<uint8_t>(level), data);
  return *this;
}

TrackedEvent& TrackedEvent::SendForEach(TrackingManager::Costs costs,
                                        const std::function<void(TrackedEvent&)>& publish) {
  for (const Currency& cost : costs) {
    words.st3 = TrackingManager::GetCurrencyTypeString(cost);
    words.v = cost.Value;
    publish(*this);
    Send();
  }
  return *this;
}

void TrackedEvent::Attribute(const char* token, const Words& as) const {
  if (_tracking._app) _tracking._app->GetUserAcquisitionManager()->TrackAppEvent(token, 1, Parameters(as));
}

void TrackedEvent::AttributeAfterTutorial(const char* token, const Words& as) const {
  if (_tracking._app && _tracking._app->GetFTUEManager().IsFTUEComplete()) Attribute(token, as);
}

Json::Value TrackedEvent::Parameters(const Words& as) const {
  return _tracking.KontagentDataToAdjustData(as.n, as.st1, as.st2, as.st3, data);
}
