#include "game/profile/WhenRefused.h"

#include "game/cellar/LoggingManager.h"
#include "game/profile/Profile.h"
#include "json/Writer.h"

void WhenRefused::Run(const Json::Value& reason, const ProfileServices& services) const {
  if (_answer || _answer.FellSilent()) return _answer(reason);
  LoggingManager::LogWarning("A request was refused: " + Json::Writer::Write(reason, false));
  if (_textId && !reason.IsNull()) services.askToRetry(_textId, _askAgain);
}
