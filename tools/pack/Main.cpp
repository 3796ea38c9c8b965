#include <fcntl.h>
#include <sys/file.h>

#include <filesystem>
#include <iostream>

#include "tools/pack/Packing.h"

namespace fs = std::filesystem;

// pack CONTENT FOLDER/package
int main(int count, char** arguments) {
  // Of that name only: whatever lies in another folder, nobody gets it back.
  if (count != 3 || fs::path(arguments[2]).filename() != "package") {
    std::cerr << "pack CONTENT FOLDER/package: makes the game's package from the content folder, in place of "
                 "the last\n";
    return 2;
  }
  // One after the other: an editor builds without the lock of tools/build. This one ends with the program and
  // with the one that takes its pictures.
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
