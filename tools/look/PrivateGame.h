#pragma once

#include "tests/server/ServerProcess.h"

// The real game for as long as this lives, without a window, with a server and a device of its own that
// nobody keeps. It has arrived in the hub when it is made.
class PrivateGame {
 public:
  static constexpr float Frame = 1 / 60.0f;

  PrivateGame();  // throws std::runtime_error if it does not arrive
  ~PrivateGame();

  static void Step();

 private:
  void PointPackageAtServer() const;

  ServerProcess _server;
  const std::string _built;  // the package
};
