#include "engine/services/GamesPlatform.h"

#include "engine/base/Crypto.h"
#include "engine/device/Device.h"
#include "engine/services/Outside.h"

namespace {
bool accepts = true;
bool authenticated = false;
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
  // It is told around, so the device's identifier must not be read from it.
  return authenticated ? "games-" + Crypto::Sha1Text(Device::Identifier()) : "";
}
std::string GamesPlatform::UserName() {
  return authenticated ? "Player" : "";
}
void GamesPlatform::SetAccepting(bool accepting) {
  accepts = accepting;
}
