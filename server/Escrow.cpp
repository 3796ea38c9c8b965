#include "server/Escrow.h"

void Escrow::Hold(Player& player, const std::string& battle, const Json::Value& funds, int64_t now,
                  const char* kind) {
  if (funds.IsEmpty()) return;
  player.Hidden("Escrow").SetItem(battle, Json::Value::Object({{"id", battle},
                                                               {"type", kind},
                                                               {"funds", funds},
                                                               {"state", "Refundable"},
                                                               {"timestamp", now},
                                                               {"custom", Json::Value::Object()}}));
}

void Escrow::Consume(Player& player, const std::string& battle) {
  player.Hidden("Escrow").Remove(battle);
}

Json::Value Escrow::Refundable(Player& player) {
  const Json::Value entries = Json::Value::Array();
  for (const auto& [id, entry] : player.Hidden("Escrow").Members()) entries.Append(entry);
  return entries;
}

void Escrow::Refund(Player& player, const std::string& entry) {
  const Json::Value held = player.Hidden("Escrow")[entry];
  if (held.IsNull()) throw Refusal("There is nothing to give back");
  for (const auto& [currency, amount] : held["funds"].Members()) player.Add(currency, amount.AsLong());
  Consume(player, entry);
  player.EndBattle(entry);
}
