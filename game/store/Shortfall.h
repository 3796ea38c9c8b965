#pragma once

#include "game/data/records/Currency.h"

// A price that the player cannot pay: how to explain it, and how to get what is missing.
class Shortfall {
 public:
  explicit Shortfall(const Currency& price);

  void Say() const;        // only says what is missing
  void LeadThere() const;  // also leads to where the player can get it
  // Leads to the store if the player cannot pay the price, and returns whether it did.
  static bool LeadsToStore(const Currency& price);

  std::string Amount() const;
  std::string Name() const;  // "hourglass" if only one is missing
  std::string Title(const char* id = "tf_insufficient_currency_title") const;
  std::string Body(const char* id = "tf_insufficient_currency_body", int32_t level = 0) const;

 private:
  void Tell(const std::string& title, const std::string& body) const;
  void PointToAlliances() const;
  std::string NameId() const;

  Currency _price;
};
