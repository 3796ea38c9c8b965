#pragma once

#include "server/ChatSocket.h"
#include "server/Database.h"
#include "server/Player.h"

// The messages and members of each chat channel.
class ChatRooms {
 public:
  ChatRooms(Database& database, ChatSocket& socket);

  void Join(const std::string& channel, const std::string& account);
  void Leave(const std::string& channel, const std::string& account);
  std::vector<std::string> All();
  std::vector<std::string> JoinedBy(const std::string& account);  // the one joined longest ago comes first

  void Say(const std::string& channel, const Player& player, const std::string& text, int64_t now);
  void Publish();  // sends new messages to the sockets, and disconnects those who left; call after the commit
  void Unsay();    // drops what was to be published, because the transaction failed
  // {messages, memberList}: the messages after this index. For index 0, the newest ones.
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
