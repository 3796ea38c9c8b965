#pragma once

#include "engine/services/Billing.h"

// What the device's store asks before a payment. It says plainly that no money moves.
struct PaymentDialog {
  static void Ask(const Billing::Product& product, Action<bool> answer);
};
