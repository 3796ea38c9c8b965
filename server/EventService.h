#pragma once

#include <mutex>

#include "json/Value.h"
#include "server/Database.h"

struct ServerOptions;

// Receives the batches of analytics events that games send, and stores the latest events as JSON in the table
// "events" of events.db. It shares nothing with the other services, so that players never wait for it.
class EventService {
 public:
  struct Reply {
    int status;
    std::string body;
  };

  explicit EventService(const ServerOptions& options);

  Reply Take(const std::string& ticket, const std::string& contentType, const std::string& body);

 private:
  void Keep(const std::vector<Json::Value>& events);

  std::string _ticket;
  std::map<int64_t, Json::Value> _schemas;  // by fingerprint

  std::mutex _lock;  // one batch at a time
  Database _database;
};
