#include <fcntl.h>
#include <sys/file.h>

#include <filesystem>
#include <iostream>

#include "tools/pack/Packing.h"

namespace fs = std::filesystem;

// pack CONTENT PACKAGE
int main(int count, char** arguments) {
  if (count != 3) {
    std::cerr << "pack CONTENT PACKAGE: makes the game's package from the content folder\n";
    return 2;
  }
  const fs::path package = arguments[2];
  if (fs::exists(package) && !fs::is_empty(package) && !fs::exists(package / "Resources")) {
    std::cerr << package << " is no package, and would be replaced by one\n";
    return 2;
  }
  // One after the other: two games may be started at once, and each builds first.
  flock(open(package.parent_path().c_str(), O_RDONLY | O_CLOEXEC), LOCK_EX);
  Packing packing(arguments[1], package);
  PackResources(packing);
  PackSprites(packing);
  PackProps(packing);
  PackFigures(packing);
  PackIcons(packing);
  PackViews(packing);
  PackTimelines(packing);
  PackSounds(packing);
  PackSchemas(packing);
  PackData(packing);
  PackLands(packing);
  PackBundles(packing);
  return packing.Finish() ? 0 : 1;
}
