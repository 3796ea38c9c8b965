#include "server/Publisher.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>

#include "server/Feature.h"
#include "server/Text.h"

namespace {

constexpr int64_t youngestAge = 13;
constexpr size_t shortestPassword = 8;
constexpr int hashRounds = 600'000;
constexpr size_t ticketsADay = 10;

std::string DigestOf(const std::string& password, const std::string& salt) {
  std::string key(32, '\0');
  if (PKCS5_PBKDF2_HMAC(password.data(), static_cast<int>(password.size()),
                        reinterpret_cast<const uint8_t*>(salt.data()), static_cast<int>(salt.size()),
                        hashRounds, EVP_sha256(), static_cast<int>(key.size()),
                        reinterpret_cast<uint8_t*>(key.data())) != 1)
    throw std::runtime_error("A password could not be hashed");
  return Sha256(key);
}

bool AreSame(const std::string& a, const std::string& b) {
  return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

const Feature feature({.name = "Publisher",
                       .tables = {
                           R"(CREATE TABLE IF NOT EXISTS publisher_accounts (
                                     email TEXT PRIMARY KEY, salt TEXT, digest TEXT, news INTEGER))",
                           "CREATE TABLE IF NOT EXISTS tickets (account TEXT, time INTEGER, ticket TEXT)"}});

}  // namespace

std::string Publisher::CheckedAddress(std::string email) {
  const size_t at = email.find('@');
  const bool isPlain = std::ranges::none_of(email, [](uint8_t c) { return c <= ' '; });
  if (!isPlain || at == 0 || at == email.npos || email.find('.', at + 2) == email.npos || email.back() == '.')
    throw Refusal("This is no e-mail address");
  std::ranges::transform(email, email.begin(), [](uint8_t c) { return std::tolower(c); });
  return email;
}

std::string Publisher::SignUp(const std::string& email, const std::string& password, int64_t age,
                              bool wantsNews) {
  const std::string address = CheckedAddress(email);
  if (age < youngestAge) throw Refusal("You are too young for an account");
  if (password.size() < shortestPassword) throw Refusal("A password needs eight characters at least");
  if (!_database.Run("SELECT 1 FROM publisher_accounts WHERE email = ?", {address}).empty())
    throw Refusal("This address has an account");
  const std::string salt = RandomText();
  _database.Run("INSERT INTO publisher_accounts VALUES (?, ?, ?, ?)",
                {address, salt, DigestOf(password, salt), int64_t{wantsNews}});
  return address;
}

std::string Publisher::LogIn(const std::string& email, const std::string& password) {
  const std::string address = CheckedAddress(email);
  const std::vector<Database::Row> rows =
      _database.Run("SELECT salt, digest FROM publisher_accounts WHERE email = ?", {address});
  if (rows.empty() || !AreSame(DigestOf(password, rows[0][0]), rows[0][1]))
    throw Refusal("The address or the password is wrong");
  return address;
}

void Publisher::FileTicket(const std::string& account, const std::string& ticket, int64_t now) {
  const auto today =
      _database.Run("SELECT 1 FROM tickets WHERE account = ? AND time >= ?", {account, StartOfDay(now)});
  if (today.size() >= ticketsADay) throw Refusal("You have written often enough for one day");
  _database.Run("INSERT INTO tickets VALUES (?, ?, ?)", {account, now, ticket});
}
