#include "game/ui/framework/popups/HelpersPopups.h"

#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/ActionPopupHub.h"
#include "game/ui/framework/popups/BasicPopupHub.h"
#include "game/ui/framework/popups/GenericConfirmController.h"
#include "game/ui/framework/tendrils/PopupManager.h"

namespace {

constexpr float inFrontOfAll = -500;

PopupManager& Popups() {
  return App().GetPopupManager();
}

Action<> Relaunch() {
  return {OstrelApp::Instance().Get(), &BaseApp::Relaunch};
}

std::shared_ptr<BasicPopupData> BasicData(const std::string& title, const std::string& description,
                                          const std::string& buttonText) {
  auto data = std::make_shared<BasicPopupData>();
  data->title = title;
  data->content = description;
  data->buttonLabel = buttonText;
  if (!buttonText.empty()) data->onClickButton = &PopupManager::ClosePopup;
  data->hideCloseButton = !buttonText.empty();  // two buttons would do the same
  return data;
}

}  // namespace

std::string Helpers::QueueBasicPopup(const std::string& title, const std::string& description,
                                     const std::string& buttonText, Action<> onClosed, bool allowClose,
                                     PopupImportance importance, bool showXButton,
                                     const std::string& uiGroupIdentifier, LayerIndex uiLayer,
                                     float displaceZ, bool showUserID) {
  const std::shared_ptr<BasicPopupData> data = BasicData(title, description, buttonText);
  data->showXButton = showXButton;
  data->displaceZ = displaceZ;
  data->showUserId = showUserID;
  return Popups().QueuePopup(BasicPopupHub::UIKey, data, uiLayer, importance, std::move(onClosed),
                             !allowClose, uiGroupIdentifier);
}

std::string Helpers::QueueImportantPopup(const std::string& title, const std::string& description,
                                         const std::string& okButtonText, Action<> onClosed, bool showXButton,
                                         const std::string& uiGroupIdentifier) {
  return QueueBasicPopup(title, description, okButtonText, std::move(onClosed), true,
                         PopupImportance::Important, showXButton, uiGroupIdentifier);
}

std::string Helpers::PrecreateBasicPopup(const std::string& title, const std::string& description,
                                         const std::string& buttonText, Action<> onClosed, bool,
                                         PopupImportance importance) {
  return Popups().PrecreatePopup(BasicPopupHub::UIKey, BasicData(title, description, buttonText),
                                 UILayerEnums::ConfirmationLayer, importance, std::move(onClosed));
}

std::string Helpers::PrecreateImportantPopup(const std::string& title, const std::string& description,
                                             const std::string& okButtonText, Action<> onClosed) {
  return PrecreateBasicPopup(title, description, okButtonText, std::move(onClosed), true,
                             PopupImportance::Important);
}

std::string Helpers::QueueConfirmPopup(PopupQuestion question) {
  if (!question.importance) question.importance = PopupImportance::Unimportant;
  return GenericConfirmController::ShowPopup(std::move(question));
}

std::string Helpers::QueueErrorPopup(PopupQuestion question) {
  if (!question.importance) question.importance = PopupImportance::Notification;
  return GenericConfirmController::ShowErrorPopup(std::move(question));
}

std::string Helpers::QueueActionPopup(PopupAction action, bool blockInput, PopupImportance importance,
                                      Action<> onClosed, const std::string& uiGroupIdentifier) {
  const auto data = std::make_shared<CallbackActionPopupData>();
  data->actionCallback = std::move(action);
  data->blockInput = blockInput;
  return Popups().QueuePopup(ActionPopupHub::UIKey, data, UILayerEnums::ConfirmationLayer, importance,
                             std::move(onClosed), false, uiGroupIdentifier);
}

std::string Helpers::QueueActionPopup(Query<Routine(PopupBehaviour&)> action, bool autoCloseAtEnd,
                                      bool blockInput, PopupImportance importance,
                                      const std::string& uiGroupIdentifier) {
  const auto data = std::make_shared<CoroutineActionPopupData>();
  data->actionCoroutine = std::move(action);
  data->autoCloseAtEnd = autoCloseAtEnd;
  data->blockInput = blockInput;
  return Popups().QueuePopup(ActionPopupHub::UIKey, data, UILayerEnums::ConfirmationLayer, importance, {},
                             false, uiGroupIdentifier);
}

void Helpers::ShowOOSPopup(const std::optional<std::string>& optionalText) {
  const std::string description =
      T("tf_oos_description") + (optionalText ? "\n" + *optionalText : std::string());
  QueueBasicPopup(T("tf_oos_title"), description, T("tf_oos_button"), Relaunch(), true,
                  PopupImportance::Normal, true, "", UILayerEnums::ErrorLayer, inFrontOfAll, true);
}

void Helpers::NeedRelaunchPopup() {
  QueueBasicPopup(T("tf_retry_error_title_relaunch"), T("tf_oos_description_relaunch"),
                  T("tf_retry_error_button_relaunch"), Relaunch());
}

void Helpers::ShowRetryErrorPopup(const std::string& errorLocalizationString, Action<> onClick,
                                  bool allowCancel, Action<> onCancel) {
  const std::string title = T("tf_retry_error_title"), description = T(errorLocalizationString);
  const std::string button = T("tf_retry_error_button");
  if (!allowCancel) {
    QueueBasicPopup(title, description, button, std::move(onClick), true, PopupImportance::Error, true, "",
                    UILayerEnums::ErrorLayer, inFrontOfAll);
    return;
  }
  const auto closeAnd = [](Action<> then) {
    return [then = std::move(then)](PopupBehaviour& popup) {
      popup.Close();
      then();
    };
  };
  GenericConfirmController::ShowPopup({.title = title,
                                       .body = description,
                                       .okButton = button,
                                       .onOk = closeAnd(std::move(onClick)),
                                       .cancelButton = T("tf_retry_error_cancel"),
                                       .onCancel = closeAnd(std::move(onCancel)),
                                       .layer = UILayerEnums::ErrorLayer});
}
