#include "game/profile/WhenRefused.h"

#include "game/cellar/LoggingManager.h"
#include "game/profile/Profile.h"
#include "json/Writer.h"

void WhenRefused::Run(const Json::Value& reason, const ProfileServices& services) const {
  if (_answer || _answer.FellSilent()) return _answer(reason);
  LoggingManager::LogWarning("A request was refused: " + Json::Writer::Write(reason, false));
  const bool isWaitedFor = !_askAgain.FellSilent();  // by the screen that has asked
  if (_textId && isWaitedFor && !reason.IsNull()) services.askToRetry(_textId, _askAgain);
}
