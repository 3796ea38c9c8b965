#include "server/Alliances.h"

#include "json/Parser.h"
#include "server/Accounts.h"
#include "server/ChatRooms.h"
#include "server/Database.h"
#include "server/Feature.h"
#include "server/Rivals.h"
#include "server/Text.h"

namespace {

constexpr int64_t secondsPerHour = 3600;
constexpr int64_t rivalsFoundedAt = 1790812800;  // 1 October 2026

const Feature feature({.name = "Alliances",
                       .tables = {R"(CREATE TABLE IF NOT EXISTS alliances (
                                       id TEXT PRIMARY KEY, name TEXT, settings TEXT, founded INTEGER,
                                       asked INTEGER DEFAULT 0))",
                                  R"(CREATE TABLE IF NOT EXISTS alliance_members (
                                       account TEXT PRIMARY KEY, alliance TEXT, rank INTEGER,
                                       points INTEGER DEFAULT 0, active INTEGER))",
                                  R"(CREATE TABLE IF NOT EXISTS alliance_requests (
                                       account TEXT PRIMARY KEY, alliance TEXT, time INTEGER))",
                                  R"(CREATE TABLE IF NOT EXISTS alliance_news (
                                       account TEXT, news INTEGER, PRIMARY KEY (account, news)))"}});

// The leader of the first team, or any hero if there is none.
Json::Value ShownHero(const Json::Value& player) {
  const Json::Value heroes = player["CharacterData"]["OwnedCharacters"];
  const std::string leader = player["SuperteamData"]["Teams"][0]["Heroes"][0].Text();
  for (const Json::Value hero : heroes.Elements()) {
    if (hero["ID"].View() == leader) return hero;
  }
  return heroes.IsEmpty() ? Json::Value() : heroes[0];
}

}  // namespace

Alliances::Alliances(const Call& call)
    : _call(call), _me(call.player.Id()), _rivals(call.content.Table("AllianceRivals")) {
  AddRivals();
}

Json::Value Alliances::Config(const Call& call) {
  const Json::Value config =
      Json::Value::Object({{"allianceCreationCost", Json::Value::Object({{"Tempus", 10}})},
                           {"allianceCreationMinimumLevelReq", 15},
                           {"allianceNameCharacterLimit", 30},
                           {"allianceNameCharacterMinimum", 5},
                           {"allianceDescriptionCharacterLimit", 200},
                           {"allianceNoticeCharacterLimit", 200},
                           {"allianceMaximumMembers", 30}});
  for (const auto [name, value] : call.content.Table("AllianceConfig").Members()) {
    if (!value.IsEmpty()) config.SetItem(name, value);
  }
  return config;
}

std::string_view Alliances::NameOf(int64_t rank) {
  constexpr std::array<std::string_view, 3> names = {"Member", "Officer", "Leader"};
  return names.at(static_cast<size_t>(rank));
}

// --- memberships

Alliances::Place Alliances::PlaceOf(const std::string& account) {
  const auto rows = _call.database.Run(
      "SELECT alliance, rank, points, active FROM alliance_members WHERE account = ?", {account});
  if (rows.empty()) return {};
  const Database::Row& row = rows[0];
  return {row[0], std::stoll(row[1]), std::stoll(row[2]), std::stoll(row[3])};
}

Alliances::Place Alliances::MineIn(const std::string& alliance) {
  const Place place = Mine();
  if (alliance.empty() || place.alliance != alliance) throw Refusal("tf_alliance_not_yours");
  return place;
}

std::vector<std::string> Alliances::All() {
  return _call.database.FirstOfEach("SELECT id FROM alliances ORDER BY founded, id");
}

std::vector<std::string> Alliances::Members(const std::string& alliance) {
  return _call.database.FirstOfEach(
      "SELECT account FROM alliance_members WHERE alliance = ? ORDER BY rank DESC, points DESC, account",
      {alliance});
}

std::string Alliances::LeaderOf(const std::string& alliance) {
  return _call.database
      .One("SELECT account FROM alliance_members WHERE alliance = ? ORDER BY rank DESC LIMIT 1", {alliance})
      .value_or("");
}

bool Alliances::IsFull(const std::string& alliance) {
  return std::ssize(Members(alliance)) >= Config(_call)["allianceMaximumMembers"].AsInt();
}

bool Alliances::IsTaken(const std::string& name) {
  return _call.database.One("SELECT 1 FROM alliances WHERE lower(name) = lower(?)", {name}).has_value();
}

std::vector<std::string> Alliances::Named(const std::string& part) {
  return _call.database.FirstOfEach(
      "SELECT id FROM alliances WHERE instr(lower(name), lower(?)) > 0 ORDER BY name LIMIT 30", {part});
}

// Those that were recommended last come again only if there are too few others.
std::vector<std::string> Alliances::Recommended(int32_t count) {
  std::vector<std::string> open = All();
  std::erase_if(open, [this](const std::string& id) {
    return IsFull(id) || !IsGoodEnoughFor(id) || Info(id)["data"]["isPrivate"].AsBoolean();
  });
  for (size_t i = open.size(); i > 1; --i)
    std::swap(open[i - 1], open[static_cast<size_t>(Player::Roll(static_cast<int64_t>(i)))]);
  const Json::Value hidden = _call.player.Hidden("Alliances"), last = hidden["Recommended"];
  std::ranges::partition(open, [&last](const std::string& id) { return IndexOf(last, id) < 0; });
  if (std::ssize(open) > count) open.resize(static_cast<size_t>(count));
  hidden.SetItem("Recommended", Json::Value::Array());
  for (const std::string& id : open) hidden["Recommended"].Append(id);
  return open;
}

// The server's own alliances accept only players of a certain level.
bool Alliances::IsGoodEnoughFor(const std::string& alliance) const {
  return _call.player.Level() >= _rivals["Alliances"][alliance]["MinimumLevel"].AsInt();
}

// --- in the client's format

Json::Value Alliances::Info(const std::string& alliance) {
  const auto rows = _call.database.Run("SELECT name, settings FROM alliances WHERE id = ?", {alliance});
  if (rows.empty()) return {};
  const Json::Value settings = Json::Parser::Parse(rows[0][1]);
  const std::string leader = LeaderOf(alliance);
  settings.SetItem("owner", leader);
  if (Mine().alliance != alliance) settings.Remove("notice");  // only members read it
  return Json::Value::Object({{"name", rows[0][0]},
                              {"id", alliance},
                              {"numMembers", static_cast<int32_t>(Members(alliance).size())},
                              {"ownerUserName", UserOf(leader)["Name"]},
                              {"data", settings}});
}

Json::Value Alliances::UserOf(const std::string& account) {
  const Place place = PlaceOf(account);
  const Json::Value user = Json::Value::Object({{"UserId", account},
                                                {"AllianceId", place.alliance},
                                                {"InAlliance", !place.alliance.empty()},
                                                {"LifetimeContribution", place.points},
                                                {"LastActive", account == _me ? _call.now : place.active}});
  if (const Json::Value rival = Rival(account); !rival.IsNull()) {
    user.SetItem("Name", rival["Name"]);
    user.SetItem("Level", rival["Level"]);
    user.SetItem("Character", HeroesOf(rival)[0]);
    // Rivals play every few hours, and contribute their zeal in points each day.
    const int64_t zeal = rival["Zeal"].AsLong(), habit = (zeal / 6 + 1) * secondsPerHour;
    const int64_t since = std::max(place.active, rivalsFoundedAt);  // or when the rival joined
    user.SetItem("LastActive", _call.now - _call.now % habit);
    user.SetItem("LifetimeContribution", std::max<int64_t>(_call.now - since, 0) * zeal / secondsPerDay);
    return user;
  }
  const Json::Value player = _call.accounts.Inspect(account);
  if (player.IsNull()) return {};
  user.SetItem("Name", player["ProfileData"]["Name"]);
  user.SetItem("Level", player["ProfileData"]["Level"]);
  user.SetItem("Character", ShownHero(player));
  return user;
}

Json::Value Alliances::Entry(const std::string& alliance) {
  const Json::Value info = Info(alliance);
  return Json::Value::Object({{"allianceInfo", info},
                              {"leaderInfo", UserOf(LeaderOf(alliance))},
                              {"numMembers", info["numMembers"]}});
}

Json::Value Alliances::Ranks(const std::string& alliance) {
  const Json::Value ranks = Json::Value::Array();
  for (const std::string& member : Members(alliance))
    ranks.Append(Json::Value::Object({{"id", member}, {"rank", NameOf(PlaceOf(member).rank)}}));
  return ranks;
}

// --- changes

std::string Alliances::Found(const std::string& name, const Json::Value& settings) {
  const std::string id = std::string(prefix) + RandomText();
  _call.database.Run("INSERT INTO alliances (id, name, settings, founded) VALUES (?, ?, ?, ?)",
                     {id, name, WriteJson(settings), _call.now});
  Join(_me, id, Leader);
  return id;
}

void Alliances::Change(const std::string& alliance, std::string_view setting, const Json::Value& value) {
  const Json::Value settings = Json::Parser::Parse(
      _call.database.One("SELECT settings FROM alliances WHERE id = ?", {alliance}).value());
  settings.SetItem(setting, value);
  _call.database.Run("UPDATE alliances SET settings = ? WHERE id = ?", {WriteJson(settings), alliance});
}

void Alliances::Dissolve(const std::string& alliance) {
  for (const std::string& asking : Requests(alliance)) Tell(asking, Rejected);
  for (const std::string& member : Members(alliance)) Leave(member);
  for (const char* statement :
       {"DELETE FROM alliance_requests WHERE alliance = ?", "DELETE FROM alliances WHERE id = ?"})
    _call.database.Run(statement, {alliance});
}

void Alliances::Join(const std::string& account, const std::string& alliance, Rank rank) {
  Withdraw(account);
  _call.database.Run("INSERT INTO alliance_members (account, alliance, rank, active) VALUES (?, ?, ?, ?)",
                     {account, alliance, int64_t{rank}, _call.now});
}

// Somebody who has left gets no more messages, not even on a connection that is still open.
void Alliances::Leave(const std::string& account) {
  _call.chat.Leave(PlaceOf(account).alliance, account);
  _call.database.Run("DELETE FROM alliance_members WHERE account = ?", {account});
  _call.database.Run("DELETE FROM alliance_news WHERE account = ? AND news = ?", {account, int64_t{Joined}});
}

void Alliances::SetRank(const std::string& account, int64_t rank) {
  _call.database.Run("UPDATE alliance_members SET rank = ? WHERE account = ?", {rank, account});
}

void Alliances::Contribute(int64_t points) {
  _call.database.Run("UPDATE alliance_members SET points = points + ? WHERE account = ?", {points, _me});
}

// --- requests and news

std::string Alliances::AskedFor(const std::string& account) {
  return _call.database.One("SELECT alliance FROM alliance_requests WHERE account = ?", {account})
      .value_or("");
}

std::vector<std::string> Alliances::Requests(const std::string& alliance) {
  return _call.database.FirstOfEach(
      "SELECT account FROM alliance_requests WHERE alliance = ? ORDER BY time, account", {alliance});
}

void Alliances::Ask(const std::string& account, const std::string& alliance) {
  Withdraw(account);
  _call.database.Run("INSERT INTO alliance_requests VALUES (?, ?, ?)", {account, alliance, _call.now});
}

// Also forgets a refusal that the player has not seen yet. It would seem to answer the next request.
void Alliances::Withdraw(const std::string& account) {
  _call.database.Run("DELETE FROM alliance_requests WHERE account = ?", {account});
  _call.database.Run("DELETE FROM alliance_news WHERE account = ? AND news = ?",
                     {account, int64_t{Rejected}});
}

void Alliances::Tell(const std::string& account, News news) {
  _call.database.Run("INSERT OR IGNORE INTO alliance_news VALUES (?, ?)", {account, int64_t{news}});
}

bool Alliances::HasNews(News news) {
  return _call.database
      .One("SELECT 1 FROM alliance_news WHERE account = ? AND news = ?", {_me, int64_t{news}})
      .has_value();
}

void Alliances::ForgetNews(News news) {
  _call.database.Run("DELETE FROM alliance_news WHERE account = ? AND news = ?", {_me, int64_t{news}});
}

// --- rivals

Json::Value Alliances::Rival(const std::string& account) {
  return _rivals["People"][account];
}

// Their heroes are those of the rivals in the arena.
Json::Value Alliances::HeroesOf(const Json::Value& rival) {
  const auto levels = static_cast<int32_t>(_call.content.Table("HeroLevelCost")["PlayerLevel"].Size());
  const int32_t number = rival["Level"].AsInt() * Rivals::count / std::max(levels, 1);
  return Rivals::Card(_call.content, std::min(number, Rivals::count - 1))["Characters"];
}

Json::Value Alliances::Inspect(const std::string& account) {
  const Json::Value rival = Rival(account);
  if (rival.IsNull()) return {};
  const Json::Value heroes = HeroesOf(rival), places = Json::Value::Array();
  for (const Json::Value hero : heroes.Elements()) places.Append(hero["ID"]);
  const Json::Value teams = Json::Value::Array({Json::Value::Object({{"Name", ""}, {"Heroes", places}})});
  return Json::Value::Object(
      {{"ProfileData", Json::Value::Object({{"Name", rival["Name"]},
                                            {"Level", rival["Level"]},
                                            {"Currencies", Json::Value::Object({{"VictoryPoints", 0}})}})},
       {"CharacterData", Json::Value::Object({{"OwnedCharacters", heroes}})},
       {"SuperteamData", Json::Value::Object({{"Teams", teams}})},
       {"PvPMatchData", Json::Value::Object({{"rank", 0}})}});
}

void Alliances::AddRivals() {
  for (const auto& [id, alliance] : _rivals["Alliances"].Members()) {
    if (_call.database.One("SELECT 1 FROM alliances WHERE id = ?", {id})) continue;
    const Json::Value emblem = Json::Value::Object({{"isPredefined", true},
                                                    {"icons", Json::Value::Array({alliance["Emblem"]})},
                                                    {"colors", Json::Value::Array()}});
    const Json::Value settings = Json::Value::Object({{"description", alliance["Description"]},
                                                      {"notice", alliance["Notice"]},
                                                      {"isPrivate", alliance["MinimumLevel"].AsInt() > 20},
                                                      {"emblem", emblem}});
    _call.database.Run("INSERT INTO alliances (id, name, settings, founded) VALUES (?, ?, ?, 0)",
                       {id, alliance["Name"].View(), WriteJson(settings)});
    int64_t rank = Leader;
    for (const Json::Value member : alliance["Members"].Elements()) {
      _call.database.Run("INSERT OR IGNORE INTO alliance_members VALUES (?, ?, ?, 0, 0)",
                         {member.View(), id, rank});
      rank = rank == Leader ? Officer : Member;
    }
  }
}

void Alliances::CatchUp() {
  constexpr int64_t moment = 300;
  const Place place = Mine();
  if (!place.alliance.empty() && place.active + moment < _call.now)
    _call.database.Run("UPDATE alliance_members SET active = ? WHERE account = ?", {_call.now, _me});
  AnswerRequest();
  SendWanderers();
}

void Alliances::AnswerRequest() {
  const std::string alliance = AskedFor(_me);
  if (alliance.empty() || !IsRival(LeaderOf(alliance))) return;
  const bool isWelcome = IsGoodEnoughFor(alliance) && !IsFull(alliance);
  Withdraw(_me);
  if (isWelcome) Join(_me, alliance);
  Tell(_me, isWelcome ? Joined : Rejected);
}

// The first rival asks to join soon after the alliance was founded, the others over the next days. Each time
// it is the next one's turn, so that nobody who was turned away asks again at once.
void Alliances::SendWanderers() {
  const Place place = Mine();
  if (place.rank == Member) return;
  const Json::Value hours = _rivals["WanderersComeAfterHours"], wanderers = _rivals["Wanderers"];
  const auto row =
      _call.database.Run("SELECT founded, asked FROM alliances WHERE id = ?", {place.alliance}).at(0);
  auto asked = static_cast<int32_t>(std::stoll(row[1]));
  for (; asked < hours.Size() && _call.now >= std::stoll(row[0]) + hours[asked].AsLong() * secondsPerHour;
       ++asked) {
    for (int32_t i = 0; i < wanderers.Size(); ++i) {
      const std::string id = wanderers[(asked + i) % wanderers.Size()].Text();
      if (!PlaceOf(id).alliance.empty() || !AskedFor(id).empty()) continue;
      Ask(id, place.alliance);
      break;
    }
  }
  if (asked != std::stoll(row[1]))
    _call.database.Run("UPDATE alliances SET asked = ? WHERE id = ?", {int64_t{asked}, place.alliance});
}
