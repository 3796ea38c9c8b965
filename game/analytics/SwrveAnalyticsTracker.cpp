#include "game/analytics/SwrveAnalyticsTracker.h"

#include "engine/services/Engagement.h"
#include "game/cellar/LoggingManager.h"
#include "json/Parser.h"
#include "json/Writer.h"

namespace {

// The counters that show the service the game's economy.
struct CurrencyCounter {
  std::string_view counter;
  const char* currency;
  bool isPurchase;  // if not, it is a gift
};
constexpr CurrencyCounter currencyCounters[] = {{"hard_currency_spent", "hard_currency", true},
                                                {"soft_currency_spent", "soft_currency", true},
                                                {"third_currency_spent", "third_currency", true},
                                                {"hard_currency_acquired", "hard_currency", false},
                                                {"soft_currency_acquired", "soft_currency", false},
                                                {"third_currency_acquired", "third_currency", false},
                                                {"ascension_currency_acquired", "ascension_currency", true},
                                                {"tachyra_currency_acquired", "tachyra_currency", true}};

void ReportCurrency(const EventCounter& event) {
  const auto row = std::ranges::find(currencyCounters, event.counter, &CurrencyCounter::counter);
  if (row == std::end(currencyCounters)) return;
  if (row->isPurchase) return Engagement::Purchase(event.classs, row->currency, event.value, 1);
  Engagement::CurrencyGiven(row->currency, event.value);
}

// Uses the words before the first empty one.
Json::Value PayloadOf(const EventCounter& event) {
  const Json::Value payload = Json::Value::Object();
  for (const std::string* word :
       {&event.kingdom, &event.phylum, &event.classs, &event.genus, &event.family}) {
    if (word->empty()) break;
    payload.SetItem("st" + std::to_string(payload.Size() + 1), *word);
  }
  payload.SetItem("v", std::to_string(event.value));
  payload.SetItem("l", std::to_string(event.level));
  payload.SetItem("data", event.data);
  return payload;
}

Json::Value ReadReceipt(const std::string& text) {
  try {
    const Json::Value receipt = Json::Parser::Parse(text);
    if (receipt.Has("signedData") && receipt.Has("signature")) return receipt;
  } catch (const Json::ParseException&) {
    // Ignore its message, because it contains the text, which must not be logged.
  }
  throw std::invalid_argument("the receipt cannot be read");
}

template <class F>
void Quietly(const std::string& operation, F call) {
  try {
    call();
  } catch (const std::exception& exception) {
    LoggingManager::Log("SwrveAnalyticsTracker::" + operation +
                        ": the engagement service raised an error: " + exception.what());
  }
}

}  // namespace

void SwrveAnalyticsTracker::TrackCustomEvent(const EventCounter& event) {
  if (!Engagement::Started()) return;
  Quietly("TrackCustomEvent", [&] {
    ReportCurrency(event);
    Engagement::NamedEvent(event.counter, PayloadOf(event));
  });
}

void SwrveAnalyticsTracker::UpdateUserProperties(const Json::Value& texts) {
  if (Engagement::Started()) Quietly("UpdateUserProperties", [&] { Engagement::UserUpdate(texts); });
}

void SwrveAnalyticsTracker::TrackRevenue(const Revenue& revenue) {
  LoggingManager::Log("Tracking revenue for product: " + revenue.productIdentifier);
  Quietly("TrackRevenue", [&] {
    const Json::Value receipt = ReadReceipt(revenue.receipt);
    Engagement::StorePurchase(revenue.productIdentifier, revenue.price, revenue.currency,
                              Json::Writer::Write(receipt["signedData"]),
                              Json::Writer::Write(receipt["signature"]));
  });
}
