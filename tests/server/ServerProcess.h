#pragma once

#include "json/Standard.h"

// The game's own server as a process of its own, with a small content and a fresh folder.
class ServerProcess {
 public:
  explicit ServerProcess(std::string profile = "new");
  ~ServerProcess();

  int Port() const { return _port; }
  std::string Url() const { return "http://127.0.0.1:" + std::to_string(_port); }
  void Kill();     // without a warning
  void Restart();  // on the same port, with what it kept

 private:
  const std::string _profile;
  std::string _folder;
  int _port = 0;
  int _process = -1;
};
