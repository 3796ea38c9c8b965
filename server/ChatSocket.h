#pragma once

#include <mutex>
#include <thread>

#include "json/Standard.h"

// Sends new chat messages to clients over web sockets. A client connects to the path that it was given; each
// path is valid for one connection.
class ChatSocket {
 public:
  struct Listener {
    std::string channel, account;
    bool operator==(const Listener&) const = default;
  };

  explicit ChatSocket(int port);  // 0 picks a free one
  ~ChatSocket();
  int Port() const { return _port; }

  std::string Invite(const Listener& listener);  // the path
  void Dismiss(const Listener& listener);        // ends its connections and invitations
  void Broadcast(const std::string& channel, const std::string& message);

 private:
  struct Connection {
    int file;
    Listener listener;  // empty before the handshake
    std::string received, unsent;
  };

  void Run();
  void Accept();
  bool Read(Connection& connection);
  bool ReadHandshake(Connection& connection);
  bool ReadFrames(Connection& connection);
  void Wake() const;

  int _port = 0;
  int _listener = -1;
  int _wake[2] = {-1, -1};
  std::mutex _lock;  // protects everything below
  std::map<std::string, Listener> _invited;
  std::vector<Connection> _connections;
  bool _stopping = false;
  std::thread _thread;
};
