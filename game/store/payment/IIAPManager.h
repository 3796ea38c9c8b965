#pragma once

#include "json/Standard.h"

// The way to the device's store. It answers with the events of the PurchaseManager, frames later.
class IIAPManager {
 public:
  virtual ~IIAPManager() = default;
  virtual void PurchaseProduct(const std::string& sku, const std::string& userName) = 0;
  virtual void RequestProductData(const std::vector<std::string>& productIdentifiers) = 0;
  virtual void ConsumeProduct(const std::string& purchaseData) = 0;
  virtual void FinishPendingTransactions() = 0;
};

class IAPManagerFactory {
 public:
  // Starts the device's store, which will call that method of the scene's object of that name.
  static std::unique_ptr<IIAPManager> CreateIAPManager(const std::string& callbackClass,
                                                       const std::string& callbackMethod);
};
