#pragma once

#include "server/Database.h"

// What the publisher keeps of its players: their accounts, and what they have written to its support.
// Passwords are kept as salted digests only. What cannot be is a Refusal.
class Publisher {
 public:
  explicit Publisher(Database& database) : _database(database) {}

  // Both answer the address as it is kept.
  std::string SignUp(const std::string& email, const std::string& password, int64_t age, bool wantsNews);
  std::string LogIn(const std::string& email, const std::string& password);

  void FileTicket(const std::string& account, const std::string& ticket, int64_t now);

  static std::string CheckedAddress(std::string email);

 private:
  Database& _database;
};
