#include "game/heroes/prestige/PrestigePopups.h"

#include "engine/toolkit/Label.h"
#include "game/common/OstrelApp.h"
#include "game/heroes/HeroScreens.h"
#include "game/heroes/prestige/HeroPrestigeUC.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/currency/CurrencyButton.h"

static const Json::Registered<PrestigeConfirmPopupController> registeredPrestige;
static const Json::Registered<SkinChangeConfirmController> registeredSkin;

using namespace HeroScreens;

namespace {

void Queue(const char* uiKey, PopupData data) {
  App().GetUIManager().GetPopupManager().QueuePopup(uiKey, std::move(data), UILayerEnums::ConfirmationLayer,
                                                    PopupImportance::Unimportant);
}

}  // namespace

void PrestigeConfirmPopupController::Describe(Type<PrestigeConfirmPopupController>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(PrestigeConfirmPopupController, text);
  type.Operation("ConfirmPrestige", &PrestigeConfirmPopupController::ConfirmPrestige);
  type.Operation("Cancel", &PrestigeConfirmPopupController::Cancel);
}

void PrestigeConfirmPopupController::ShowPopup(const std::string& characterProtoId, Action<> onConfirm,
                                               Action<> onCancel) {
  const auto data = std::make_shared<PrestigeConfirmPopupData>();
  data->characterProtoId = characterProtoId;
  data->CBconfirm = std::move(onConfirm);
  data->CBcancel = std::move(onCancel);
  Queue(UIKey, data);
}

void PrestigeConfirmPopupController::Setup(const PopupData& shown, bool permanent) {
  PopupBehaviour::Setup(shown, permanent);
  _data = Expect<PrestigeConfirmPopupData>(shown);
  if (_data) text->SetText(T("prestige_confirm_text", {{"name", NameOf(*HeroOf(_data->characterProtoId))}}));
}

void PrestigeConfirmPopupController::ConfirmPrestige() {
  if (const auto data = std::exchange(_data, nullptr)) data->CBconfirm();
  Close();
}

void PrestigeConfirmPopupController::Cancel() {
  const auto data = std::exchange(_data, nullptr);
  Close();
  if (data) data->CBcancel();
}

void SkinChangeConfirmController::Describe(Type<SkinChangeConfirmController>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(SkinChangeConfirmController, acceptButton);
  type.Operation("ConfirmActivateSkinChange", &SkinChangeConfirmController::ConfirmActivateSkinChange);
  type.Operation("Cancel", &SkinChangeConfirmController::Cancel);
}

void SkinChangeConfirmController::ShowPopup(const std::string& characterProtoId) {
  const auto data = std::make_shared<SkinChangeConfirmControllerData>();
  data->characterProtoId = characterProtoId;
  Queue(UIKey, data);
}

void SkinChangeConfirmController::Setup(const PopupData& shown, bool permanent) {
  PopupBehaviour::Setup(shown, permanent);
  _data = Expect<SkinChangeConfirmControllerData>(shown);
  acceptButton->UpdateCurrency(App().GetHeroPrestigeController().SkinChangeCost(), T("tf_skinchange"), "", "",
                               {.showInvalidClickMessage = false, .currencyPrompt = true});
}

void SkinChangeConfirmController::ConfirmActivateSkinChange() {
  HeroPrestigeUC& logic = App().GetHeroPrestigeController();
  if (const auto data = std::exchange(_data, nullptr))
    logic.ActivateSkinChange(data->characterProtoId, logic.SkinChangeCost());
  Close();
}
