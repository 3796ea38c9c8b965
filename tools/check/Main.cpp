#include <iostream>

#include "tools/check/Checks.h"
#include "tools/check/ContentReading.h"

// check CONTENT PACKAGE: reads the packed data with the eyes of the game. A record that does not read, an id
// that leads nowhere and a missing text are errors, each with its file and place.
int main(int count, char** arguments) {
  if (count != 3) {
    std::cerr << "check CONTENT PACKAGE\n";
    return 2;
  }
  try {
    ContentReading content(arguments[1], arguments[2]);
    CheckRecords(content);
    CheckTables(content);
    CheckMoves(content);
    CheckLayouts(content);
    return content.IsSound() ? 0 : 1;
  } catch (const std::exception& problem) {
    std::cerr << "check: " << problem.what() << "\n";
    return 1;
  }
}
