#pragma once

#include "server/Controller.h"

// What a feature needs of the server besides its actions: one static object in its own file, which names only
// the members that it has (Missions.cpp has one).
//
//   const Feature feature({.name = "Missions", .initial = NoMissions, .count = Review});
class Feature {
 public:
  struct Share {
    std::string_view name;  // features take their turns in the order of their names
    // Statements that run when the server starts: "CREATE TABLE IF NOT EXISTS ...".
    std::vector<const char*> tables = {};
    // Its members of "user" as they are at first. A player who lacks one, at any depth of objects, gets it,
    // also one who was stored before the feature was written. What the client never sees is Player::Hidden.
    Json::Value (*initial)(const Player&) = nullptr;
    // Brings about what follows by itself from time that has passed.
    void (*catchUp)(Call&) = nullptr;
    // After all have caught up: what the player has done since (Player::Did), which may be nothing.
    void (*count)(Call&, const std::vector<Player::Deed>&) = nullptr;
  };

  explicit Feature(Share share);

  static void CreateTables(Database& database);
  static void Complete(const Player& player);
  // Before and after every action whose reply carries the player.
  static void CatchUp(Call& call);
};
