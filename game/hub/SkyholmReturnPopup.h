#pragma once

#include "engine/base/Action.h"

// Lets a feature show a pop-up when the player returns to the hub: one static object in its .cpp file.
//
//   static const SkyholmReturnPopup popup(SkyholmReturnPopup::RateMe, [] { return RateMeUIHub::Show(...); });
//
// If there is something to show, the function queues it in SkyholmState::PopupSequence and returns true. The
// hub decides when to call it, and in which order (screen/SkyholmStateReturn.cpp).
class SkyholmReturnPopup {
 public:
  enum Kind { SpecialOffers, LoginBonuses, AbandonedBattles, AllianceNews, RateMe, PushNotifications, Count };
  using Offer = bool (*)();
  // Called for each payment that the player gets back, one after the other.
  using OfferRefund = void (*)(const std::string& escrowEntryId, Action<> onClosed);

  SkyholmReturnPopup(Kind kind, Offer offer) { _offers.at(kind) = offer; }
  explicit SkyholmReturnPopup(OfferRefund offer) { _offerRefund = offer; }

 private:
  friend class SkyholmState;
  static bool Show(Kind kind) { return _offers.at(kind) && _offers.at(kind)(); }

  static inline OfferRefund _offerRefund = nullptr;
  static inline constinit std::array<Offer, Count> _offers{};
};
