#pragma once

#include "server/Player.h"

// Holds the payment for a battle until its first wave begins. If the game is closed before that, the player
// gets it back.
struct Escrow {
  static void Hold(Player& player, const std::string& battle, const Json::Value& funds, int64_t now,
                   const char* kind);  // of fight
  static void Consume(Player& player, const std::string& battle);
  // The payments that are still held. They belong to battles that never began.
  static Json::Value Refundable(Player& player);
  static void Refund(Player& player, const std::string& entry);
};
