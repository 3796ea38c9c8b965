#pragma once

#include "server/Player.h"

// The market, as one player sees it. Its offers are in the table "StoreOffers", in the client's format, with
// these additional members for the server:
//
//   "Pool"          a loot table; every few hours, one reward is drawn from it for each player
//   "HoursOnSale"   after this many hours, the offer starts again, with a new limit
//
// An offer contains its "Rewards", and one draw from each loot table that its "LookIn" shows.
class Store {
 public:
  explicit Store(Player& player) : _player(player) {}

  Json::Value Offers() const;
  // What the player pays for the offer; a Refusal if it is not on sale now.
  Json::Value PriceOf(std::string_view offer) const;
  // The reward drawn for this player; null if the offer is the same for everybody.
  Json::Value DrawnReward(std::string_view offer) const;
  // Gives the player what the offer contains, and counts the purchase.
  Json::Value Deliver(std::string_view offer) const;
  Json::Value LookInto(std::string_view offer) const;      // the possible rewards of each loot table
  std::string OfferOfProduct(std::string_view sku) const;  // "" if no offer has this product

  // --- new draws
  Json::Value RefreshPrice(std::string_view tab) const;
  void Refresh(std::string_view tab) const;

  // --- the price of something that the player lacks: {"Tempus": 12}; null if it is not sold this way
  Json::Value InlinePrice(std::string_view item, int32_t amount, int32_t rank) const;

  // Makes the changes that are due by now: new draws, new stock, the start and end of special offers.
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
