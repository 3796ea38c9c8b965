#pragma once

#include "server/Player.h"

// What was paid for a battle is held until its first encounter begins. When the game died before that, the
// player gets it back.
struct Escrow {
  static void Hold(Player& player, const std::string& battle, const Json::Value& funds, int64_t now,
                   const char* kind);  // of fight
  static void Consume(Player& player, const std::string& battle);
  // Everything still held belongs to battles that never began.
  static Json::Value Refundable(Player& player);
  static void Refund(Player& player, const std::string& entry);
};
