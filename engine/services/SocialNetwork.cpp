#include "engine/services/SocialNetwork.h"

#include "engine/services/Outside.h"

namespace {

bool initialized = false;

}  // namespace

void SocialNetwork::Initialize(const std::string& appId, const std::string& locale, Action<> done) {
  Outside::Note("SocialNetwork.Initialize " + appId + " " + locale);
  Outside::Answer([done] {
    initialized = true;
    done();
  });
}
bool SocialNetwork::IsInitialized() {
  return initialized;
}
void SocialNetwork::Stop() {
  initialized = false;
}

void SocialNetwork::ActivateApp() {
  Outside::Keep({"SocialNetwork.ActivateApp"});
}
void SocialNetwork::LogAppEvent(const std::string& name, std::optional<float> valueToSum,
                                const Json::Value& parameters) {
  Outside::Keep({"SocialNetwork.LogAppEvent", name, parameters, valueToSum});
}
void SocialNetwork::LogPurchase(double amount, const std::string& currency, const Json::Value& parameters) {
  Outside::Keep({"SocialNetwork.LogPurchase", "", parameters, amount, currency});
}
