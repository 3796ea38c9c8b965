#include <iostream>

#include "tools/pack/Packing.h"

// pack CONTENT PACKAGE
int main(int count, char** arguments) {
  if (count != 3) {
    std::cerr << "pack CONTENT PACKAGE: makes the game's package from the content folder\n";
    return 2;
  }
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
