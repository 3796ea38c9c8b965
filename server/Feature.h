#pragma once

#include "server/Controller.h"

// Registers what a feature needs on the server besides its actions. Write one static object in the feature's
// own file, and name only the members that it needs (Missions.cpp has an example).
//
//   const Feature feature({.name = "Missions", .initial = NoMissions, .count = Review});
class Feature {
 public:
  struct Share {
    std::string_view name;  // features run in the order of their names
    // Statements that run when the server starts: "CREATE TABLE IF NOT EXISTS ...".
    std::vector<const char*> tables = {};
    // The feature's members of "user", with their first values. Any that a player lacks, at any depth, are
    // added, also for players older than the feature. Use Player::Hidden for what the client never sees.
    Json::Value (*initial)(const Player&) = nullptr;
    // Makes the changes that are due because time has passed.
    void (*catchUp)(Call&) = nullptr;
    // Runs after all features have caught up, with the new deeds (Player::Did). There may be none.
    void (*count)(Call&, const std::vector<Player::Deed>&) = nullptr;
  };

  explicit Feature(Share share);

  static void CreateTables(Database& database);
  static void Complete(const Player& player);
  // Runs before and after every action whose reply carries the player.
  static void CatchUp(Call& call);
};
