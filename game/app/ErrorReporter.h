#pragma once

#include "engine/base/Log.h"

class OstrelApp;

// While the application is set up, shows every error in the log as a pop-up and reports it to the server. So
// do not log expected problems as errors.
class ErrorReporter : public Tracked {
 public:
  explicit ErrorReporter(OstrelApp& app) : _app(app) {}

  void GoOnline();
  void GoOffline();  // errors become mere warnings

  // The log's text and the first three lines of the stack.
  static std::string PrepareLogMessage(const std::string& logString, const std::string& stackTrace);

 private:
  void LogErrorCallbackFunction(const std::string& text, const std::string& stack, LogKind kind);
  void LogOfflineErrorCallbackFunction(const std::string& text, const std::string& stack, LogKind kind);
  int32_t ShowPopup(const std::string& report);
  void SendErrorToServerForLogging(const std::string& report);

  OstrelApp& _app;
  bool _reporting = false;
  std::map<std::string, int32_t> _shown;  // reports, and the pop-ups that show them
};
