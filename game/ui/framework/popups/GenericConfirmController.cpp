#include "game/ui/framework/popups/GenericConfirmController.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/LocalizedText.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"

static const Json::Registered<GenericConfirmController> registered;

namespace {

// The layout's own caption is a text id; it must not come back over the caller's.
void SetCaption(const Ref<Label>& label, const std::string& text) {
  if (text.empty() || !label) return;
  if (const Ref<LocalizedText> localized = label->Owner().Get<LocalizedText>()) localized->SetEnabled(false);
  label->SetText(text);
}

}  // namespace

void GenericConfirmController::Describe(Type<GenericConfirmController>& type) {
  type.Base<PopupBehaviour>();
  type.Field("title", &GenericConfirmController::title);
  type.Field("description", &GenericConfirmController::description);
  type.Field("okButtonText", &GenericConfirmController::okButtonText);
  type.Field("cancelButtonText", &GenericConfirmController::cancelButtonText);
  type.Field("popupXButton", &GenericConfirmController::popupXButton);
  type.Field("okButton", &GenericConfirmController::okButton);
  type.Field("cancelButton", &GenericConfirmController::cancelButton);
  type.Field("buttonGrid", &GenericConfirmController::buttonGrid);
  type.Operation("HandleOk", &GenericConfirmController::HandleOk);
  type.Operation("HandleCancel", &GenericConfirmController::HandleCancel);
}

std::string GenericConfirmController::ShowPopup(const std::string& title, const std::string& description,
                                                Callback okButtonCallback, const std::string& okButtonText,
                                                Callback cancelButtonCallback,
                                                const std::string& cancelButtonText, bool xButtonEnabled,
                                                LayerIndex layer, bool cancelButtonEnabled,
                                                PopupImportance importance, Action<> onClosed, bool displaceZ,
                                                const std::string& uiGroupIdentifier) {
  const auto data = std::make_shared<GenericConfirmData>(
      title, description, std::move(okButtonCallback), okButtonText, std::move(cancelButtonCallback),
      cancelButtonText, xButtonEnabled, cancelButtonEnabled, displaceZ);
  return OstrelApp::Instance()->GetPopupManager().QueuePopup(UIKey, data, layer, importance,
                                                             std::move(onClosed), false, uiGroupIdentifier);
}

std::string GenericConfirmController::ShowErrorPopup(
    const std::string& title, const std::string& description, Callback okButtonCallback,
    const std::string& okButtonText, Callback cancelButtonCallback, const std::string& cancelButtonText,
    PopupImportance importance, Action<> onClosed, const std::string& uiGroupIdentifier) {
  const auto data =
      std::make_shared<GenericConfirmData>(title, description, std::move(okButtonCallback), okButtonText,
                                           std::move(cancelButtonCallback), cancelButtonText);
  return OstrelApp::Instance()->GetPopupManager().QueuePopup(
      ErrorUIKey, data, UILayerEnums::ErrorLayer, importance, std::move(onClosed), false, uiGroupIdentifier);
}

void GenericConfirmController::Setup(const PopupData& shown, bool permanent) {
  PopupBehaviour::Setup(shown, permanent);
  data = Expect<GenericConfirmData>(shown);
  if (data) SetData(*data);
}

void GenericConfirmController::SetData(const GenericConfirmData& shown) {
  title->SetText(shown.Title);
  description->SetText(shown.Description);
  SetCaption(okButtonText, shown.OkButtonText);
  SetCaption(cancelButtonText, shown.CancelButtonText);
  SetShown(popupXButton, shown.XButtonEnabled);
  SetShown(cancelButton, shown.CancelButtonEnabled);
  if (buttonGrid && !shown.CancelButtonEnabled) buttonGrid->Reposition();
  if (shown.DisplaceZ) Owner().SetLocalPosition(Owner().LocalPosition() + Vec3(0, 0, -600));
}

void GenericConfirmController::HandleOk() {
  if (data) Run(data->OkButtonCallback);
}

void GenericConfirmController::HandleCancel() {
  if (!data) return;
  const Callback& cancel = data->CancelButtonCallback;
  Run(cancel || cancel.FellSilent() ? cancel : data->OkButtonCallback);
}

void GenericConfirmController::OnEnterWithLayer(int32_t direction, const std::any& param,
                                                int32_t layerIndex) {
  PopupBehaviour::OnEnterWithLayer(direction, param, layerIndex);
  UISoundManager::Play("PopUp");
}
