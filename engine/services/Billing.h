#pragma once

#include "engine/base/Action.h"
#include "json/Value.h"

// The payments of the device's store. No real money is involved: the dialog says so, and lets the player pay
// or cancel. Each purchase has a receipt, signed with a key that this device has made itself. It is kept
// until ConsumeProduct is called.
//
// All answers come in a later frame, as a message {"event": name, "data": text} to a method of an object in
// the scene.
class Billing {
 public:
  struct Product {  // of the package's "Data/BillingProducts"
    std::string identifier, title, localizedPrice, currencyCode;
    double price = 0;
  };
  using Dialog = Action<const Product&, Action<bool>>;  // reports whether the player pays

  static void Init(const std::string& publicKey, const std::string& object, const std::string& method);
  static void QueryInventory(const std::string& skus);  // separated by commas
  static void PurchaseProduct(const std::string& sku, const std::string& payload);
  static void ConsumeProduct(const std::string& receipt);
  // Reports the receipts of all purchases that are not consumed yet. Once there are none, it reports that,
  // too.
  static void FinishPendingTransactions();

  static void SetDialog(Dialog dialog);  // without one, all purchases are canceled

  // --- for testing what can go wrong
  enum class Mood { Well, DoesNotStart, KnowsNoProducts, Fails, Forbidden, Silent };
  static void SetMood(Mood mood);
};
