#pragma once

#include <chrono>

#include "json/Value.h"

// The game's own server as a process of its own, in a fresh folder. Its content is a small one of the tests,
// or the game's.
class ServerProcess {
 public:
  enum class Content { Small, Whole };
  explicit ServerProcess(std::string profile = "new", Content content = Content::Small,
                         std::string delivery = "");  // a folder in place of the content's own
  // In a world of the test's own ("" for the game's), at a time of its choice. With a seed its chance is the
  // same in every run.
  ServerProcess(std::string profile, std::string world, int64_t unixTime, std::optional<uint32_t> seed = {});
  ~ServerProcess();

  int Port() const { return _port; }
  std::string Url() const { return "http://127.0.0.1:" + std::to_string(_port); }
  const std::string& Folder() const { return _folder; }  // all that it writes
  std::string Log() const;                               // since it was started last
  void LimitFiles(uint64_t bytes) const;                 // none grows beyond that, as on a full disk
  void Kill();                                           // without a warning
  void Restart();                                        // on the same port, with what it kept
  void RestartAt(int64_t unixTime);
  void RestartWithDebugController();
  bool HasWritten(std::string_view text) const;  // to any of its files
  std::vector<Json::Value> Events() const;       // that its event service keeps, the oldest first

  // Actions go by their names alone: "UnlockRoom".
  void Refuse(
      const std::string& action) const;  // from now on, in place of the last one; "" for none, "*" for all
  void SetSilent(bool silent);           // requests wait, and are answered afterwards
  bool IsSilent() const { return _silent; }
  int32_t Answered(const std::string& action) const;  // how often since it was started last

 private:
  using Wall = std::chrono::steady_clock;

  const std::string _profile;
  const Content _content;
  const std::string _delivery;
  const std::string _world;
  std::optional<int64_t> _time;  // at which it was when the wall's clock showed the next
  Wall::time_point _timeBegan;
  std::optional<uint32_t> _seed;
  std::string _folder;
  int _port = 0;
  int _process = -1;
  bool _silent = false;
  bool _debug = false;
};
