#include "game/alliance/tabs/AllianceCreationHub.h"

#include "engine/toolkit/TextInput.h"
#include "engine/toolkit/Toggle.h"
#include "game/alliance/AllianceController.h"
#include "game/alliance/AllianceEmblemPickerPopupHub.h"
#include "game/alliance/AllianceHub.h"
#include "game/alliance/AllianceScreens.h"
#include "game/alliance/NotInAllianceHub.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/AllianceConfigManager.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/icons/AllianceEmblemHub.h"
#include "game/ui/kit/icons/HelpersIcons.h"
#include "json/Text.h"

static const Json::Registered<AllianceCreationHub> registered;

using namespace AllianceScreens;

namespace {

const AllianceConfigManager& Config() {
  return App().GetAllianceConfigManager();
}

void OpenNewAlliance(PopupBehaviour& popup) {
  popup.Close();
  AllianceHub::Show(BaseAllianceHUB::AllianceTabType::Alliance);
  App().GetUIManager().KillLastUI(NotInAllianceHub::UIKey);
}

struct Refusal {
  std::string_view error;
  const char *title, *explanation;
};
constexpr Refusal refusals[] = {
    {AllianceServerMessage::INVALID_ALLIANCE_DESCRIPTION, "tf_invalid_alliance_desc_title",
     "tf_invalid_alliance_desc_desc"},
    {AllianceServerMessage::INVALID_ALLIANCE_NAME, "tf_invalid_alliance_name_title",
     "tf_invalid_alliance_name_desc"},
    {AllianceServerMessage::UNAVAILABLE_ALLIANCE_NAME, "tf_unavailable_alliance_title",
     "tf_unavailable_alliance_desc"},
    {AllianceServerMessage::PLAYER_HAS_REQUEST, "tf_player_cannot_create_alliance",
     "tf_user_already_made_request"},
    {AllianceServerMessage::PLAYER_ALREADY_IN_AN_ALLIANCE, "tf_player_cannot_create_alliance",
     "tf_alliance_player_already_in_an_alliance"}};

}  // namespace

void AllianceCreationHub::Describe(Type<AllianceCreationHub>& type) {
  type.Base<AllianceViewElement>();
  JSON_FIELDS(AllianceCreationHub, AllianceHeaderInfo, AllianceNameCharacterLimit,
              AllianceDescriptionCharacterLimit, DoNotMeetReqLabel, EmblemTexture, CreateAllianceButton,
              AllianceNameInputText, AllianceDescriptionInputText, AlliancePrivacy, DoNotMeetReqPanel);
  type.Operation("OnChangeInputAllianceName", &AllianceCreationHub::OnChangeInputAllianceName);
  type.Operation("OnChangeInputAllianceDescription", &AllianceCreationHub::OnChangeInputAllianceDescription);
  type.Operation("OnChangePrivacy", &AllianceCreationHub::OnChangePrivacy);
  type.Operation("OnEmblemPickerClick", &AllianceCreationHub::OnEmblemPickerClick);
  type.Operation("OnCreateAllianceClicked", &AllianceCreationHub::OnCreateAllianceClicked);
  type.Operation("OnInformationButtonClicked", &AllianceCreationHub::OnInformationButtonClicked);
}

void AllianceCreationHub::Setup(const Json::Value& data) {
  ShowRequirement();
  AllianceNameInputText->SetDefaultText(T("tf_enter_alliance_name"));
  AllianceNameInputText->characterLimit = Config().allianceNameCharacterLimit;
  AllianceDescriptionInputText->SetDefaultText(T("tf_enter_alliance_intro"));
  AllianceDescriptionInputText->characterLimit = Config().allianceDescriptionCharacterLimit;
  CreateAllianceButton->UpdateCurrency(std::vector{Config().GetAllianceCurrency()},
                                       T("tf_create_alliance_button"), "", "",
                                       {.showInvalidClickMessage = false, .currencyPrompt = true});
  ShowForm(AllianceInfoData(data));
  EventManager& events = App().GetEventManager();
  _heard.On(events, AllianceController::AllianceCreatedEventName,
            {this, &AllianceCreationHub::OnCreateAllianceCallBack});
  _heard.On(events, AllianceController::AllianceCreateFailEventName,
            {this, &AllianceCreationHub::OnCreateAllianceFailCallback});
}

void AllianceCreationHub::ShowRequirement() {
  const std::string level = std::to_string(Config().allianceCreationMinimumLevelReq);
  const bool meets = App().GetProfile().ProfileData().Level >= Config().allianceCreationMinimumLevelReq;
  AllianceHeaderInfo->SetText(T("tf_alliance_header_info", {{"level", level}}));
  DoNotMeetReqPanel->SetActive(!meets);
  DoNotMeetReqLabel->SetText(T("tf_alliance_create_does_not_meet_req", {{"level", level}}));
  for (const Ref<TextInput>& input : {AllianceNameInputText, AllianceDescriptionInputText})
    SetEditable(*input, meets);
}

void AllianceCreationHub::ShowForm(const AllianceInfoData& form) {
  AllianceNameInputText->SetValue(form.name);
  AllianceDescriptionInputText->SetValue(form.description);
  OnChangeInputAllianceName();
  OnChangeInputAllianceDescription();
  AlliancePrivacy->SetValue(form.isPrivate);
  allianceEmblem = form.emblem.value_or(AllianceEmblemData());
  if (!form.emblem)
    allianceEmblem.SetEmblemImage(AllianceEmblemIconType::Symbol, Config().defaultEmblemImage);
  icon = Helpers::CreateEmblemUIElement(*EmblemTexture, allianceEmblem);
}

// --- input

void AllianceCreationHub::OnChangeInputAllianceName() {
  const std::string name = AllianceNameInputText->Value();
  ShowCount(*AllianceNameCharacterLimit, name, Config().allianceNameCharacterLimit);
  ShowWhetherReady();
  App().GetEventManager().TriggerEvent(NotInAllianceHub::UpdateAllianceNameEventName, name);
}

void AllianceCreationHub::OnChangeInputAllianceDescription() {
  const std::string description = AllianceDescriptionInputText->Value();
  ShowCount(*AllianceDescriptionCharacterLimit, description, Config().allianceDescriptionCharacterLimit);
  App().GetEventManager().TriggerEvent(NotInAllianceHub::UpdateAllianceDescriptionEventName, description);
}

void AllianceCreationHub::OnChangePrivacy() {
  App().GetEventManager().TriggerEvent(NotInAllianceHub::UpdateAlliancePrivacyEventName,
                                       AlliancePrivacy->Value());
}

void AllianceCreationHub::OnEmblemPickerClick() {
  AllianceEmblemPickerPopupHub::Show(allianceEmblem.GetEmblemImage(AllianceEmblemIconType::Symbol),
                                     {this, &AllianceCreationHub::SetEmblem});
}

void AllianceCreationHub::SetEmblem(const std::string& emblemName) {
  allianceEmblem.SetEmblemImage(AllianceEmblemIconType::Symbol, emblemName);
  icon->Setup(allianceEmblem, *EmblemTexture);
  App().GetEventManager().TriggerEvent(NotInAllianceHub::UpdateAllianceEmblemEventName, allianceEmblem);
}

// The button can be tapped even while it is gray. Then it says what is missing.
void AllianceCreationHub::ShowWhetherReady() {
  CreateAllianceButton->SetEnableState(
      Json::CountCharacters(AllianceNameInputText->Value()) >= Config().allianceNameCharacterMinimum, false);
}

void AllianceCreationHub::OnInformationButtonClicked() {
  Notice("tf_alliance_creation_info_title", T("tf_alliance_creation_info_desc"));
}

// --- creating the alliance

void AllianceCreationHub::OnCreateAllianceClicked() {
  if (creationInProgress) return;
  const std::string name = AllianceNameInputText->Value();
  const int32_t shortest = Config().allianceNameCharacterMinimum;
  if (Json::CountCharacters(name) < shortest) {
    return Notice("tf_too_short_alliance_name_title",
                  T("tf_too_short_alliance_name_desc", {{"minimumCharAllowed", std::to_string(shortest)}}));
  }
  Confirm("tf_confirm_create_alliance_title", T("tf_confirm_create_alliance_desc", {{"allianceName", name}}),
          {this, [this](PopupBehaviour& popup) {
             popup.Close();
             OnCreateAlliance();
           }});
}

void AllianceCreationHub::OnCreateAlliance() {
  if (std::exchange(creationInProgress, true)) return;
  App().GetAllianceController().CreateAlliance(allianceEmblem, AllianceNameInputText->Value(),
                                               AllianceDescriptionInputText->Value(),
                                               AlliancePrivacy->Value());
}

void AllianceCreationHub::OnCreateAllianceCallBack() {
  creationInProgress = false;
  Helpers::QueueConfirmPopup(
      {.title = T("tf_alliance_creation_success_title"),
       .body = T("tf_alliance_creation_success_desc", {{"allianceName", AllianceNameInputText->Value()}}),
       .okButton = T("tf_continue"),
       .onOk = &OpenNewAlliance,
       .hasXButton = false,
       .hasCancelButton = false});
}

// If the server rejects a text, the field gets the allowed version that came with the reply.
void AllianceCreationHub::OnCreateAllianceFailCallback(const AllianceCreateFailData& data) {
  creationInProgress = false;
  if (data.Error == AllianceServerMessage::INVALID_ALLIANCE_DESCRIPTION)
    AllianceDescriptionInputText->SetValue(data.Hashed);
  if (data.Error == AllianceServerMessage::INVALID_ALLIANCE_NAME)
    AllianceNameInputText->SetValue(data.Hashed);
  const auto* refusal = std::ranges::find(refusals, data.Error, &Refusal::error);
  if (refusal != std::end(refusals)) return Notice(refusal->title, T(refusal->explanation));
  if (!data.Error.empty()) Notice("tf_alliance_error_title", Localized(data.Error));
}
