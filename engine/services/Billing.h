#pragma once

#include "engine/base/Action.h"
#include "json/Value.h"

// The store of the device, as far as it takes payments. No money moves: its dialog says so, and lets the
// player pay all the same or cancel. What is paid has a receipt, signed with a key that this device made for
// itself, and is kept until somebody says that it is used up.
//
// Everything is answered in a later frame, by a message {"event": name, "data": text} to a method of an
// object of the scene.
class Billing {
 public:
  struct Product {  // of the package's "Data/BillingProducts"
    std::string identifier, title, localizedPrice, currencyCode;
    double price = 0;
  };
  using Dialog = Action<const Product&, Action<bool>>;  // reports whether the player pays

  static void Init(const std::string& publicKey, const std::string& object, const std::string& method);
  static void QueryInventory(const std::string& skus);  // with commas between them
  static void PurchaseProduct(const std::string& sku, const std::string& payload);
  static void ConsumeProduct(const std::string& receipt);
  // Reports the receipt of every purchase that is not used up, and once all of them are, that it is done.
  static void FinishPendingTransactions();

  static void SetDialog(Dialog dialog);  // without one nobody pays

  // --- for trying what a bad day does
  enum class Mood { Well, DoesNotStart, KnowsNoProducts, Fails, Forbidden, Silent };
  static void SetMood(Mood mood);
};
