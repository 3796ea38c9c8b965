#include "game/ui/framework/popups/GenericConfirmController.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/LocalizedText.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"

static const Json::Registered<GenericConfirmController> registered;

namespace {

// The layout's own caption is a text id. It must not replace the caller's text later.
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

static std::string Queue(std::string_view uiKey, LayerIndex layer, PopupImportance usual,
                         PopupQuestion question) {
  const PopupImportance importance = question.importance.value_or(usual);
  const Action<> onClosed = question.onClosed;
  const std::string group = question.uiGroup;
  return App().GetPopupManager().QueuePopup(uiKey, std::make_shared<GenericConfirmData>(std::move(question)),
                                            layer, importance, onClosed, false, group);
}

std::string GenericConfirmController::ShowPopup(PopupQuestion question) {
  const LayerIndex layer = question.layer;
  return Queue(UIKey, layer, PopupImportance::Normal, std::move(question));
}

std::string GenericConfirmController::AskToSkip(PopupQuestion::Answer skip, Action<> onClosed) {
  return ShowPopup({.title = T("tf_android_skip_title"),
                    .body = T("tf_android_skip_description"),
                    .okButton = T("tf_android_skip_ok_button"),
                    .onOk = std::move(skip),
                    .cancelButton = T("tf_android_skip_cancel_button"),
                    .onCancel = &PopupManager::ClosePopup,
                    .onClosed = std::move(onClosed),
                    .hasXButton = false,
                    .layer = UILayerEnums::AndroidDialogLayer,
                    .displaceZ = true});
}

std::string GenericConfirmController::ShowErrorPopup(PopupQuestion question) {
  return Queue(ErrorUIKey, UILayerEnums::ErrorLayer, PopupImportance::Error, std::move(question));
}

void GenericConfirmController::Setup(const PopupData& shown, bool permanent) {
  PopupBehaviour::Setup(shown, permanent);
  data = Expect<GenericConfirmData>(shown);
  if (data) SetData(*data);
}

void GenericConfirmController::SetData(const GenericConfirmData& shown) {
  const PopupQuestion& question = shown.question;
  title->SetText(question.title);
  description->SetText(question.body);
  SetCaption(okButtonText, question.okButton);
  SetCaption(cancelButtonText, question.cancelButton);
  SetShown(popupXButton, question.hasXButton);
  SetShown(cancelButton, question.hasCancelButton);
  if (buttonGrid && !question.hasCancelButton) buttonGrid->Reposition();
  if (question.displaceZ) Owner().SetLocalPosition(Owner().LocalPosition() + Vec3(0, 0, -600));
}

void GenericConfirmController::HandleOk() {
  if (data) Run(data->question.onOk);
}

void GenericConfirmController::HandleCancel() {
  if (!data) return;
  const PopupQuestion::Answer& cancel = data->question.onCancel;
  Run(cancel || cancel.FellSilent() ? cancel : data->question.onOk);
}

void GenericConfirmController::OnEnterWithLayer(int32_t direction, const std::any& param,
                                                int32_t layerIndex) {
  PopupBehaviour::OnEnterWithLayer(direction, param, layerIndex);
  UISoundManager::Play("PopUp");
}
