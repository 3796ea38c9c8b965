#include "game/store/parcels/PackRewardPopupController.h"

#include "engine/device/Device.h"
#include "engine/toolkit/Label.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/LocalizedText.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"

static const Json::Registered<PackRewardPopupController> registered;

void PackRewardPopupController::Describe(Type<PackRewardPopupController>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(PackRewardPopupController, title, description1, description2, description3, okButtonText, link);
  type.Operation("HandleOk", &PackRewardPopupController::HandleOk);
  type.Operation("HandleLinkClick", &PackRewardPopupController::HandleLinkClick);
}

std::string PackRewardPopupController::ShowPackRewardPopup(
    const std::string& title, const std::string& description1, const std::string& description2,
    const std::string& description3, const std::string& linkURL, Action<PopupBehaviour&> okButtonCallback,
    const std::string& okButtonText, LayerIndex layer, PopupImportance importance,
    const std::string& uiGroupIdentifier) {
  const auto data = std::make_shared<PackRewardData>();
  data->Title = title;
  data->Description1 = description1;
  data->Description2 = description2;
  data->Description3 = description3;
  data->LinkURL = linkURL;
  data->OkButtonCallback = std::move(okButtonCallback);
  data->OkButtonText = okButtonText;
  return App().GetPopupManager().QueuePopup(PackRewardUIKey, data, layer, importance, {}, false,
                                            uiGroupIdentifier);
}

void PackRewardPopupController::Setup(const PopupData& shown, bool permanent) {
  PopupBehaviour::Setup(shown, permanent);
  data = Expect<PackRewardData>(shown);
  if (!data) return;
  title->SetText(data->Title);
  description1->SetText(data->Description1);
  description2->SetText(data->Description2);
  description3->SetText(data->Description3);
  SetShown(link, !data->LinkURL.empty());
  if (data->OkButtonText.empty()) return;
  if (const auto localized = okButtonText->Owner().Get<LocalizedText>()) localized->SetEnabled(false);
  okButtonText->SetText(data->OkButtonText);
}

void PackRewardPopupController::OnEnterWithLayer(int32_t direction, const std::any& param,
                                                 int32_t layerIndex) {
  PopupBehaviour::OnEnterWithLayer(direction, param, layerIndex);
  App().GetUISoundManager().PlaySound("PopUp");
}

void PackRewardPopupController::HandleOk() {
  data ? Run(data->OkButtonCallback) : Close();
}

void PackRewardPopupController::HandleLinkClick() {
  if (data && !data->LinkURL.empty()) Device::OpenUrl(data->LinkURL);
}
