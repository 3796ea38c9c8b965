#pragma once

#include <deque>

#include "server/Database.h"

// Keeps the latest replies, for requests that are sent again because the reply was lost. A request without an
// id never counts as a repetition.
class Replies {
 public:
  explicit Replies(Database& database);

  std::optional<std::string> Find(const std::string& sender, const std::string& id);
  // Stores the reply on disk, in the open transaction.
  void Keep(const std::string& sender, const std::string& id, const std::string& reply);
  // Refusals are counted separately, so that they never push out the replies to successful requests.
  void KeepRefusal(const std::string& sender, const std::string& id, const std::string& reply);
  // Replies that contain a token are never written to disk, so they are lost when the server stops.
  void KeepSecret(const std::string& sender, const std::string& id, const std::string& reply);

 private:
  struct Secret {
    std::string sender, id, reply;
  };

  Database& _database;
  std::deque<Secret> _secrets;
};
