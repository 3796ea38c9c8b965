#include <fcntl.h>
#include <sys/file.h>

#include <filesystem>
#include <iostream>

#include "tools/pack/Packing.h"

namespace fs = std::filesystem;

// pack CONTENT FOLDER/package
int main(int count, char** arguments) {
  // Accepts only a folder with this name, because everything in the folder will be lost.
  if (count != 3 || fs::path(arguments[2]).filename() != "package") {
    std::cerr << "pack CONTENT FOLDER/package: makes the game's package from the content folder, in place of "
                 "the last\n";
    return 2;
  }
  // Only one packer may run at a time, and an editor builds without the lock of tools/build. This lock lasts
  // until the program has ended, and also the one that takes its pictures.
  const std::string lock = std::string(arguments[2]) + ".lock";
  flock(open(lock.c_str(), O_RDWR | O_CREAT, 0666), LOCK_EX);
  Packing packing(arguments[1], arguments[2]);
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
