#include "server/ArenaBoard.h"

#include "json/Parser.h"
#include "server/Database.h"
#include "server/Feature.h"
#include "server/Rivals.h"
#include "server/Text.h"

namespace {

constexpr const char* arenaRoom = "MapTerminalRoom";

// Contains only what others may see.
Json::Value CardOfPlayer(const Player& player) {
  const Json::Value heroes = Json::Value::Array();
  for (const Json::Value team : player.User()["SuperteamData"]["Teams"].Elements()) {
    for (const Json::Value id : team["Heroes"].Elements()) {
      if (const Json::Value hero = player.Hero(id.View()); !hero.IsNull()) heroes.Append(hero);
    }
    if (!heroes.IsEmpty()) break;
  }
  return Json::Value::Object({{"userID", player.Id()},
                              {"userName", player.Name()},
                              {"Level", player.Level()},
                              {"Characters", heroes}});
}

void UpdateCard(Call& call, const std::vector<Player::Deed>&) {
  const Json::Value card = CardOfPlayer(call.player);
  if (card["Characters"].IsEmpty() || card["userName"].IsEmpty() ||
      IndexOf(call.player.Data()["UnlockedRooms"], arenaRoom) < 0) {
    return;
  }
  call.database.Run(R"(INSERT INTO arena_players VALUES (?1, ?2, ?3)
      ON CONFLICT (player) DO UPDATE SET strength = ?2, card = ?3 WHERE card != ?3)",
                    {call.player.Id(), StrengthOf(call.content, card["Characters"]), WriteJson(card)});
}

const Feature feature(
    {.name = "ArenaBoard",
     .tables =
         {
             "CREATE TABLE IF NOT EXISTS arena_players (player TEXT PRIMARY KEY, strength "
             "INTEGER NOT NULL, card TEXT NOT NULL)",
             "CREATE INDEX IF NOT EXISTS arena_strengths ON arena_players (strength)",
             "CREATE TABLE IF NOT EXISTS arena_scores (event TEXT, cycle INTEGER, player TEXT, "
             "score INTEGER NOT NULL, PRIMARY KEY (event, cycle, player))",
             "CREATE INDEX IF NOT EXISTS arena_ranks ON arena_scores (event, cycle, score "
             "DESC, player)",
             "CREATE TABLE IF NOT EXISTS arena_rivals (event TEXT, cycle INTEGER, rival INTEGER, "
             "change INTEGER NOT NULL, PRIMARY KEY (event, cycle, rival))",
         },
     .count = UpdateCard});

const Json::Value RollingTable(const Content& content) {
  const Json::Value table = content.Table("RollingLeaderboard");
  return table.IsEmpty() ? Json::Value() : table[0];
}

int64_t LengthOfCycle(const Content& content) {
  return std::max(RollingTable(content)["cycleLength"].AsLong(), int64_t{1});
}

}  // namespace

ArenaBoard::ArenaBoard(const Call& call, std::string event, std::optional<int64_t> cycle)
    : _content(call.content),
      _database(call.database),
      _event(std::move(event)),
      _player(call.player.Id()),
      _now(call.now),
      _cycle(cycle.value_or(CycleAt(call.content, call.now))) {}

int64_t ArenaBoard::CycleAt(const Content& content, int64_t now) {
  return (now - RollingTable(content)["startDate"].AsLong()) / LengthOfCycle(content);
}

int64_t ArenaBoard::End() const {
  return RollingTable(_content)["startDate"].AsLong() + (_cycle + 1) * LengthOfCycle(_content);
}

// --- standings

Json::Value ArenaBoard::Ladder() const {
  return _content.Record("PvPLadder", _content.Record("PvPEventData", _event)["ladderId"].View());
}

void ArenaBoard::Join(std::string_view id) const {
  _database.Run("INSERT OR IGNORE INTO arena_scores VALUES (?, ?, ?, ?)",
                {_event, _cycle, id, _content.Record("PvPEventData", _event)["initialPoints"].AsLong()});
}

void ArenaBoard::Add(std::string_view id, int64_t trophies) const {
  if (const std::optional<int32_t> rival = Rivals::NumberOf(id)) {
    _database.Run(R"(INSERT INTO arena_rivals VALUES (?1, ?2, ?3, ?4)
        ON CONFLICT (event, cycle, rival) DO UPDATE SET change = change + ?4)",
                  {_event, _cycle, int64_t{*rival}, trophies});
    _rivalScores.clear();
    return;
  }
  Join(id);
  _database.Run(
      "UPDATE arena_scores SET score = MAX(score + ?, 0) WHERE event = ? AND cycle = ? AND player = ?",
      {trophies, _event, _cycle, id});
}

// Rivals win their trophies in the course of the cycle, each at a different pace, and most of them only few.
// What they win and lose when players attack them is added.
const std::vector<int64_t>& ArenaBoard::RivalScores() const {
  constexpr double most = 1900, least = 30, hour = 3600;
  if (!_rivalScores.empty()) return _rivalScores;
  const auto length = static_cast<double>(LengthOfCycle(_content));
  const double left = std::max(static_cast<double>(End() - _now), 0.0);
  const double past = std::floor(std::max(length - left, 0.0) / hour) * hour / length;
  for (int32_t number = 0; number < Rivals::count; ++number) {
    const double zeal = Rivals::Chance(_event, _cycle, number), pace = 0.7 + Rivals::Chance("pace", number);
    _rivalScores.push_back(std::llround((least + most * std::pow(zeal, 2.5)) * std::pow(past, pace)));
  }
  for (const Database::Row& row : _database.Run(
           "SELECT rival, change FROM arena_rivals WHERE event = ? AND cycle = ?", {_event, _cycle})) {
    _rivalScores[std::stoul(row[0])] += std::stoll(row[1]);
  }
  return _rivalScores;
}

int64_t ArenaBoard::ScoreOf(std::string_view id) const {
  if (const std::optional<int32_t> rival = Rivals::NumberOf(id)) return RivalScores()[*rival];
  const std::optional<std::string> score = _database.One(
      "SELECT score FROM arena_scores WHERE event = ? AND cycle = ? AND player = ?", {_event, _cycle, id});
  return score ? std::stoll(*score) : 0;
}

// If scores are equal, players come before rivals, and both are sorted by id.
ArenaBoard::Place ArenaBoard::PlaceOf(std::string_view id) const {
  Place place{.score = ScoreOf(id)};
  const std::optional<int32_t> self = Rivals::NumberOf(id);
  const std::optional<std::string> before = _database.One(
      "SELECT COUNT(*) FROM arena_scores WHERE event = ? AND cycle = ? AND (score > ? OR score = ? AND "
      "player < ?)",
      {_event, _cycle, place.score, place.score, self ? "~" : id});
  place.rank = 1 + std::stoi(*before);
  for (int32_t rival = 0; rival < Rivals::count; ++rival) {
    const int64_t score = RivalScores()[rival];
    place.rank += score > place.score || (score == place.score && self && rival < *self);
  }
  place.league = LeagueOf(place.score, place.rank);
  return place;
}

int32_t ArenaBoard::Size() const {
  return Rivals::count +
         std::stoi(*_database.One("SELECT COUNT(*) FROM arena_scores WHERE event = ? AND cycle = ?",
                                  {_event, _cycle}));
}

int32_t ArenaBoard::LeagueOf(int64_t score, int32_t rank) const {
  const Json::Value ladder = Ladder();
  int32_t league = 0;
  for (int32_t i = 0; i < ladder.Size(); ++i) {
    const int32_t limit = ladder[i]["PlayerLimit"].AsInt();
    if (score >= ladder[i]["TrophyRequirement"].AsLong() && (limit <= 0 || rank <= limit)) league = i;
  }
  return league;
}

Json::Value ArenaBoard::Top(int32_t most) const {
  struct Row {
    int64_t score;
    std::string card;  // only for a real player
    int32_t rival = -1;
  };
  std::vector<Row> rows;
  for (const Database::Row& row : _database.Run(
           R"(SELECT score, card FROM arena_scores JOIN arena_players USING (player)
              WHERE event = ? AND cycle = ? ORDER BY score DESC, player LIMIT ?)",
           {_event, _cycle, int64_t{most}})) {
    rows.push_back({std::stoll(row[0]), row[1]});
  }
  for (int32_t rival = 0; rival < Rivals::count; ++rival) rows.push_back({RivalScores()[rival], "", rival});
  std::ranges::stable_sort(rows, std::greater<>(), &Row::score);
  if (std::ssize(rows) > most) rows.resize(most);

  const Json::Value top = Json::Value::Array(), ladder = Ladder();
  for (const Row& row : rows) {
    const int32_t rank = top.Size() + 1, league = LeagueOf(row.score, rank);
    const Json::Value data =
        row.rival < 0 ? Json::Parser::Parse(row.card) : Rivals::Card(_content, row.rival);
    if (!ladder.IsEmpty()) {
      data.SetItem("leagueName", ladder[league]["LocTitle"]);
      data.SetItem("leagueIcon", ladder[league]["Icon"]);
    }
    top.Append(Json::Value::Object({{"rank", rank}, {"score", row.score}, {"data", data}}));
  }
  return top;
}

// --- players

Json::Value ArenaBoard::CardOf(std::string_view id) const {
  if (const std::optional<int32_t> rival = Rivals::NumberOf(id)) return Rivals::Card(_content, *rival);
  const std::optional<std::string> card =
      _database.One("SELECT card FROM arena_players WHERE player = ?", {id});
  return card ? Json::Parser::Parse(*card) : Json::Value();
}

std::vector<Json::Value> ArenaBoard::Opponents(int64_t strength, int32_t count,
                                               const Json::Value& before) const {
  constexpr int32_t mostPlayers = 3, spread = 4;
  constexpr double easiest = 0.6, hardest = 1.25;
  const auto part = [strength](double share) -> int64_t {
    return std::llround(static_cast<double>(strength) * share);
  };
  std::vector<std::string> last, near;
  for (const Json::Value match : before.Elements())
    last.push_back(match["battleInstance"]["DefenderUserID"].Text());
  for (const char* statement :
       {"SELECT player, card FROM arena_players WHERE strength BETWEEN ?1 AND ?3 AND player != ?4 "
        "ORDER BY strength LIMIT 5",
        "SELECT player, card FROM arena_players WHERE strength >= ?2 AND strength < ?1 AND player != ?4 "
        "ORDER BY strength DESC LIMIT 5"}) {
    for (const Database::Row& row :
         _database.Run(statement, {strength, part(easiest), part(hardest), _player})) {
      if (std::ranges::count(last, row[0]) == 0) near.push_back(row[1]);
    }
  }
  std::vector<Json::Value> opponents;
  while (!near.empty() && std::ssize(opponents) < std::min(mostPlayers, count)) {
    const auto drawn = near.begin() + Player::Roll(std::ssize(near));
    opponents.push_back(Json::Parser::Parse(*drawn));
    near.erase(drawn);
  }

  std::vector<int32_t> taken;
  for (const std::string& id : last) {
    if (const auto rival = Rivals::NumberOf(id)) taken.push_back(*rival);
  }
  const int32_t missing = count - static_cast<int32_t>(std::ssize(opponents));
  for (int32_t i = 0; i < missing; ++i) {
    const double share = easiest + (hardest - easiest) * i / std::max(missing - 1, 1);
    int32_t rival = Rivals::OfStrength(_content, part(share));
    rival = std::clamp(rival + static_cast<int32_t>(Player::Roll(spread)) - spread / 2, 0, Rivals::count - 1);
    const int32_t inwards = rival < Rivals::count / 2 ? 1 : -1;  // away from the nearer end of the list
    while (std::ranges::count(taken, rival) > 0) rival += inwards;
    taken.push_back(rival);
    opponents.push_back(Rivals::Card(_content, rival));
  }
  std::ranges::stable_sort(
      opponents, {}, [this](const Json::Value& card) { return StrengthOf(_content, card["Characters"]); });
  return opponents;
}
