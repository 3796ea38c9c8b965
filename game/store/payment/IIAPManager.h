#pragma once

#include "json/Standard.h"

// The connection to the device's store. Its replies come a few frames later, as events of PurchaseManager.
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
  // Starts the device's store. Its replies go to this method, on the object of this name in the scene.
  static std::unique_ptr<IIAPManager> CreateIAPManager(const std::string& callbackClass,
                                                       const std::string& callbackMethod);
};
