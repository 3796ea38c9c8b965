#include <spawn.h>
#include <sys/wait.h>

#include <filesystem>

#include "tools/pack/Packing.h"

// The pictures of places need all of the engine, and are taken anew when anything in it has changed. A
// program of its own does that (tools/views/), so that this one holds little of the engine and seldom makes
// the rest anew.
void PackViews(Packing& packing) {
  std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "views",
              content = packing.Content(), package = packing.Package();
  char* const words[] = {program.data(), content.data(), package.data(), nullptr};
  pid_t views = 0;
  int result = 1;
  if (posix_spawn(&views, program.c_str(), nullptr, nullptr, words, environ) == 0) waitpid(views, &result, 0);
  if (result != 0) packing.Problem("views", "not all pictures of places could be taken");
}
