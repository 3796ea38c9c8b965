#include "server/Replies.h"

namespace {

constexpr int64_t keptOfEachSender = 64;  // a client keeps failed requests for later while it sends others
constexpr size_t secretsKept = 256;

std::string RefusalsOf(const std::string& sender) {
  return sender + " refused";
}

}  // namespace

Replies::Replies(Database& database) : _database(database) {
  _database.Run(R"(CREATE TABLE IF NOT EXISTS replies (
      number INTEGER PRIMARY KEY, account TEXT, request TEXT, reply TEXT, UNIQUE (account, request)))");
}

std::optional<std::string> Replies::Find(const std::string& sender, const std::string& id) {
  for (const Secret& secret : _secrets) {
    if (secret.sender == sender && secret.id == id) return secret.reply;
  }
  return _database.One("SELECT reply FROM replies WHERE account IN (?, ?) AND request = ?",
                       {sender, RefusalsOf(sender), id});
}

void Replies::Keep(const std::string& sender, const std::string& id, const std::string& reply) {
  if (id.empty()) return;
  _database.Run("INSERT INTO replies (account, request, reply) VALUES (?, ?, ?)", {sender, id, reply});
  _database.Run(R"(DELETE FROM replies WHERE number IN
                   (SELECT number FROM replies WHERE account = ? ORDER BY number DESC LIMIT -1 OFFSET ?))",
                {sender, keptOfEachSender});
}

void Replies::KeepRefusal(const std::string& sender, const std::string& id, const std::string& reply) {
  Keep(RefusalsOf(sender), id, reply);
}

void Replies::KeepSecret(const std::string& sender, const std::string& id, const std::string& reply) {
  if (id.empty()) return;
  _secrets.push_back({sender, id, reply});
  if (_secrets.size() > secretsKept) _secrets.pop_front();
}
