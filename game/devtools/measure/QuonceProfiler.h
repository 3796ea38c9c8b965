#pragma once

#include "engine/objects/Routine.h"
#include "json/Enum.h"

// Takes down what happens during a named session, and sends it to the profiling server once that has been
// stopped. Without a server everything is as quiet as without a session.
class QuonceProfiler {
 public:
  // "GlobalConfig.txt" names the host; an empty one is none.
  static void Setup(const std::string& host, const std::string& port, const std::string& basePath,
                    const std::string& appPath);

  // --- nobody asks these yet
  static void StartProfileSession(const std::string& profileName);
  static void PauseProfileSessionIfRunning(const std::string& profileName);
  static void ResumeProfileSessionIfRunning(const std::string& profileName);
  // Up to five words, the widest first.
  static void LogProfileSessionIfRunning(const std::string& profileName, std::vector<std::string> taxonomy);
  static void StopProfileSessionIfRunning(const std::string& profileName);

 private:
  enum class SessionLogType { NO_TYPE, Start, Stop, Log, Pause, Resume };  // the server knows the numbers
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
