#pragma once

#include <condition_variable>
#include <mutex>

#include "json/Standard.h"

// Runs a piece of shell script as a child process, for tools.
namespace Scripting {

using LineHandler = std::function<void(const std::string& line)>;

struct StreamEventArgs {
  std::string Line;
};

// How a step of a tool went.
struct DetailedResult {
  bool Success = false;
  std::string Reason;
};

// Handlers can be added and removed on any thread. Raise calls those that are there at the time.
template <class... Arguments>
class Event {
 public:
  using Handler = std::function<void(const Arguments&...)>;

  // Returns the number that Unsubscribe takes.
  int32_t Subscribe(Handler handler) {
    const std::lock_guard lock(_mutex);
    _handlers[++_last] = std::move(handler);
    return _last;
  }
  void Unsubscribe(int32_t subscription) {
    const std::lock_guard lock(_mutex);
    _handlers.erase(subscription);
  }
  void Raise(const Arguments&... arguments) const {
    std::unique_lock lock(_mutex);
    const std::map<int32_t, Handler> handlers = _handlers;
    lock.unlock();
    for (const auto& [subscription, handler] : handlers) handler(arguments...);
  }

 private:
  mutable std::mutex _mutex;
  std::map<int32_t, Handler> _handlers;
  int32_t _last = 0;
};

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
  void AddLine(std::string& buffer, const std::string& line);
  void SetExitCode(int32_t exitCode);
  void End();

  std::string _failureReason;
  mutable std::mutex _mutex;
  mutable std::condition_variable _change;
  std::string _stdout;
  std::string _stderr;
  int32_t _exitCode = 0;
  bool _ended = false;
};

class ScriptFile;

class TempScript {
 public:
  TempScript(std::string directory, std::string contents)
      : _directory(std::move(directory)), _contents(std::move(contents)) {}

  // Returns at once. Another thread raises the events and calls the handlers, for each line and once at the
  // end. Then it deletes the file of the script.
  std::shared_ptr<const ProcessInfo> Run(LineHandler onStdOut = {}, LineHandler onStdErr = {},
                                         std::function<void()> onExit = {});
  // Raises no events, and keeps the file until Dispose or the end of this object. Throws std::system_error if
  // the script cannot be started.
  std::shared_ptr<const ProcessInfo> RunAndWait();

  Event<StreamEventArgs>& StdOut() { return _events->stdOut; }
  Event<StreamEventArgs>& StdError() { return _events->stdError; }
  Event<>& Exited() { return _events->exited; }

  std::string TempFilePath() const;  // of the last run; "" when there is no file
  void Dispose();                    // deletes it

 private:
  struct Events {
    Event<StreamEventArgs> stdOut;
    Event<StreamEventArgs> stdError;
    Event<> exited;
  };

  std::string _directory;
  std::string _contents;
  std::shared_ptr<Events> _events = std::make_shared<Events>();  // a run may outlast this object
  std::shared_ptr<ScriptFile> _file;
};

}  // namespace Scripting
