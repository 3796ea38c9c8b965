#include "engine/services/Community.h"

#include "engine/services/Outside.h"

namespace {

Community::Listener listening;
Community::User user;
bool isEnabled = false, isOpen = false;

}  // namespace

void Community::SetListener(Listener listener) {
  listening = std::move(listener);
}

void Community::Start(const std::string&, const std::string&) {
  Outside::Note("Community.Start");
}

void Community::SetNotifications(bool on) {
  Outside::Note(on ? "Community.SetNotifications on" : "Community.SetNotifications off");
}

void Community::SetLanguage(const std::string& language, const std::string& fallback) {
  Outside::Note("Community.SetLanguage " + language + ", " + fallback);
}

bool Community::IsEnabled() {
  return isEnabled;
}

bool Community::IsLoggedIn() {
  return !user.userId.empty();
}

void Community::Login(const std::string& gameUser, Action<const User*, const Failure&> answer) {
  Outside::Note("Community.Login");
  Outside::Answer([gameUser, answer = std::move(answer)] {
    if (gameUser.empty()) return answer(nullptr, {1, "Nobody is nobody's name"});
    user = {"member-" + gameUser, "game", user.nickname};
    answer(&user, {});
    listening.onLoginChanged(true);
  });
}

void Community::SetNickname(const std::string& nickname, Action<bool> answer) {
  Outside::Answer([nickname, answer = std::move(answer)] {
    user.nickname = nickname;
    answer(true);
  });
}

void Community::Show() {
  Outside::Note("Community.Show");
  if (!std::exchange(isOpen, true)) Outside::Answer([] { listening.onAppeared(); });
}

void Community::Dismiss() {
  if (std::exchange(isOpen, false)) Outside::Answer([] { listening.onDisappeared(); });
}

void Community::SetEnabled(bool enabled) {
  isEnabled = enabled;
  listening.onAvailable(enabled);
}

Community::Listener& Community::Listening() {
  return listening;
}
