#include "server/Accounts.h"

#include "json/Parser.h"
#include "server/Player.h"
#include "server/Text.h"

Accounts::Accounts(Database& database, const Content& content, Json::Value profile)
    : _database(database), _content(content), _profile(std::move(profile)) {
  for (const char* table :
       {"CREATE TABLE IF NOT EXISTS accounts (id TEXT PRIMARY KEY, token TEXT NOT NULL, state TEXT NOT NULL)",
        "CREATE TABLE IF NOT EXISTS devices (device TEXT PRIMARY KEY, account TEXT NOT NULL REFERENCES "
        "accounts)",
        "CREATE TABLE IF NOT EXISTS socials (social TEXT PRIMARY KEY, account TEXT NOT NULL REFERENCES "
        "accounts)",
        "CREATE TABLE IF NOT EXISTS conflicts (device TEXT PRIMARY KEY, other TEXT NOT NULL REFERENCES "
        "accounts)"})
    _database.Run(table);
}

std::string Accounts::AccountOf(const char* query, const std::string& key) {
  const std::vector<Database::Row> rows = _database.Run(query, {key});
  return rows.empty() ? "" : rows[0][0];
}

std::string Accounts::Create(int64_t now) {
  const std::string account = RandomText().substr(0, 16);
  const Json::Value state = Player::Make(account, _profile, _content, now);
  _database.Run("INSERT INTO accounts VALUES (?, '', ?)", {account, WriteJson(state)});
  return account;
}

std::string Accounts::NewToken(const std::string& account) {
  const std::string token = RandomText();
  _database.Run("UPDATE accounts SET token = ? WHERE id = ?", {Sha256(token), account});
  return token;
}

Json::Value Accounts::LogIn(const Json::Value& body, int64_t now) {
  const std::string uuid = body["UUID"].Text(), socialId = body["socialId"].Text();
  if (uuid.empty() || uuid.size() > 200 || socialId.size() > 200)
    throw Refusal("A login needs a UUID of at most 200 bytes");
  const std::string device = Sha256(uuid), social = Sha256(socialId);

  std::string account = AccountOf("SELECT account FROM devices WHERE device = ?", device);
  if (!socialId.empty()) {
    const std::string other = AccountOf("SELECT account FROM socials WHERE social = ?", social);
    if (!account.empty() && !other.empty() && account != other) {
      _database.Run("INSERT OR REPLACE INTO conflicts VALUES (?, ?)", {device, other});
      const Json::Value data =
          Json::Value::Object({{"account_B_id", other}, {"account_B_token", NewToken(other)}});
      return Json::Value::Object({{"code", 412}, {"message", Json::Value::Object({{"data", data}})}});
    }
    if (account.empty()) account = other;
  }
  if (account.empty()) account = Create(now);
  _database.Run("INSERT OR REPLACE INTO devices VALUES (?, ?)", {device, account});
  if (!socialId.empty()) _database.Run("INSERT OR REPLACE INTO socials VALUES (?, ?)", {social, account});
  return Json::Value::Object(
      {{"code", 200}, {"serverNow", now}, {"account_id", account}, {"token", NewToken(account)}});
}

bool Accounts::IsLoggedIn(const std::string& account, const std::string& token) {
  return !token.empty() &&
         !_database.Run("SELECT id FROM accounts WHERE id = ? AND token = ?", {account, Sha256(token)})
              .empty();
}

Json::Value Accounts::ConflictOf(const std::string& account, const std::string& token) {
  const std::string local = AccountOf(
      "SELECT devices.account FROM conflicts JOIN devices USING (device) WHERE other = ? ORDER BY "
      "conflicts.rowid DESC",
      account);
  if (local.empty()) throw Refusal("This account is in no conflict");
  const auto side = [this](const std::string& id, const std::string& itsToken) {
    const Json::Value profile = Json::Value::Object({{"cachedData", Load(id)["User"]}});
    return Json::Value::Object({{"profileData", profile}, {"userKey", id}, {"token", itsToken}});
  };
  return Json::Value::Array({side(account, token), side(local, NewToken(local))});
}

void Accounts::SettleConflict(const std::string& account, const std::string& device) {
  const std::string digest = Sha256(device);
  _database.Run(
      "UPDATE devices SET account = ?1 WHERE device = ?2 AND EXISTS "
      "(SELECT 1 FROM conflicts WHERE device = ?2 AND other = ?1)",
      {account, digest});
  _database.Run("DELETE FROM conflicts WHERE device = ?", {digest});
}

Json::Value Accounts::NewState(const std::string& account, int64_t now) const {
  return Player::Make(account, _profile, _content, now);
}

Json::Value Accounts::Inspect(const std::string& account) {
  if (_database.Run("SELECT 1 FROM accounts WHERE id = ?", {account}).empty()) return {};
  const Json::Value user = Load(account)["User"], data = user["ProfileData"];
  const Json::Value points =
      Json::Value::Object({{"VictoryPoints", data["Currencies"]["VictoryPoints"].AsLong()}});
  return Json::Value::Object(
      {{"ProfileData",
        Json::Value::Object({{"Name", data["Name"]}, {"Level", data["Level"]}, {"Currencies", points}})},
       {"CharacterData", user["CharacterData"]},
       {"SuperteamData", user["SuperteamData"]},
       {"PvPMatchData", Json::Value::Object({{"rank", 0}})}});
}

Json::Value Accounts::Ranking() {
  constexpr size_t mostRows = 100;
  std::vector<Json::Value> rows;
  for (const Database::Row& row : _database.Run("SELECT id, state FROM accounts")) {
    const Json::Value data = Json::Parser::Parse(row[1])["User"]["ProfileData"];
    rows.push_back(Json::Value::Object({{"userKey", row[0]},
                                        {"name", data["Name"]},
                                        {"score", data["Currencies"]["VictoryPoints"].AsLong()}}));
  }
  std::ranges::stable_sort(rows, std::greater<>(),
                           [](const Json::Value& row) { return row["score"].AsLong(); });
  if (rows.size() > mostRows) rows.resize(mostRows);
  return Json::Factory::CreateArray(rows);
}

Json::Value Accounts::Load(const std::string& account) {
  return Json::Parser::Parse(_database.Run("SELECT state FROM accounts WHERE id = ?", {account}).at(0)[0]);
}

void Accounts::Store(const std::string& account, const Json::Value& state) {
  _database.Run("UPDATE accounts SET state = ? WHERE id = ?", {WriteJson(state), account});
}
