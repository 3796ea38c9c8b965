#include "game/ui/framework/flow/UISystemLog.h"

#include "game/cellar/LoggingManager.h"

void UISystemLog::PrintError(const std::string& text) {
  onLog("<color=#ff0000>" + text + "</color>");
  LoggingManager::LogError("UISystem: " + text);
}
