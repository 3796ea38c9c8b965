#pragma once

#include "json/Standard.h"

// The game's own server as a process of its own, in a fresh folder. Its content is a small one of the tests,
// or the game's.
class ServerProcess {
 public:
  enum class Content { Small, Whole };
  explicit ServerProcess(std::string profile = "new", Content content = Content::Small);
  ~ServerProcess();

  int Port() const { return _port; }
  std::string Url() const { return "http://127.0.0.1:" + std::to_string(_port); }
  void Kill();     // without a warning
  void Restart();  // on the same port, with what it kept

 private:
  const std::string _profile;
  const Content _content;
  std::string _folder;
  int _port = 0;
  int _process = -1;
};
