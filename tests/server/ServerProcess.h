#pragma once

#include <chrono>

#include "json/Value.h"

// Runs the game's server in its own process, with a new folder. The content is either a small one for tests,
// or that of the game.
class ServerProcess {
 public:
  enum class Content { Small, Whole };
  explicit ServerProcess(std::string profile = "new", Content content = Content::Small,
                         std::string delivery = "");  // a folder that replaces the content's own
  // Starts at this time, with the test's own data ("" for the game's). With a seed, random results are the
  // same in every run.
  ServerProcess(std::string profile, std::string world, int64_t unixTime, std::optional<uint32_t> seed = {});
  ~ServerProcess();

  int Port() const { return _port; }
  std::string Url() const { return "http://127.0.0.1:" + std::to_string(_port); }
  const std::string& Folder() const { return _folder; }  // all files that it writes
  std::string Log() const;                               // since the last start
  void LimitFiles(uint64_t bytes) const;                 // no file can grow beyond this, as on a full disk
  void Kill();                                           // without a warning
  void Restart();                                        // on the same port, with the same files
  void RestartAt(int64_t unixTime);
  void RestartWithDebugController();
  bool HasWritten(std::string_view text) const;  // into any of its files
  std::vector<Json::Value> Events() const;       // all that its event service has stored, the oldest first

  // Actions are given by name only: "UnlockRoom". Refuse replaces the last one; "" is none, "*" is all.
  void Refuse(const std::string& action) const;
  void SetSilent(bool silent);  // if true, requests wait, and are answered later
  bool IsSilent() const { return _silent; }
  int32_t Answered(const std::string& action) const;  // how often since the last start

 private:
  using Wall = std::chrono::steady_clock;

  const std::string _profile;
  const Content _content;
  const std::string _delivery;
  const std::string _world;
  std::optional<int64_t> _time;  // the server's time at `_timeBegan`
  Wall::time_point _timeBegan;
  std::optional<uint32_t> _seed;
  std::string _folder;
  int _port = 0;
  int _process = -1;
  bool _silent = false;
  bool _debug = false;
};
