#include "server/Accounts.h"

#include "json/Parser.h"
#include "server/Player.h"
#include "server/Text.h"

namespace {

constexpr size_t longestId = 200;

std::string IdIn(const Json::Value& body, const std::string& name) {
  const Json::Value id = body[name];
  if (!id.IsString() || id.View().empty() || id.View().size() > longestId)
    throw Refusal("A login needs a \"" + name + "\" of at most " + std::to_string(longestId) + " bytes");
  return id.Text();
}

// The digest of the games-platform user; none if only the device logs in.
std::optional<std::string> SocialIn(const Json::Value& body) {
  const std::string_view type = body["type"].View();
  if (type == "googlePlay") return Sha256(IdIn(body, "socialId"));
  if (type == "anonymous" || type == "gameCenter") return std::nullopt;
  throw Refusal("There is no such type of login");
}

}  // namespace

Accounts::Accounts(Database& database, const Content& content, Json::Value profile)
    : _database(database), _content(content), _profile(std::move(profile)) {
  _database.Run(R"(CREATE TABLE IF NOT EXISTS accounts (
      id TEXT PRIMARY KEY, token TEXT NOT NULL, state TEXT NOT NULL))");
  _database.Run(R"(CREATE TABLE IF NOT EXISTS devices (
      device TEXT PRIMARY KEY, account TEXT NOT NULL REFERENCES accounts))");
  _database.Run(R"(CREATE TABLE IF NOT EXISTS socials (
      social TEXT PRIMARY KEY, account TEXT NOT NULL REFERENCES accounts))");
  // The token belongs to the other account, and was given to the device.
  _database.Run(R"(CREATE TABLE IF NOT EXISTS open_conflicts (
      device TEXT PRIMARY KEY REFERENCES devices, token TEXT NOT NULL))");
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
  const std::string device = Sha256(IdIn(body, "UUID"));
  const std::optional<std::string> social = SocialIn(body);
  const std::optional<std::string> ofDevice =
      _database.One("SELECT account FROM devices WHERE device = ?", {device});
  const std::optional<std::string> ofSocial =
      social ? _database.One("SELECT account FROM socials WHERE social = ?", {*social}) : std::nullopt;
  if (ofDevice && ofSocial && ofDevice != ofSocial) return OpenConflict(device, *ofSocial);

  const std::string account = ofDevice ? *ofDevice : ofSocial ? *ofSocial : Create(now);
  _database.Run("INSERT OR IGNORE INTO devices VALUES (?, ?)", {device, account});
  if (social) _database.Run("INSERT OR IGNORE INTO socials VALUES (?, ?)", {*social, account});
  // "casToken" is for telling several writers apart, but an account has only one session at a time.
  return Json::Value::Object({{"code", 200},
                              {"serverNow", now},
                              {"account_id", account},
                              {"token", NewToken(account)},
                              {"casToken", ""}});
}

Json::Value Accounts::OpenConflict(const std::string& device, const std::string& other) {
  const std::string token = NewToken(other);
  _database.Run("INSERT OR REPLACE INTO open_conflicts VALUES (?, ?)", {device, Sha256(token)});
  const Json::Value data = Json::Value::Object({{"account_B_id", other}, {"account_B_token", token}});
  return Json::Value::Object({{"code", 412}, {"message", Json::Value::Object({{"data", data}})}});
}

bool Accounts::IsLoggedIn(const std::string& account, const std::string& token) {
  return _database.One("SELECT 1 FROM accounts WHERE id = ? AND token = ?", {account, Sha256(token)})
      .has_value();
}

Json::Value Accounts::ConflictOf(const std::string& account, const std::string& token) {
  const std::optional<std::string> local = _database.One(
      "SELECT account FROM open_conflicts JOIN devices USING (device) WHERE token = ?", {Sha256(token)});
  if (!local) throw Refusal("This session is in no conflict");
  const auto side = [this](const std::string& id, const std::string& itsToken) {
    const Json::Value profile = Json::Value::Object({{"cachedData", Load(id)["User"]}});
    return Json::Value::Object({{"profileData", profile}, {"userKey", id}, {"token", itsToken}});
  };
  return Json::Value::Array({side(account, token), side(*local, NewToken(*local))});
}

void Accounts::SettleConflict(const std::string& account, const std::string& token) {
  _database.Run(
      "UPDATE devices SET account = ? WHERE device IN (SELECT device FROM open_conflicts WHERE token = ?)",
      {account, Sha256(token)});
  _database.Run("DELETE FROM open_conflicts WHERE device IN (SELECT device FROM devices WHERE account = ?)",
                {account});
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
       {"SuperteamData", user["SuperteamData"]}});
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
  _database.Run("UPDATE accounts SET state = ?1 WHERE id = ?2 AND state != ?1", {WriteJson(state), account});
}
