#include "json/TempScript.h"

#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <filesystem>
#include <random>
#include <system_error>
#include <thread>

namespace Scripting {
namespace {

[[noreturn]] void Fail(int error, const std::string& action) {
  throw std::system_error(error, std::generic_category(), action);
}

class Descriptor {
 public:
  explicit Descriptor(int number = -1) : _number(number) {}
  Descriptor(Descriptor&& other) noexcept : _number(std::exchange(other._number, -1)) {}
  ~Descriptor() { Close(); }
  operator int() const { return _number; }
  void Close() {
    if (_number >= 0) close(std::exchange(_number, -1));
  }

 private:
  int _number;
};

struct Pipe {
  Descriptor out;
  Descriptor in;

  static Pipe Make() {
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) Fail(errno, "Cannot make a pipe");
    return {Descriptor(ends[0]), Descriptor(ends[1])};
  }
};

// The environment of this process, with the usual places added to its path.
std::vector<std::string> Environment() {
  std::vector<std::string> variables;
  for (char** variable = environ; *variable; ++variable) {
    variables.emplace_back(*variable);
    if (variables.back().starts_with("PATH=")) variables.back() += ":/usr/local/bin:/usr/bin";
  }
  return variables;
}

pid_t Start(const std::string& directory, const std::string& script, const Pipe& output, const Pipe& errors) {
  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_addchdir_np(&actions, directory.c_str());
  posix_spawn_file_actions_adddup2(&actions, output.in, STDOUT_FILENO);
  posix_spawn_file_actions_adddup2(&actions, errors.in, STDERR_FILENO);

  std::vector<std::string> environment = Environment();
  std::vector<char*> variables;
  for (std::string& variable : environment) variables.push_back(variable.data());
  variables.push_back(nullptr);
  std::string program = "bash";
  std::string path = std::filesystem::absolute(script);
  char* arguments[] = {program.data(), path.data(), nullptr};
  pid_t process = 0;
  const int error = posix_spawnp(&process, "bash", &actions, nullptr, arguments, variables.data());
  posix_spawn_file_actions_destroy(&actions);
  if (error != 0) Fail(error, "Cannot start bash");
  return process;
}

// Reads what has arrived, and passes on its complete lines. False at the end; the rest then counts as a line.
bool ReadLines(int from, std::string& rest, const LineHandler& handle) {
  char bytes[4096];
  const ssize_t length = read(from, bytes, sizeof bytes);
  if (length < 0 && errno == EINTR) return true;
  if (length <= 0) {
    if (!rest.empty()) handle(rest);
    return false;
  }
  rest.append(bytes, length);
  size_t start = 0;
  for (size_t end; (end = rest.find('\n', start)) != rest.npos; start = end + 1)
    handle(rest.substr(start, end - start));
  rest.erase(0, start);
  return true;
}

void ReadUntilClosed(int output, int errors, const LineHandler& onOutput, const LineHandler& onErrors) {
  pollfd sources[] = {{output, POLLIN, 0}, {errors, POLLIN, 0}};
  const LineHandler* handlers[] = {&onOutput, &onErrors};
  std::string rests[2];
  while (sources[0].fd >= 0 || sources[1].fd >= 0) {
    if (poll(sources, 2, -1) < 0 && errno != EINTR) return;
    for (int i = 0; i < 2; ++i) {
      if (sources[i].fd < 0 || sources[i].revents == 0) continue;
      if (!ReadLines(sources[i].fd, rests[i], *handlers[i])) sources[i].fd = -1;
    }
  }
}

int32_t WaitForExit(pid_t process) {
  int status = 0;
  while (waitpid(process, &status, 0) < 0 && errno == EINTR) {
  }
  return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

// A script that has been started.
class Process {
 public:
  Process(const std::string& directory, const std::string& script)
      : _id(Start(directory, script, _output, _errors)) {
    _output.in.Close();
    _errors.in.Close();
  }

  // Hands over its lines until it has ended; returns its exit code.
  int32_t Finish(const LineHandler& onOutput, const LineHandler& onErrors) const {
    ReadUntilClosed(_output.out, _errors.out, onOutput, onErrors);
    return WaitForExit(_id);
  }

 private:
  Pipe _output = Pipe::Make();
  Pipe _errors = Pipe::Make();
  pid_t _id;
};

}  // namespace

// The file of a script. It is deleted with its last owner at the latest.
class ScriptFile {
 public:
  ScriptFile(const std::string& directory, const std::string& contents) {
    std::random_device random;
    int number = -1;
    while (number < 0) {
      _path = directory + "/temp-" + std::to_string(random() >> 1) + ".sh";
      number = open(_path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
      if (number < 0 && errno != EEXIST) Fail(errno, "Cannot write " + _path);
    }
    const Descriptor file(number);
    const std::string text = "#!/bin/bash\n" + contents;
    for (size_t written = 0; written < text.size();) {
      const ssize_t more = write(file, text.data() + written, text.size() - written);
      if (more < 0) {
        const int error = errno;
        unlink(_path.c_str());
        Fail(error, "Cannot write " + _path);
      }
      written += more;
    }
  }
  ScriptFile(const ScriptFile&) = delete;
  ~ScriptFile() { Delete(); }

  std::string Path() const { return _deleted ? "" : _path; }
  void Delete() {
    if (!_deleted.exchange(true)) unlink(_path.c_str());
  }

 private:
  std::atomic<bool> _deleted = false;
  std::string _path;
};

std::string ProcessInfo::StdOut() const {
  const std::lock_guard lock(_mutex);
  return _stdout;
}

std::string ProcessInfo::StdErr() const {
  const std::lock_guard lock(_mutex);
  return _stderr;
}

int32_t ProcessInfo::ExitCode() const {
  const std::lock_guard lock(_mutex);
  return _exitCode;
}

void ProcessInfo::Wait() const {
  std::unique_lock lock(_mutex);
  _change.wait(lock, [this] { return _ended || FailedToStart(); });
}

void ProcessInfo::AddLine(std::string& buffer, const std::string& line) {
  const std::lock_guard lock(_mutex);
  buffer += line + "\n";
}

void ProcessInfo::SetExitCode(int32_t exitCode) {
  const std::lock_guard lock(_mutex);
  _exitCode = exitCode;
}

void ProcessInfo::End() {
  const std::lock_guard lock(_mutex);
  _ended = true;
  _change.notify_all();
}

std::shared_ptr<const ProcessInfo> TempScript::Run(LineHandler onStdOut, LineHandler onStdErr,
                                                   std::function<void()> onExit) {
  auto info = std::make_shared<ProcessInfo>();
  const auto collect = [&info](Event<StreamEventArgs>& event, LineHandler handler, std::string& buffer) {
    return [info, &event, handler = std::move(handler), &buffer](const std::string& line) {
      event.Raise({line});
      if (handler) handler(line);
      info->AddLine(buffer, line);
    };
  };
  const LineHandler onOutput = collect(StdOut(), std::move(onStdOut), info->_stdout);
  const LineHandler onErrors = collect(StdError(), std::move(onStdErr), info->_stderr);
  try {
    _file = std::make_shared<ScriptFile>(_directory, _contents);
    std::thread([process = Process(_directory, _file->Path()), file = _file, events = _events, info, onOutput,
                 onErrors, onExit = std::move(onExit)] {
      const int32_t exitCode = process.Finish(onOutput, onErrors);
      events->exited.Raise();
      info->SetExitCode(exitCode);
      if (onExit) onExit();
      file->Delete();
      info->End();
    }).detach();
  } catch (const std::exception& exception) {
    info->_failureReason = exception.what();
  }
  return info;
}

std::shared_ptr<const ProcessInfo> TempScript::RunAndWait() {
  auto info = std::make_shared<ProcessInfo>();
  _file = std::make_shared<ScriptFile>(_directory, _contents);
  const auto onOutput = [&info](const std::string& line) { info->AddLine(info->_stdout, line); };
  const auto onErrors = [&info](const std::string& line) { info->AddLine(info->_stderr, line); };
  info->SetExitCode(Process(_directory, _file->Path()).Finish(onOutput, onErrors));
  info->End();
  return info;
}

std::string TempScript::TempFilePath() const {
  return _file ? _file->Path() : "";
}

void TempScript::Dispose() {
  if (_file) _file->Delete();
}

}  // namespace Scripting
