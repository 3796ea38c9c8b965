#pragma once

#include "server/ChatSocket.h"
#include "server/Database.h"
#include "server/Player.h"

// What has been said in each channel, and who has joined it.
class ChatRooms {
 public:
  ChatRooms(Database& database, ChatSocket& socket);

  void Join(const std::string& channel, const Player& player);
  void Leave(const std::string& channel, const Player& player);
  std::vector<std::string> All();
  std::vector<std::string> JoinedBy(const Player& player);

  void Say(const std::string& channel, const Player& player, const std::string& text, int64_t now);
  void Publish();                  // sends out what has been said; called once it is on the disk
  void Unsay() { _said.clear(); }  // it never got there
  // {messages, memberList}: what came after the index, the newest when there is more.
  Json::Value Since(const std::string& channel, int64_t index, int64_t most);
  std::string Invite(const std::string& channel) { return _socket.Invite(channel); }

 private:
  Database& _database;
  ChatSocket& _socket;
  std::vector<std::pair<std::string, std::string>> _said;  // channel and message
};
