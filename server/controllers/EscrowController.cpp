#include "server/Controller.h"
#include "server/Escrow.h"
#include "server/Fights.h"

namespace {

Json::Value StartEncounter(Call& call) {
  Fights::Begin(call, call.body["battleId"].Text());
  return Done();
}

Json::Value GetRefundableEscrowEntries(Call& call) {
  return Json::Value::Object({{"success", true}, {"refundableEntries", Escrow::Refundable(call.player)}});
}

Json::Value ClaimRefund(Call& call) {
  Escrow::Refund(call.player, call.body["escrowEntryId"].Text());
  return Done();
}

const Controller controller("EscrowController",
                            {{"StartEncounter", StartEncounter, Reply::Plain},
                             {"GetRefundableEscrowEntries", GetRefundableEscrowEntries, Reply::Plain},
                             {"ClaimRefund", ClaimRefund}});

}  // namespace
