#include "server/Services.h"

#include <filesystem>
#include <fstream>
#include <iostream>

#include "json/Parser.h"
#include "json/Text.h"
#include "server/Feature.h"
#include "server/Text.h"

namespace {

// If the program is killed meanwhile, the target is still what it was. The same if the disk is full.
void Copy(const std::string& file, const std::string& target) {
  namespace fs = std::filesystem;
  const std::string part = target + ".new";
  std::error_code problem;  // the game must start nevertheless
  if (fs::copy_file(file, part, fs::copy_options::overwrite_existing, problem))
    fs::rename(part, target, problem);
  if (problem) fs::remove(part, problem);
}

// Each start makes a copy of the players' database. If the disk has damaged the database since, the copy
// replaces it.
std::string DatabaseIn(const std::string& folder) {
  std::filesystem::create_directories(folder);
  const std::string players = folder + "/players.db", copy = players + ".1";
  if (!std::filesystem::exists(players)) return players;
  if (!Database::IsDamaged(players)) {
    Copy(players, copy);
  } else if (std::filesystem::exists(copy) && !Database::IsDamaged(copy)) {
    std::cerr << "players.db is damaged. The game goes on from the copy that the last start has made.\n";
    Copy(players, players + ".damaged");
    std::filesystem::remove(players + "-journal");  // SQLite would change the copy with it
    Copy(copy, players);
  }
  return players;
}

Json::Value ProfileNamed(const std::string& name, const std::string& content) {
  return Json::Parser::ParseFile(name.ends_with(".json") ? name
                                                         : content + "/server/players/" + name + ".json");
}

bool IsListed(std::string_view action, const std::string& file) {
  std::ifstream list(file);
  for (std::string name; list >> name;) {
    if (name == action || name == "*") return true;
  }
  return false;
}

// Null if the body is not a JSON object.
Json::Value BodyOf(const Services::Request& request) {
  try {
    const Json::Value body = Json::Parser::Parse(Json::RepairUtf8(request.body));
    return body.IsObject() ? body : Json::Value();
  } catch (const Json::ParseException&) {
    return {};
  }
}

Json::Value Success(int64_t now) {
  return Json::Value::Object({{"code", 200}, {"serverNow", now}});
}

Json::Value Refused(const Refusal& refusal, int64_t now) {
  const Json::Value no =
      Json::Value::Object({{"code", 409}, {"serverNow", now}, {"success", false}, {"error", refusal.what()}});
  for (const auto& [name, detail] : refusal.details.Members()) no.SetItem(name, detail);
  return no;
}

std::string SessionHasEnded() {
  return Services::Failure(401, "This session has ended");
}

bool CarriesUser(const Controller::Action& action) {
  return action.reply == Reply::User || action.reply == Reply::Login;
}

Json::Value UserOf(const Player& player, bool withMap) {
  const Json::Value user = Json::Value::Object();
  for (const auto& [key, value] : player.User().Members()) {
    if (key != "levelUp" && (key != "MapStateData" || withMap)) user.SetItem(key, value);
  }
  // The client keeps this flag until it has told the player. A "false" would clear it too early.
  if (player.LevelledUp()) user.SetItem("levelUp", true);
  return user;
}

}  // namespace

Services::Services(const ServerOptions& options)
    : _delivery(options.delivery),
      _refusals(options.refusals),
      _debug(options.debug),
      _content(options.content),
      _database(DatabaseIn(options.data)),
      _accounts(_database, _content, ProfileNamed(options.profile, options.content)),
      _replies(_database),
      _chat(_database, _chatSocket) {
  Feature::CreateTables(_database);
  GoOnInTime();
}

// The machine's clock may be wrong for an evening. The game's clock must not go back, or a week would end
// twice. So if the machine's clock is behind, the game goes on at the same hour of a later day. It returns to
// the machine's date once nobody has played for as many days as it is ahead.
void Services::GoOnInTime() {
  constexpr int64_t year2026 = 1767225600;  // nobody has played before
  constexpr int64_t night = secondsPerDay / 2;
  _database.Run("CREATE TABLE IF NOT EXISTS clock (latest INTEGER NOT NULL, ahead INTEGER NOT NULL)");
  // If the game is older than this table, its missions have stored the latest time.
  _database.Run(R"(INSERT INTO clock
      SELECT (SELECT IFNULL(MAX(atom), 0) FROM accounts, json_tree(state, '$.Hidden.Missions')), 0
      WHERE NOT EXISTS (SELECT 1 FROM clock))");
  const Database::Row last = _database.Run("SELECT latest, ahead FROM clock").front();
  const int64_t latest = std::max<int64_t>(std::stoll(last[0]), year2026), morning = latest + night;
  const int64_t machine = UnixTime();
  // The network corrects a clock by minutes. A clock without a battery starts at the same time each evening.
  const int64_t correction = HasGiftsAt(machine) ? 900 : 60;
  int64_t now = machine + std::stoll(last[1]);
  if (now < latest - correction || now > morning) {  // otherwise it is still the same evening
    now = machine;
    if (machine < morning || !HasGiftsAt(machine))
      for (now = machine % secondsPerDay; now < morning;) now += secondsPerDay;
  }
  SetUnixTime(std::max(now, latest));
  _database.Run("UPDATE clock SET ahead = ?", {UnixTime() - machine});
}

// If the content has no login rewards for the clock's year, the clock is wrong.
bool Services::HasGiftsAt(int64_t time) const {
  const Json::Value years = _content.Table("LoginRewards");
  return years.IsNull() || years.Has(std::to_string(int{DateOf(time).year()}));
}

std::string Services::Failure(int32_t code, const std::string& text) {
  return WriteJson(Json::Value::Object({{"code", code}, {"serverNow", UnixTime()}, {"error", text}}));
}

std::string Services::Environment(int port) const {
  const Json::Value service = Json::Value::Object({{"port", port}});
  const Json::Value broadcast =
      Json::Value::Object({{"url", "ws://127.0.0.1"}, {"port", _chatSocket.Port()}});
  // In the environment "Dev", the game shows its measurements.
  return WriteJson(Json::Value::Object({{"name", _debug ? "Dev" : "Production"},
                                        {"gameId", "VORSK"},
                                        {"defaultUrl", "http://127.0.0.1"},
                                        {"auth", service},
                                        {"transaction", service},
                                        {"account", service},
                                        {"chat", service},
                                        {"chat_broadcast", broadcast}}));
}

// Always gives an answer and writes a line to the log, but never logs the contents of a request.
std::string Services::Serve(const char* service, const Request& request, const Answer& answer) {
  const std::lock_guard guard(_lock);
  _now = UnixTime();
  const Json::Value body = BodyOf(request);
  const std::string name =
      body.Has("controller") ? Printable(body["controller"].Text() + "/" + body["action"].Text()) : service;
  std::string reply;
  try {
    reply = body.IsNull() ? Failure(400, "The body is no JSON object") : answer(body);
  } catch (const Refusal& refusal) {
    reply = Failure(400, refusal.what());
  } catch (const std::exception& exception) {
    std::cerr << name + ": " + Printable(exception.what(), 1000) + "\n";
    reply = Failure(500, "The server has failed");
  }
  _chat.Unsay();
  std::cout << name + " " + Json::Parser::Parse(reply)["code"].Text() + "\n" << std::flush;
  return reply;
}

std::string Services::LogIn(const Request& request) {
  return Serve("login", request, [&](const Json::Value& body) {
    // A repeated login gets the same token. A new one would end the session of the first, and nobody knows
    // which of the two replies arrives.
    const std::string sender = "device " + Sha256(request.body);
    if (const std::optional<std::string> given = _replies.Find(sender, request.id))
      return UpToDate(*given, request.account);
    Database::Transaction transaction(_database);
    const std::string reply = WriteJson(_accounts.LogIn(body, _now));
    transaction.Commit();
    _replies.KeepSecret(sender, request.id, reply);
    return reply;
  });
}

// This server sends no push notifications, so it does not store the device's address.
std::string Services::RegisterDevice(const Request& request) {
  return Serve("registerDevice", request, [&](const Json::Value&) {
    return _accounts.IsLoggedIn(request.account, request.token) ? WriteJson(Success(_now))
                                                                : SessionHasEnded();
  });
}

std::string Services::Transact(const Request& request) {
  return Serve("transaction", request, [&](const Json::Value& body) {
    const Controller::Action* action = nullptr;
    try {
      action = &Controller::Find(body["controller"].View(), body["action"].View(), _debug);
    } catch (const Refusal& refusal) {
      return Failure(404, refusal.what());
    }
    if (action->reply == Reply::BeforeLogin) {
      Player nobody("", Json::Value::Object(), _content, _now);
      Call call = CallOf(nobody, request, body);
      return WriteJson(Act(*action, call).reply);
    }
    if (!_accounts.IsLoggedIn(request.account, request.token)) return SessionHasEnded();
    if (const std::optional<std::string> given = _replies.Find(request.account, request.id))
      return UpToDate(*given, request.account);
    return ActForPlayer(*action, request, body);
  });
}

// A repeated request gets its first result again, but with the present time and the player's present state.
std::string Services::UpToDate(const std::string& kept, const std::string& account) {
  const Json::Value reply = Json::Parser::Parse(kept), then = reply["user"];
  reply.SetItem("serverNow", _now);
  if (then.IsObject()) {
    const Json::Value user = UserOf(Load(account), then.Has("MapStateData"));
    if (then.Has("levelUp")) user.SetItem("levelUp", then["levelUp"]);
    reply.SetItem("user", user);
  }
  return WriteJson(reply);
}

Player Services::Load(const std::string& account) {
  Player player(account, _accounts.Load(account), _content, _now);
  Feature::Complete(player);
  return player;
}

Call Services::CallOf(Player& player, const Request& request, const Json::Value& body) {
  return {player, Input(body), _content, _database, _accounts, _chat, request.token, _now, _delivery};
}

std::string Services::ActForPlayer(const Controller::Action& action, const Request& request,
                                   const Json::Value& body) {
  try {
    Database::Transaction transaction(_database);
    const int64_t rows = _database.RowsChanged();
    Player player = Load(request.account);
    Call call = CallOf(player, request, body);
    const Outcome outcome = Act(action, call);
    const std::string reply = WriteJson(outcome.reply);
    const bool isSecret = action.reply == Reply::Secret;
    _accounts.Store(request.account, player.State());
    if (_database.RowsChanged() != rows) _database.Run("UPDATE clock SET latest = ?", {_now});
    // An action that changed nothing can run again. Keeping its reply would push out others during polling.
    if (outcome.hasChanged && !isSecret) _replies.Keep(request.account, request.id, reply);
    transaction.Commit();
    if (isSecret) _replies.KeepSecret(request.account, request.id, reply);
    _chat.Publish();
    return reply;
  } catch (const Refusal& refusal) {
    // All changes are undone by now. A repeated request is refused again, even if the player can pay by then.
    const Json::Value refused = Refused(refusal, _now);
    // The client may have changed its own copy already. This corrects it.
    if (CarriesUser(action)) refused.SetItem("user", UserOf(Load(request.account), false));
    const std::string reply = WriteJson(refused);
    _replies.KeepRefusal(request.account, request.id, reply);
    return reply;
  }
}

Services::Outcome Services::Act(const Controller::Action& action, Call& call) {
  if (!_refusals.empty() && IsListed(action.name, _refusals)) throw Refusal("Refused on request");
  Player& player = call.player;
  const auto map = [&player] { return WriteJson(player.User()["MapStateData"]); };
  const auto everything = [&] { return std::pair(WriteJson(player.State()), _database.RowsChanged()); };
  const std::string mapBefore = map();
  const Json::Value reply = Success(_now);
  if (CarriesUser(action)) Feature::CatchUp(call);
  const auto before = everything();
  reply.SetItem("result", action.run(call));

  if (CarriesUser(action)) {
    Feature::CatchUp(call);
    // Sends the map only if it has changed, because the client animates everything in it as new.
    reply.SetItem("user", UserOf(player, action.reply == Reply::Login || map() != mapBefore));
    if (!player.Alerts().IsEmpty()) reply.SetItem("missionAlerts", player.Alerts());
  } else if (!player.TakeDeeds().empty()) {
    throw std::logic_error("only an action whose reply carries the player can do a deed");
  }
  return {reply, everything() != before || map() != mapBefore || reply.Has("missionAlerts")};
}
