#include "engine/services/GamesPlatform.h"

#include "engine/base/Crypto.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/services/Outside.h"

namespace {
bool accepts = true;
bool authenticated = false;

std::string KeyOf(const std::string& achievement) {
  return "GamesPlatform." + achievement;
}
}  // namespace

void GamesPlatform::Activate() {
  Outside::Note("GamesPlatform.Activate");
}
void GamesPlatform::SetDebugLog(bool on) {
  Outside::Note(on ? "GamesPlatform.SetDebugLog on" : "GamesPlatform.SetDebugLog off");
}

void GamesPlatform::Authenticate(Action<bool> done) {
  Outside::Note("GamesPlatform.Authenticate");
  Outside::Answer([done = std::move(done)] {
    authenticated = accepts;
    done(authenticated);
  });
}

void GamesPlatform::SignOut() {
  Outside::Note("GamesPlatform.SignOut");
  authenticated = false;
}
bool GamesPlatform::Authenticated() {
  return authenticated;
}
std::string GamesPlatform::UserId() {
  // Others get to see this, so it must not reveal the device's identifier.
  return authenticated ? "games-" + Crypto::Sha1Text(Device::Identifier()) : "";
}
std::string GamesPlatform::UserName() {
  if (!authenticated) return "";
  // Players must be able to tell each other apart, even before they have chosen names.
  const unsigned long number = std::stoul(Crypto::Sha1Text(Device::Identifier()).substr(0, 6), nullptr, 16);
  return "Player " + std::to_string(1000 + number % 9000);
}
void GamesPlatform::LoadAchievements(const std::vector<std::string>& ids,
                                     Action<const std::vector<Achievement>&> loaded) {
  if (!authenticated) return loaded({});
  Outside::Answer([ids, loaded = std::move(loaded)] {
    std::vector<Achievement> achievements;
    for (const std::string& id : ids) achievements.push_back({id, Preferences::GetInt(KeyOf(id)) == 1});
    loaded(achievements);
  });
}

void GamesPlatform::ReportProgress(const std::string& id, double percent, Action<bool> reported) {
  if (!authenticated) return;
  Outside::Note("GamesPlatform.ReportProgress " + id);
  if (percent >= 100) Preferences::SetInt(KeyOf(id), 1);
  Outside::Answer([reported = std::move(reported)] { reported(true); });
}

void GamesPlatform::SetAccepting(bool accepting) {
  accepts = accepting;
}
