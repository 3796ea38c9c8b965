#pragma once

#include "tests/server/ServerProcess.h"

// The real game, without a window, with a temporary server and device of its own. It runs as long as this
// object exists. When the constructor returns, the game shows the home screen.
class PrivateGame {
 public:
  static constexpr float Frame = 1 / 60.0f;

  PrivateGame();  // throws std::runtime_error if the game does not get there
  ~PrivateGame();

  static void Step();

 private:
  void PointPackageAtServer() const;

  ServerProcess _server;
  const std::string _built;  // the package
};
