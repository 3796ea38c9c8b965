#include "game/store/payment/EscrowRefundPopupHub.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/CurrencyPrototype.h"
#include "game/hub/SkyholmReturnPopup.h"
#include "game/hub/SkyholmState.h"
#include "game/system/OnlineTroubles.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/flow/FlowHelpers.h"
#include "game/ui/framework/flow/FlowManager.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/icons/HelpersIcons.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<EscrowRefundPopupHub> registered;
static const SkyholmReturnPopup refunds(&EscrowRefundPopupHub::Show);

void EscrowRefundPopupHub::Describe(Type<EscrowRefundPopupHub>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(EscrowRefundPopupHub, title, content, buttonLabel, actionButton, refundsWell, refundsScrollView,
              refundsGrid);
  type.Operation("OnClickButton", &EscrowRefundPopupHub::OnClickButton);
}

void EscrowRefundPopupHub::Show(const std::string& escrowEntryId, Action<> onClosed) {
  const auto data = std::make_shared<PopupData>();
  data->escrowEntryId = escrowEntryId;
  App().GetPopupManager().QueuePopup(UIKey, data, UILayerEnums::ConfirmationLayer, PopupImportance::Important,
                                     std::move(onClosed), false, SkyholmState::PopupSequence);
}

void EscrowRefundPopupHub::OnEnterWithLayer(int32_t direction, const std::any& param, int32_t layerIndex) {
  PopupBehaviour::OnEnterWithLayer(direction, param, layerIndex);
  App().GetUISoundManager().PlaySound("PopUp");
}

void EscrowRefundPopupHub::Setup(const ::PopupData& shown, bool permanent) {
  PopupBehaviour::Setup(shown, permanent);
  const auto data = Expect<PopupData>(shown);
  _escrowEntry = data ? App().GetEscrowManager().GetRefundableEntryById(data->escrowEntryId) : nullptr;
  if (!_escrowEntry || _escrowEntry->State != EscrowManager::EscrowEntryState::Refundable) {
    LoggingManager::LogWarning("EscrowRefundPopupHub: there is nothing to refund any more");
    return Close();
  }
  title->SetText(TextOf("_refundDialogTitleKey", "title"));
  content->SetText(TextOf("_refundDialogContentKey", "content"));
  buttonLabel->SetText(T(_escrowEntry->HasFunds() ? "tf_collect" : "tf_okay"));
  SetShown(refundsWell, _escrowEntry->HasFunds());
  _escrowEntry->HasFunds() ? ListFunds() : ClaimRefund(false);
}

std::string EscrowRefundPopupHub::TextOf(const char* customKey, const char* part) const {
  const Json::Value custom = _escrowEntry->Custom[customKey];
  const std::string type(Json::NameOf(_escrowEntry->Type));
  return T(custom.IsString() ? custom.Text() : "tf_escrow_" + type + "_dialog_" + part);
}

void EscrowRefundPopupHub::ListFunds() {
  for (const auto& [name, amount] : _escrowEntry->Funds) {
    const auto currency =
        CurrencyPrototype::GetCurrency(App().GetCharacterAttributeIndex(), App().GetProtoDB(), name);
    if (currency)
      Helpers::CreateCurrencyItemUIElement(App(), refundsGrid, *currency, int64_t{amount},
                                           Helpers::ElementFragmentSize::_95, false);
  }
  refundsGrid->Reposition();
  if (refundsScrollView->ShouldMoveHorizontally()) refundsScrollView->contentPivot = PivotPoint::Left;
  refundsScrollView->ShowStart();
}

void EscrowRefundPopupHub::OnClickButton() {
  if (!_escrowEntry || !_escrowEntry->HasFunds()) return Close();
  actionButton->SetIsEnabled(false);
  ClaimRefund(true);
}

// --- taking the refund

// This runs in a chain of its own, so that nothing else begins in the meantime.
void EscrowRefundPopupHub::ClaimRefund(bool blocking) {
  const std::string id = _escrowEntry->ID;
  const auto isWanted = [this, id] {
    return IsEntered() && !App().GetEscrowManager().IsClaimInFlightFor(id);
  };
  const EscrowManager::OnComplete onClaimed(Action<bool>(this, &EscrowRefundPopupHub::OnClaimed));
  const Action<SingleUseCallback<>> claim = [id, blocking, onClaimed](const SingleUseCallback<>& done) {
    const auto finish = [onClaimed, done](bool success) {
      onClaimed.Invoke(success);
      done.Invoke();
    };
    App().GetEscrowManager().ClaimRefund(id, EscrowManager::OnComplete(finish), blocking);
  };
  const auto chain = App().GetUIManager().GetFlowManager().CreateChain("Claim Escrow Refund " + id,
                                                                       ChainPriority::ProcessingWait);
  const Action<SingleUseCallback<>> block = &FlowHelpers::PushInputBlocker,
                                    unblock = &FlowHelpers::PopInputBlocker;
  chain->AddExecutionConditions({{this, isWanted}})
      .ThenRunFunctions(std::vector{block})
      .ThenRunFunctions(std::vector{claim})
      .ThenRunFunctions(std::vector{unblock})
      .Commit();
}

void EscrowRefundPopupHub::OnClaimed(bool success) {
  EscrowManager& escrow = App().GetEscrowManager();
  if (!_escrowEntry->HasFunds()) {
    if (!success) escrow.RemoveRefundableEntry(_escrowEntry->ID);
    return;
  }
  // A request without a reply is sent again, so the refund may have arrived by now.
  if (success || !escrow.GetRefundableEntryById(_escrowEntry->ID)) return Close();
  if (App().GetOnlineTroubles().IsAskingToReconnect()) return actionButton->SetIsEnabled(true);
  AskToRetry();
}

void EscrowRefundPopupHub::AskToRetry() {
  const auto retry = [this](PopupBehaviour& popup) {
    popup.Close();
    ClaimRefund(true);
  };
  const auto later = [this](PopupBehaviour& popup) {
    App().GetEscrowManager().RemoveRefundableEntry(_escrowEntry->ID);
    popup.Close();
    Close();
  };
  Helpers::QueueConfirmPopup({.title = T("tf_escrow_fundsome_claim_failed_title"),
                              .body = T("tf_escrow_fundsome_claim_failed_content"),
                              .okButton = T("tf_escrow_fundsome_claim_failed_retry"),
                              .onOk = {this, retry},
                              .cancelButton = T("tf_escrow_fundsome_claim_failed_try_later"),
                              .onCancel = {this, later},
                              .hasXButton = false,
                              .layer = UILayerEnums::ErrorLayer,
                              .importance = PopupImportance::Important,
                              .uiGroup = "Escrow Refund Retry Popups"});
}
