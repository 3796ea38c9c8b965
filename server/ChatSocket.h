#pragma once

#include <mutex>
#include <thread>

#include "json/Standard.h"

// Sends chat messages to web sockets as they are written. A client connects to the path that it was given;
// the path is good for one connection.
class ChatSocket {
 public:
  explicit ChatSocket(int port);  // 0 picks a free one
  ~ChatSocket();
  int Port() const { return _port; }

  std::string Invite(const std::string& channel);  // the path
  void Broadcast(const std::string& channel, const std::string& message);

 private:
  struct Connection {
    int file;
    std::string channel;  // none before the handshake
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
  std::mutex _lock;  // over everything below
  std::map<std::string, std::string> _invited;
  std::vector<Connection> _connections;
  bool _stopping = false;
  std::thread _thread;
};
