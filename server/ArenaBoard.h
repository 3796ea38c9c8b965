#pragma once

#include "server/Controller.h"

// The standings in one cycle of an arena event: trophies, ranks and leagues of players and of the server's
// rivals. It also finds opponents: any player, with the first team that has heroes in it.
class ArenaBoard {
 public:
  struct Place {
    int64_t score = 0;
    int32_t rank = 0;    // from 1
    int32_t league = 0;  // in the order of the event's ladder
  };

  // The current cycle, or an earlier one.
  ArenaBoard(const Call& call, std::string event, std::optional<int64_t> cycle = {});

  static int64_t CycleAt(const Content& content, int64_t now);
  int64_t Cycle() const { return _cycle; }
  int64_t End() const;

  // --- standings. An id may be a rival's. Rivals also win trophies as time passes.
  void Join(std::string_view id) const;  // with the trophies that the event starts with
  void Add(std::string_view id, int64_t trophies) const;
  int64_t ScoreOf(std::string_view id) const;
  Place PlaceOf(std::string_view id) const;
  int32_t Size() const;                 // includes rivals
  Json::Value Top(int32_t most) const;  // [{rank, score, data}]
  Json::Value Ladder() const;

  // --- players, in the format of Rivals::Card
  Json::Value CardOf(std::string_view id) const;  // null for an unknown one
  // Prefers real players of about this strength. Leaves out everybody in `before`, the previous matches.
  std::vector<Json::Value> Opponents(int64_t strength, int32_t count, const Json::Value& before = {}) const;

 private:
  const std::vector<int64_t>& RivalScores() const;
  int32_t LeagueOf(int64_t score, int32_t rank) const;

  const Content& _content;
  Database& _database;
  const std::string _event, _player;
  const int64_t _now;
  const int64_t _cycle;
  mutable std::vector<int64_t> _rivalScores;  // empty until first needed
};
