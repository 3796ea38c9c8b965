#include <iostream>

#include "tools/check/AssetBundleCrossPlatformValidation.h"
#include "tools/check/ContentReading.h"
#include "tools/check/MoveGuide.h"

// check CONTENT PACKAGE [CODE...]: reads the packed content like the game does. Broken records and layouts,
// unknown ids and missing texts are errors. Each is printed with its file and place.
//
// check -TestPath FOLDER: compares the bundles made for several platforms, each in a folder of its own.
//
// check -Moves: lists everything that a move can contain.
int main(int count, char** arguments) {
  if (count < 2 || (count == 2 && (*arguments[1] != '-' || std::string_view(arguments[1]) == "--help"))) {
    std::cerr << "check CONTENT PACKAGE [FOLDER OF CODE...]\n"
                 "check -TestPath FOLDER WITH A FOLDER OF BUNDLES FOR EACH PLATFORM\n"
                 "check -Moves\n";
    return 2;
  }
  try {
    if (std::string_view(arguments[1]) == "-Moves") {
      std::cout << MoveGuide();
      return 0;
    }
    if (*arguments[1] == '-') {
      AssetBundleUtils::CrossPlatformAssetVerification({arguments + 1, arguments + count});
      return 0;
    }
    return ContentReading(arguments[1], arguments[2], {arguments + 3, arguments + count}).RunChecks() ? 0 : 1;
  } catch (const std::exception& problem) {
    std::cerr << "check: " << problem.what() << "\n";
    return 1;
  }
}
