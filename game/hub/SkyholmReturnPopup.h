#pragma once

#include "engine/base/Action.h"

// How a feature has the hub offer what has waited for the player: one static object in its .cpp.
//
//   static const SkyholmReturnPopup popup(SkyholmReturnPopup::RateMe, [] { return RateMeUIHub::Show(...); });
//
// The function looks whether there is anything to show, queues it in SkyholmState::PopupSequence, and says
// whether it has. When it is asked, in which order, and what holds it back is the hub's affair
// (screen/SkyholmStateReturn.cpp).
class SkyholmReturnPopup {
 public:
  enum Kind {
    SpecialOffers,
    LoginBonuses,
    AbandonedBattles,
    AllianceNews,
    RateMe,
    PushNotifications,
    Count
  };
  using Offer = bool (*)();

  using OfferRefund = void (*)(const std::string& escrowEntryId, Action<> onClosed);

  SkyholmReturnPopup(Kind kind, Offer offer) { _offers.at(kind) = offer; }
  explicit SkyholmReturnPopup(OfferRefund offer) { _offerRefund = offer; }  // gets one after the other

 private:
  friend class SkyholmState;
  static bool Show(Kind kind) { return _offers.at(kind) && _offers.at(kind)(); }

  static inline OfferRefund _offerRefund = nullptr;
  static inline constinit std::array<Offer, Count> _offers{};
};
