#pragma once

#include "server/Player.h"

// The market, as one player finds it. Offers stand in the table "StoreOffers", written as the client reads
// them, with these members for the server alone:
//
//   "Pool"          a table of loot, of which one reward is drawn for each player and every few hours
//   "HoursOnSale"   it comes anew, with a new limit, whenever so many hours have passed
//
// An offer holds its "Rewards", and one roll of each table of loot that its "LookIn" shows.
class Store {
 public:
  explicit Store(Player& player) : _player(player) {}

  Json::Value Offers() const;
  // What the player pays for it; a Refusal when it cannot be had now.
  Json::Value PriceOf(std::string_view offer) const;
  // What the server has drawn for it; null for an offer of which everybody gets the same.
  Json::Value DrawnReward(std::string_view offer) const;
  // Gives what the offer holds, and counts it.
  Json::Value Deliver(std::string_view offer) const;
  Json::Value LookInto(std::string_view offer) const;      // for each table of loot its rewards
  std::string OfferOfProduct(std::string_view sku) const;  // "" if nothing is sold under that name

  // --- drawing anew
  Json::Value RefreshPrice(std::string_view tab) const;
  void Refresh(std::string_view tab) const;

  // --- what is missing for something: {"Tempus": 12}; null when it is not sold so
  Json::Value InlinePrice(std::string_view item, int32_t amount, int32_t rank) const;

  // Brings about what has changed with the time: new draws, new stock, special offers that come and go.
  void CatchUp() const;

 private:
  Json::Value Find(std::string_view offer) const;  // as written; a Refusal if there is none
  Json::Value ForPlayer(const Json::Value& offer) const;
  bool IsFirstPurchase(const Json::Value& offer) const;
  bool IsOnOffer(const Json::Value& offer) const;
  void Draw(const Json::Value& offer, const Json::Value& before) const;
  void StartSpecialOffers() const;
  bool IsKnown(std::string_view special) const;

  Player& _player;
};
