#include "game/app/ErrorReporter.h"

#include "engine/web/WebRequest.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/net/session/NetworkManager.h"
#include "game/ui/framework/popups/GenericConfirmController.h"
#include "game/ui/framework/popups/SystemPopups.h"

void ErrorReporter::GoOnline() {
  Log::Unlisten({this, &ErrorReporter::LogOfflineErrorCallbackFunction});
  Log::Listen({this, &ErrorReporter::LogErrorCallbackFunction});
}

void ErrorReporter::GoOffline() {
  Log::Unlisten({this, &ErrorReporter::LogErrorCallbackFunction});
  Log::Listen({this, &ErrorReporter::LogOfflineErrorCallbackFunction});
}

std::string ErrorReporter::PrepareLogMessage(const std::string& logString, const std::string& stackTrace) {
  std::string message = logString + "\n";
  size_t begin = 0;
  for (int line = 0; line < 3 && begin <= stackTrace.size(); ++line) {
    const size_t end = std::min(stackTrace.find('\n', begin), stackTrace.size());
    message += stackTrace.substr(begin, end - begin) + "\n";
    begin = end + 1;
  }
  return message;
}

void ErrorReporter::LogErrorCallbackFunction(const std::string& text, const std::string& stack,
                                             LogKind kind) {
  if (kind != LogKind::Error && kind != LogKind::Exception) return;
  // If reporting itself fails, or its pop-up cannot be made, that must not lead to yet another report.
  if (_reporting || text.find(GenericConfirmController::ErrorUIKey) != text.npos) return;
  const std::string report = PrepareLogMessage(text, stack);
  // An error that occurs in every frame is shown only once, until the player closes its pop-up.
  std::erase_if(_shown, [](const auto& shown) { return !SystemPopups::IsOpen(shown.second); });
  if (_shown.contains(report)) return;

  _reporting = true;
  LoggingManager::Log(report);
  Guarded([&] { _shown[report] = ShowPopup(report); }, [] { return "the pop-up of an error"; });
  Guarded([&] { SendErrorToServerForLogging(report); }, [] { return "the report of an error"; });
  _reporting = false;
}

void ErrorReporter::LogOfflineErrorCallbackFunction(const std::string& text, const std::string& stack,
                                                    LogKind kind) {
  if (kind != LogKind::Error && kind != LogKind::Exception) return;
  LoggingManager::LogWarning("OFFLINE: " + PrepareLogMessage(text, stack));
}

int32_t ErrorReporter::ShowPopup(const std::string& report) {
  if (_app.GetGlobalConfig().showOOSPopupOnException) return _app.ShowOOSPopup();
  return SystemPopups::Queue({.title = "Unhandled Exception",
                              .body = report,
                              .okButton = "Reset",
                              .cancelButton = "Ignore",
                              .onOk = {&_app, &BaseApp::Relaunch},
                              .importance = PopupImportance::Notification,
                              .looksLikeError = true});
}

void ErrorReporter::SendErrorToServerForLogging(const std::string& report) {
  const Json::Value body = Json::Value::Object({{"message", WebRequest::Escape(report)}});
  const bool accepted = _app.GetNetworkManager().SendTransaction("UnhandledExceptionController", "OnError",
                                                                 body, {}, {}, false);
  if (!accepted) _app.HandleLoadingError("tried to send message for logging");
}
