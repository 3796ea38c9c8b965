#include "engine/services/CrashReporter.h"

#include <execinfo.h>
#include <unistd.h>

#include <csignal>

#include "engine/services/Outside.h"

namespace {

std::map<std::string, std::string> keys;
std::array<char, 1000> report;  // written in advance, because a crashed program cannot allocate memory

void Report(int signal) {
  std::array<void*, 64> calls;
  alarm(5);  // also ends the program if the crash has left a lock that is needed here
  static_cast<void>(!write(STDERR_FILENO, report.data(), std::strlen(report.data())));
  backtrace_symbols_fd(calls.data(), backtrace(calls.data(), calls.size()), STDERR_FILENO);
  std::raise(signal);  // now ends the program, as it would have without this handler
}

}  // namespace

void CrashReporter::Start() {
  void* first;
  backtrace(&first, 1);  // the first call loads a library, which a crashed program could not do
  struct sigaction action = {};
  action.sa_handler = Report;
  action.sa_flags = SA_RESETHAND | SA_NODEFER;
  for (const int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT}) {
    struct sigaction present;
    sigaction(signal, nullptr, &present);
    if (present.sa_handler == SIG_DFL) sigaction(signal, &action, nullptr);  // the sanitizers tell more
  }
  SetKey("", "");
}

void CrashReporter::SetUser(const std::string& identifier) {
  Outside::Note("CrashReporter.SetUser");
  SetKey("user", identifier);
}

void CrashReporter::SetKey(const std::string& name, const std::string& value) {
  if (!name.empty()) keys[name] = value;
  std::string text = "error: The game has crashed\n";
  for (const auto& [key, known] : keys) text += key + ": " + known + "\n";
  report[text.copy(report.data(), report.size() - 1)] = '\0';
}
