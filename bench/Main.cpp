#include <benchmark/benchmark.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <iostream>
#include <sstream>

void RegisterDrawn();  // those that measure the driver's drawing, too (ScreensBench.cpp)

// False if the filter matches none of the benchmarks in this process.
static bool RunAll() {
  std::ostringstream complaint;
  benchmark::BenchmarkReporter* reporter = benchmark::CreateDefaultDisplayReporter();
  reporter->SetErrorStream(&complaint);
  return benchmark::RunSpecifiedBenchmarks(reporter) > 0;
}

// The software driver can be set up only once in a process: either it draws, or it accepts all calls and does
// nothing. So the benchmarks of the game's own work run first, in a separate process.
int main(int count, char** arguments) {
  constexpr int32_t none = 2;
  benchmark::Initialize(&count, arguments);
  if (benchmark::ReportUnrecognizedArguments(count, arguments)) return 1;
  const pid_t undrawn = fork();
  if (undrawn == 0) {
    setenv("GALLIUM_NOOP", "1", 1);
    return RunAll() ? 0 : none;
  }
  int status = 0;
  waitpid(undrawn, &status, 0);
  benchmark::ClearRegisteredBenchmarks();
  RegisterDrawn();
  const bool hasDrawn = RunAll();
  if (WIFEXITED(status) && WEXITSTATUS(status) != none) return WEXITSTATUS(status);
  if (!hasDrawn) std::cerr << "No benchmark has such a name" << std::endl;
  return WIFEXITED(status) && hasDrawn ? 0 : 1;
}
