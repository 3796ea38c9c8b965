#pragma once

#include "server/ChatSocket.h"
#include "server/Database.h"
#include "server/Player.h"

// What has been said in each channel, and who has joined it.
class ChatRooms {
 public:
  ChatRooms(Database& database, ChatSocket& socket);

  void Join(const std::string& channel, const std::string& account);
  void Leave(const std::string& channel, const std::string& account);
  std::vector<std::string> All();
  std::vector<std::string> JoinedBy(const std::string& account);  // the one joined longest ago first

  void Say(const std::string& channel, const Player& player, const std::string& text, int64_t now);
  void Publish();  // tells the sockets what has been said and who has left; called once it is on the disk
  void Unsay();    // it never got there
  // {messages, memberList}: the next ones after the index. From index 0, the newest.
  Json::Value Since(const std::string& channel, int64_t index, int64_t most);
  std::string Invite(const std::string& channel, const Player& player) {
    return _socket.Invite({channel, player.Id()});
  }

 private:
  Database& _database;
  ChatSocket& _socket;
  std::vector<std::pair<std::string, std::string>> _said;  // channel and message
  std::vector<ChatSocket::Listener> _left;
};
