#pragma once

#include <deque>

#include "server/Database.h"

// The latest replies, for requests that come again because their answer was lost. A request without an id is
// never the same as another.
class Replies {
 public:
  explicit Replies(Database& database);

  std::optional<std::string> Find(const std::string& sender, const std::string& id);
  // On the disk, with whatever else the open transaction changes.
  void Keep(const std::string& sender, const std::string& id, const std::string& reply);
  // Counted apart: however many there are, they push out no reply of something that was done.
  void KeepRefusal(const std::string& sender, const std::string& id, const std::string& reply);
  // A reply with a token in it never reaches the disk, and so does not outlast the process.
  void KeepSecret(const std::string& sender, const std::string& id, const std::string& reply);

 private:
  struct Secret {
    std::string sender, id, reply;
  };

  Database& _database;
  std::deque<Secret> _secrets;
};
