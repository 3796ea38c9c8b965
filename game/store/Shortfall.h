#pragma once

#include "game/data/records/Currency.h"

// A price that the player cannot pay: what is said about it, and the ways to what is missing.
class Shortfall {
 public:
  explicit Shortfall(const Currency& price);

  void Say() const;        // no more than that
  void LeadThere() const;  // to where it is had, or sold by the piece
  // Leads who cannot pay the price to the store; false for who can.
  static bool LeadsToStore(const Currency& price);

  std::string Amount() const;
  std::string Name() const;  // "hourglass" for a single one
  std::string Title(const char* id = "tf_insufficient_currency_title") const;
  std::string Body(const char* id = "tf_insufficient_currency_body", int32_t level = 0) const;

 private:
  void Tell(const std::string& title, const std::string& body) const;
  void PointToAlliances() const;
  std::string NameId() const;

  Currency _price;
};
