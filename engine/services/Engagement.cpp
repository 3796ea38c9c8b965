#include "engine/services/Engagement.h"

#include "engine/services/Outside.h"

namespace {

std::optional<Engagement::Settings> started;
Ref<IEngagementMessageListener> messages;
Ref<IEngagementButtonListener> buttons;

}  // namespace

void Engagement::Start(Settings settings) {
  Outside::Note("Engagement.Start " + std::to_string(settings.appId));
  started = std::move(settings);
}
const std::optional<Engagement::Settings>& Engagement::Started() {
  return started;
}
void Engagement::SetMessageListener(const Ref<IEngagementMessageListener>& listener) {
  messages = listener;
}
void Engagement::SetButtonListener(const Ref<IEngagementButtonListener>& listener) {
  buttons = listener;
}
void Engagement::SetPushToken(const std::string&) {
  Outside::Note("Engagement.SetPushToken");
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
