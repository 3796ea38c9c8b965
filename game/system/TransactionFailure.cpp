#include "game/cellar/LoggingManager.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/popups/HelpersPopups.h"

void Profile::HandleTransactionFailure(const Json::Value& error) {
  const std::string text = error[error["message"].IsNull() ? "error" : "message"].Text();
  LoggingManager::LogWarning("Unhandled server error: " + text);
  Helpers::ShowOOSPopup(text);
}
