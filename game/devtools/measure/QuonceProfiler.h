#pragma once

#include "engine/objects/Routine.h"
#include "json/Enum.h"

// Records what happens while a named profile is running, and sends it to the profiling server when the
// profile is stopped. Without a server, nothing happens.
class QuonceProfiler {
 public:
  // The host comes from "GlobalConfig.txt"; if it is empty, there is no server.
  static void Setup(const std::string& host, const std::string& port, const std::string& basePath,
                    const std::string& appPath);

  // --- used only by tests so far
  static void StartProfileSession(const std::string& profileName);
  static void PauseProfileSessionIfRunning(const std::string& profileName);
  static void ResumeProfileSessionIfRunning(const std::string& profileName);
  // Up to five words, the most general first.
  static void LogProfileSessionIfRunning(const std::string& profileName, std::vector<std::string> taxonomy);
  static void StopProfileSessionIfRunning(const std::string& profileName);

 private:
  enum class SessionLogType { NO_TYPE, Start, Stop, Log, Pause, Resume };  // the server uses these numbers
  struct SessionEntry {
    SessionLogType Type;
    std::vector<std::string> Taxonomy;
    float Timestamp;
  };
  using Session = std::vector<SessionEntry>;

  static void AddIfRunning(const std::string& profileName, SessionLogType type,
                           std::vector<std::string> taxonomy = {});
  static Routine PostSessionToQUONCES(Session session, std::string url);

  static inline std::map<std::string, Session> sessionData;
  static inline std::string quoncesUrl;
};
