#include "engine/services/Attribution.h"

#include "engine/services/Outside.h"

namespace {

std::optional<Attribution::Settings> started;

}  // namespace

void Attribution::Start(Settings settings) {
  Outside::Note("Attribution.Start");
  started = std::move(settings);
}
const std::optional<Attribution::Settings>& Attribution::Started() {
  return started;
}
void Attribution::Stop() {
  started.reset();
}

void Attribution::TrackEvent(const std::string& token, const Json::Value& parameters,
                             const std::optional<Revenue>& revenue) {
  Outside::Report report{"Attribution.TrackEvent", token, parameters};
  if (revenue) {
    report.amount = revenue->amount;
    report.currency = revenue->currency;
  }
  Outside::Keep(std::move(report));
}
