#include "server/ChatRooms.h"

#include "server/Text.h"

ChatRooms::ChatRooms(Database& database, ChatSocket& socket) : _database(database), _socket(socket) {
  _database.Run(R"(CREATE TABLE IF NOT EXISTS messages (
      channel TEXT, number INTEGER, account TEXT, name TEXT, text TEXT, time INTEGER,
      PRIMARY KEY (channel, number)))");
  _database.Run(
      "CREATE TABLE IF NOT EXISTS members (channel TEXT, account TEXT, PRIMARY KEY (channel, account))");
}

// Joining again makes this the channel that the player joined last.
void ChatRooms::Join(const std::string& channel, const std::string& account) {
  _database.Run("INSERT OR REPLACE INTO members VALUES (?, ?)", {channel, account});
}

void ChatRooms::Leave(const std::string& channel, const std::string& account) {
  _database.Run("DELETE FROM members WHERE channel = ? AND account = ?", {channel, account});
  _left.push_back({channel, account});
}

std::vector<std::string> ChatRooms::All() {
  return _database.FirstOfEach("SELECT DISTINCT channel FROM members ORDER BY channel");
}

std::vector<std::string> ChatRooms::JoinedBy(const std::string& account) {
  return _database.FirstOfEach("SELECT channel FROM members WHERE account = ? ORDER BY rowid", {account});
}

void ChatRooms::Say(const std::string& channel, const Player& player, const std::string& text, int64_t now) {
  _database.Run(
      "INSERT INTO messages SELECT ?1, coalesce(max(number), 0) + 1, ?2, ?3, ?4, ?5 FROM messages "
      "WHERE channel = ?1",
      {channel, player.Id(), player.Name(), text, now});
  _said.emplace_back(channel, WriteJson(Since(channel, 0, 1)["messages"][0]));
}

void ChatRooms::Publish() {
  for (const ChatSocket::Listener& listener : std::exchange(_left, {})) _socket.Dismiss(listener);
  for (const auto& [channel, message] : std::exchange(_said, {})) _socket.Broadcast(channel, message);
}

void ChatRooms::Unsay() {
  _said.clear();
  _left.clear();
}

Json::Value ChatRooms::Since(const std::string& channel, int64_t index, int64_t most) {
  const Json::Value messages = Json::Value::Array(), members = Json::Value::Array();
  const char* newest = R"(SELECT * FROM (SELECT account, name, text, time, number FROM messages
                          WHERE channel = ? AND number > ? ORDER BY number DESC LIMIT ?) ORDER BY number)";
  const char* next = R"(SELECT account, name, text, time, number FROM messages
                        WHERE channel = ? AND number > ? ORDER BY number LIMIT ?)";
  for (const Database::Row& row : _database.Run(index == 0 ? newest : next, {channel, index, most})) {
    messages.Append(Json::Value::Object({{"userID", row[0]},
                                         {"name", row[1]},
                                         {"msg", row[2]},
                                         {"timestamp", int64_t{std::stoll(row[3])}},
                                         {"index", int64_t{std::stoll(row[4])}}}));
  }
  for (const Database::Row& row : _database.Run("SELECT account FROM members WHERE channel = ?", {channel}))
    members.Append(Json::Value::Object({{"id", row[0]}, {"rank", "Member"}}));
  return Json::Value::Object({{"messages", messages}, {"memberList", members}});
}
