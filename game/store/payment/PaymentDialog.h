#pragma once

#include "engine/services/Billing.h"

// The question of the device's store before a payment. It says clearly that no real money is spent.
struct PaymentDialog {
  static void Ask(const Billing::Product& product, Action<bool> answer);
};
