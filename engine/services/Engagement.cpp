#include "engine/services/Engagement.h"

#include "engine/services/Outside.h"

namespace {

std::optional<Engagement::Settings> started;
Ref<IEngagementMessageListener> messages;
Ref<IEngagementButtonListener> buttons;
Ref<IEngagementPushListener> notifications;

}  // namespace

void Engagement::Start(Settings settings) {
  Outside::Note("Engagement.Start " + std::to_string(settings.appId));
  started = std::move(settings);
}
const std::optional<Engagement::Settings>& Engagement::Started() {
  return started;
}
void Engagement::Stop() {
  started.reset();
}
void Engagement::SetMessageListener(const Ref<IEngagementMessageListener>& listener) {
  messages = listener;
}
void Engagement::SetButtonListener(const Ref<IEngagementButtonListener>& listener) {
  buttons = listener;
}
void Engagement::SetPushListener(const Ref<IEngagementPushListener>& listener) {
  notifications = listener;
}
void Engagement::SetPushToken(const std::string&) {
  Outside::Note("Engagement.SetPushToken");
}

void Engagement::NamedEvent(const std::string& name, const Json::Value& payload) {
  Outside::Keep({"Engagement.NamedEvent", name, payload});
}
void Engagement::UserUpdate(const Json::Value& properties) {
  Outside::Keep({"Engagement.UserUpdate", "", properties});
}
void Engagement::Purchase(const std::string& item, const std::string& currency, int32_t cost,
                          int32_t quantity) {
  Outside::Keep({"Engagement.Purchase", item, Json::Value::Object({{"quantity", quantity}}), cost, currency});
}
void Engagement::CurrencyGiven(const std::string& currency, double amount) {
  Outside::Keep({"Engagement.CurrencyGiven", "", {}, amount, currency});
}
void Engagement::StorePurchase(const std::string& product, double price, const std::string& currency,
                               const std::string&, const std::string&) {
  Outside::Keep({"Engagement.StorePurchase", product, {}, price, currency});
}

void Engagement::ShowMessage(const std::string& format) {
  Outside::Answer([format] {
    if (messages) messages->OnShow(format);
    if (messages) messages->OnShowing(format);
  });
}
void Engagement::PressButton(const std::string& customAction) {
  Outside::Answer([customAction] {
    if (buttons) buttons->OnAction(customAction);
  });
}
void Engagement::DismissMessage(const std::string& format) {
  Outside::Answer([format] {
    if (messages) messages->OnDismiss(format);
  });
}
