#pragma once

#include <condition_variable>
#include <mutex>

#include "json/Standard.h"

// Runs a piece of shell script as a child process, for tools.
namespace Scripting {

using LineHandler = std::function<void(const std::string& line)>;

// One run. It may be read while the script is still running.
class ProcessInfo {
 public:
  bool FailedToStart() const { return !_failureReason.empty(); }
  const std::string& FailureReason() const { return _failureReason; }

  std::string StdOut() const;
  std::string StdErr() const;
  int32_t ExitCode() const;  // 0 until it has ended
  void Wait() const;         // until it has ended and its exit handler has run

 private:
  friend class TempScript;
  std::string _failureReason;
  mutable std::mutex _mutex;
  mutable std::condition_variable _change;
  std::string _stdout;
  std::string _stderr;
  int32_t _exitCode = 0;
  bool _ended = false;
};

class TempScript {
 public:
  TempScript(std::string directory, std::string contents)
      : _directory(std::move(directory)), _contents(std::move(contents)) {}

  // Returns at once. The handlers are called on another thread, for each line and once at the end; then the
  // file of the script is deleted.
  std::shared_ptr<const ProcessInfo> Run(LineHandler onStdOut = {}, LineHandler onStdErr = {},
                                         std::function<void()> onExit = {}) const;
  // Throws if the script cannot be started.
  std::shared_ptr<const ProcessInfo> RunAndWait() const;

 private:
  std::string _directory;
  std::string _contents;
};

}  // namespace Scripting
