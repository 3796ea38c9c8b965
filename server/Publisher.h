#pragma once

#include "server/Database.h"

// The publisher's data about its players: their accounts, and their messages to its support. Passwords are
// stored only as salted digests. Impossible requests throw a Refusal.
class Publisher {
 public:
  explicit Publisher(Database& database) : _database(database) {}

  // Both return the address as it is stored.
  std::string SignUp(const std::string& email, const std::string& password, int64_t age, bool wantsNews);
  std::string LogIn(const std::string& email, const std::string& password);

  void FileTicket(const std::string& account, const std::string& ticket, int64_t now);

  static std::string CheckedAddress(std::string email);

 private:
  Database& _database;
};
