#include "server/ArenaLog.h"

#include "json/Parser.h"
#include "server/Arena.h"
#include "server/ArenaPoints.h"
#include "server/Database.h"
#include "server/Feature.h"
#include "server/Rivals.h"
#include "server/Text.h"

namespace {

constexpr int32_t mostAttacks = 30;  // in one log

const Feature feature({.name = "ArenaLog",
                       .tables = {"CREATE TABLE IF NOT EXISTS arena_attacks (battle TEXT PRIMARY KEY, event "
                                  "TEXT, defender TEXT, time INTEGER, entry TEXT NOT NULL)",
                                  "CREATE INDEX IF NOT EXISTS arena_logs ON arena_attacks (event, defender, "
                                  "time)"}});

// The rewards for revenge are computed when the player first reads about the attack, and then stored.
Json::Value ReadEntry(const Call& call, const std::string& text) {
  const Json::Value entry = Json::Parser::Parse(text);
  if (!entry["RevengeOffer"].IsNull()) return entry;
  entry.SetItem("RevengeOffer", Arena::OfferFor(call, entry["RevengeBattleInstance"]));
  call.database.Run("UPDATE arena_attacks SET entry = ? WHERE battle = ?",
                    {WriteJson(entry), entry["RevengeBattleInstance"]["ID"].View()});
  return entry;
}

}  // namespace

void ArenaLog::Write(const Call& call, const std::string& event, std::string_view defender,
                     const Json::Value& attacker, bool lost, int64_t points, int64_t time) {
  const Json::Value revenge = Arena::BattleAgainst(call.content, event, attacker);
  const Json::Value entry = Json::Value::Object({{"Time", time},
                                                 {"Rewards", Json::Value::Array({Arena::Trophies(points)})},
                                                 {"RevengeWon", false},
                                                 {"RevengeAttempted", false},
                                                 {"Defeated", lost},
                                                 {"RevengeBattleInstance", revenge},
                                                 {"OpponentName", attacker["userName"]},
                                                 {"OpponentLevel", attacker["Level"]}});
  call.database.Run("INSERT INTO arena_attacks VALUES (?, ?, ?, ?, ?)",
                    {revenge["ID"].View(), event, defender, time, WriteJson(entry)});
  call.database.Run(R"(DELETE FROM arena_attacks WHERE event = ?1 AND defender = ?2 AND battle NOT IN (
      SELECT battle FROM arena_attacks WHERE event = ?1 AND defender = ?2 ORDER BY time DESC LIMIT ?3))",
                    {event, defender, int64_t{mostAttacks}});
}

// There are a few hours between two attacks. After a long absence, only the last few are written.
void ArenaLog::LetRivalsAttack(const Call& call, const std::string& event) {
  constexpr int64_t pause = 5 * 3600, most = 3;
  const Json::Value state = Arena::StateOf(call, event);
  const int64_t from = std::max(state["AttackedUntil"].AsLong(), call.now - most * pause);
  state.SetItem("AttackedUntil", from + (call.now - from) / pause * pause);
  const ArenaBoard board(call, event);
  const Json::Value own = board.CardOf(call.player.Id())["Characters"];
  if (own.IsEmpty()) return;

  const int64_t strength = StrengthOf(call.content, own);
  for (int64_t time = from + pause; time <= call.now; time += pause) {
    if (Player::Roll(2) == 0) continue;
    const int32_t rival =
        Rivals::OfStrength(call.content, strength) + static_cast<int32_t>(Player::Roll(9)) - 4;
    const Json::Value attacker = Rivals::Card(call.content, std::clamp(rival, 0, Rivals::count - 1));
    const int64_t theirs = StrengthOf(call.content, attacker["Characters"]);
    const bool lost = Player::Roll(strength + theirs) < theirs;
    const int64_t points = lost ? -std::min(board.ScoreOf(call.player.Id()), int64_t{ArenaPoints::forDefense})
                                : int64_t{ArenaPoints::forDefense};
    board.Add(call.player.Id(), points);
    Write(call, event, call.player.Id(), attacker, lost, points, time);
  }
}

Json::Value ArenaLog::Of(const Call& call, const std::string& event) {
  const Json::Value log = Json::Value::Array();
  const ArenaBoard board(call, event);
  for (const Database::Row& row :
       call.database.Run("SELECT entry FROM arena_attacks WHERE event = ? AND defender = ? ORDER BY time",
                         {event, call.player.Id()})) {
    const Json::Value entry = ReadEntry(call, row[0]);
    const ArenaBoard::Place theirs = board.PlaceOf(entry["RevengeBattleInstance"]["DefenderUserID"].View());
    entry.SetItem("OpponentTrophies", theirs.score);
    entry.SetItem("Rank", theirs.rank);
    log.Append(entry);
  }
  return log;
}

Json::Value ArenaLog::Attack(const Call& call, const std::string& battle) {
  const std::optional<std::string> entry = call.database.One(
      "SELECT entry FROM arena_attacks WHERE battle = ? AND defender = ?", {battle, call.player.Id()});
  return entry ? ReadEntry(call, *entry) : Json::Value();
}
