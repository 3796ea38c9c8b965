#include <spawn.h>
#include <sys/wait.h>

#include <filesystem>

#include "engine/base/Crypto.h"
#include "engine/content/FileSet.h"
#include "tools/pack/Packing.h"

// Each content/views/<name>.json is a layout of a place with a camera in it. The camera's picture becomes the
// texture <name>, so it is never out of date. These pictures need the whole engine, and are taken again when
// it has changed. A separate program does this (tools/views/), so that this one contains only little of the
// engine, and seldom has to make everything else again.
void PackViews(Packing& packing) {
  const std::vector<std::string> views = packing.Files("views");
  if (views.empty()) return;
  std::vector<std::string> sources = views;  // and all that a place can be made of
  for (const char* folder : {"props", "resources/Prefabs/Places", "resources/Materials", "resources/Shaders",
                             "resources/Textures"})
    std::ranges::move(packing.Files(folder), std::back_inserter(sources));
  std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "views";
  const auto takePictures = [&] {
    for (const std::string& view : views) packing.Parse(view);  // only checks that it can be read
    std::string content = packing.Content(), package = packing.Package();
    char* const words[] = {program.data(), content.data(), package.data(), nullptr};
    pid_t process = 0;
    int result = 1;
    if (posix_spawn(&process, program.c_str(), nullptr, nullptr, words, environ) == 0)
      waitpid(process, &result, 0);
    if (result != 0) throw FileProblem("views", "not all pictures of places could be taken");
    Packing::Outputs pictures;
    for (const std::string& view : views) {
      const std::string file = "Resources/Views/" + std::filesystem::path(view).stem().string() + ".png";
      std::string picture = ReadFile(package + "/" + file).value();
      // Plain pictures are not listed, so that the next build tries again: by then the machine may draw.
      if (Image::FromPng(picture).value().width > 1) pictures.emplace_back(file, std::move(picture));
    }
    return pictures;
  };
  packing.Make("Resources/Views", sources, takePictures, Crypto::Sha1Text(ReadFile(program).value_or("")));
}
