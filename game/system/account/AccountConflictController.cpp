#include "game/system/account/AccountConflictController.h"

#include "engine/toolkit/Label.h"
#include "game/cellar/LocalizationManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/system/OnlineTroubles.h"
#include "game/system/account/AccountConflictProfileElement.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"

namespace {

const Json::Registered<AccountConflictController> registered;

constexpr UILayerEnums layer = UILayerEnums::BusyConnectionLayer;
constexpr const char* signInName = "tf_GooglePlay";  // the only kind on this device

}  // namespace

void AccountConflictController::Describe(Type<AccountConflictController>& type) {
  type.Base<UIElement>();
  type.Field("title", &AccountConflictController::title);
  type.Field("description", &AccountConflictController::description);
  type.Field("localProfileButtonText", &AccountConflictController::localProfileButtonText);
  type.Field("remoteProfileButtonText", &AccountConflictController::remoteProfileButtonText);
  type.Field("localProfileInfo", &AccountConflictController::localProfileInfo);
  type.Field("remoteProfileInfo", &AccountConflictController::remoteProfileInfo);
  type.Operation("OnLocalProfileButtonClick", &AccountConflictController::OnLocalProfileButtonClick);
  type.Operation("OnRemoteProfileButtonClick", &AccountConflictController::OnRemoteProfileButtonClick);
}

void AccountConflictController::ShowPopup(const std::string& authType, const Json::Value& localProfileData,
                                          const Json::Value& remoteProfileData, Action<> localProfileCallback,
                                          Action<> remoteProfileCallback) {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  const auto data = std::make_shared<AccountConflictData>(authType, localProfileData, remoteProfileData,
                                                          std::move(localProfileCallback),
                                                          std::move(remoteProfileCallback));
  app->GetUIManager().ReplaceLayer(layer, UIKey, data);
  UISoundManager::Play("PopUp");
}

void AccountConflictController::OnEnter(int32_t, const std::any& param) {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  const auto data = Parameter::Record<AccountConflictData>(param);
  if (!app || !data) return;
  _data = data;
  app->GetOnlineTroubles().SetMultiDeviceResolveCallback(
      {this, &AccountConflictController::HandleMultiDeviceResolve});

  const LocalizationManager::Values auth = {{"auth", T(signInName)}};
  title->SetText(T("tf_Account_Conflict_Title", auth));
  description->SetText(T("tf_Account_Conflict_Desc", auth));
  localProfileButtonText->SetText(T("tf_Account_Conflict_SaveLocalProfile"));
  remoteProfileButtonText->SetText(T("tf_Account_Conflict_LoadRemoteProfile", auth));
  localProfileInfo->Setup(_data->LocalProfileData, app->GetProgressionDataManager());
  remoteProfileInfo->Setup(_data->RemoteProfileData, app->GetProgressionDataManager());
}

// The callback may restart the application, which also destroys this screen.
void AccountConflictController::Choose(Action<> AccountConflictData::*side) {
  if (!_data) return;
  std::exchange(*_data.*side, nullptr)();
  Close();
}

void AccountConflictController::HandleMultiDeviceResolve() {
  if (const Ref<OstrelApp> app = OstrelApp::Instance())
    app->GetEventManager().QueueEvent(AccountConflictResolvedEventName);
}

// This screen is alone on its layer, and is not part of the usual navigation.
void AccountConflictController::Close() {
  if (IsEntered()) App().GetUIManager().RemoveFromLayer(layer, &Owner());
}

void AccountConflictController::OnDestroyed() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (app && IsEntered()) app->GetUIManager().QueueRemoveFromLayer(layer, &Owner());
  UIElement::OnDestroyed();
}
