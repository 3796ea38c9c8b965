#include "game/system/options/CustomerServiceController.h"

#include "engine/device/Device.h"
#include "engine/toolkit/PopupList.h"
#include "engine/toolkit/TextInput.h"
#include "game/assets/AssetManager.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/HelpersScreen.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/ConfigFile.h"
#include "game/hub/SkyholmState.h"
#include "game/net/session/NetworkManager.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/framework/tendrils/PopupManager.h"

namespace {

const Json::Registered<CustomerServiceController> registered;

struct TicketType {
  const char *QuestionTypeId, *LocKey;
};
constexpr TicketType types[] = {
    {"630", "tf_customerservice_type_login"},      {"1992", "tf_customerservice_type_billing"},
    {"633", "tf_customerservice_type_gameplay"},   {"1168", "tf_customerservice_type_cheating"},
    {"632", "tf_customerservice_type_other"},      {"635", "tf_customerservice_type_bug"},
    {"1384", "tf_customerservice_type_feedback"},  {"3996", "tf_customerservice_type_pvpandotherrewards"},
    {"4350", "tf_customerservice_type_banappeal"}, {"3997", "tf_customerservice_type_alliances"}};

constexpr const char *defaultLanguage = "1289", *defaultQuestionType = "632",
                     *defaultCountry = "united_states_of_america";
constexpr const char *android = "1552", *googlePlay = "1964";

bool IsNumber(const std::string& text) {
  return !text.empty() && std::ranges::all_of(text, [](uint8_t letter) { return std::isdigit(letter); });
}

}  // namespace

struct CustomerServiceController::Data final : IPopupData {
  PopupImportance importance = PopupImportance::Normal;
  std::string question, email, issue;  // the texts, in case another screen covers the form
};

void CustomerServiceController::Describe(Type<CustomerServiceController>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(CustomerServiceController, EmailInputText, DescriptionInputText, DropdownList);
  type.Operation("OnSubmitClicked", &CustomerServiceController::OnSubmitClicked);
  type.Operation("OnBackClicked", &CustomerServiceController::Close);
}

void CustomerServiceController::Show(PopupImportance importance, const std::string& uiGroupIdentifier) {
  const auto data = std::make_shared<Data>();
  data->importance = importance;
  App().GetPopupManager().QueuePopup(UIKey, data, UILayerEnums::DefaultScreenOverlayLayer, importance, {},
                                     false, uiGroupIdentifier);
}

void CustomerServiceController::Setup(const PopupData& data, bool) {
  _data = Expect<Data>(data);
  if (!_data) _data = std::make_shared<Data>();
}

void CustomerServiceController::OnEnter(int32_t direction, const std::any& param) {
  PopupBehaviour::OnEnter(direction, param);
  OstrelApp& app = App();
  DropdownList->items.clear();
  for (const TicketType& ticket : types) DropdownList->items.push_back(T(ticket.LocKey));
  DescriptionInputText->SetDefaultText(T("tf_customerservice_description"));
  DescriptionInputText->SetValue(_data->issue);
  EmailInputText->SetDefaultText(T("tf_customerservice_email"));
  const ProfileData& player = app.GetProfile().ProfileData();
  EmailInputText->SetValue(_data->email.empty() && player.IsTollanIDLoggedIn() ? player.TollanIDEmail
                                                                               : _data->email);
  DropdownList->label->SetText(T("support_question"));
  DropdownList->SetValue(_data->question);
  app.GetDataManager().TextLoader()(Files::ParatureIDs, {this, &CustomerServiceController::OnIDsLoaded});
}

void CustomerServiceController::OnExit(int32_t direction) {
  if (!_data) return;  // a link has tried to open it as a screen
  _data->question = DropdownList->Value();
  _data->email = EmailInputText->Value();
  _data->issue = DescriptionInputText->Value();
  PopupBehaviour::OnExit(direction);
}

void CustomerServiceController::OnBack() {
  DropdownList->IsOpen() ? DropdownList->Close() : Close();
}

void CustomerServiceController::OnIDsLoaded(const DataFile& file) {
  _paratureIDs.emplace();
  if (!file.asset) return;
  ReadConfigFile(file, [this](const Json::Value& ids) {
    for (const Json::Value& pair : ids.Elements()) (*_paratureIDs)[pair["Key"].View()] = pair["Value"].Text();
  });
}

// --- ids for the help desk

std::string CustomerServiceController::GetLanguageParatureID() const {
  if (!_paratureIDs) return "";
  const auto id = _paratureIDs->find(Device::Language());
  return id == _paratureIDs->end() ? defaultLanguage : id->second;
}

std::string CustomerServiceController::GetQuestionTypeParatureID() const {
  const auto chosen = std::ranges::find(DropdownList->items, DropdownList->Value());
  return chosen == DropdownList->items.end() ? defaultQuestionType
                                             : types[chosen - DropdownList->items.begin()].QuestionTypeId;
}

std::string CustomerServiceController::GetCountryParatureID() const {
  std::string country = Profile::GetCountry();
  if (_paratureIDs && _paratureIDs->contains(country)) country = _paratureIDs->at(country);
  return IsNumber(country) ? defaultCountry : country;
}

// --- the ticket

void CustomerServiceController::OnSubmitClicked() {
  constexpr const char* error = "tf_customerservice_error";
  const std::string email = EmailInputText->Value(), issue = DescriptionInputText->Value();
  if (!Helpers::IsValidEmail(email)) return Tell(error, "tf_customerservice_error_invalid_email", false);
  if (issue.empty()) return Tell(error, "tf_customerservice_error_invalid_description", false);
  OstrelApp& app = App();
  app.GetProfile().CustomerService({.language = GetLanguageParatureID(),
                                    .deviceType = android,
                                    .deviceSpecificTypeID = googlePlay,
                                    .deviceVariant = Device::OperatingSystem(),
                                    .clientVersion = app.GetVersionNumber(),
                                    .country = GetCountryParatureID(),
                                    .issueType = GetQuestionTypeParatureID(),
                                    .subject = "Brimmel API Ticket",
                                    .issue = issue,
                                    .email = email,
                                    .userID = app.GetNetworkManager().AccountID()},
                                   {this, &CustomerServiceController::OnSent},
                                   {this, &CustomerServiceController::OnRefused});
}

void CustomerServiceController::OnSent(const Json::Value&) {
  Tell("tf_customerservice_success", "tf_customerservice_success_send", true);
}

void CustomerServiceController::OnRefused(const Json::Value& refusal) {
  if (refusal.IsNull()) return;
  LoggingManager::LogWarning("The ticket was refused: " + refusal["error"].Text());
  Tell("tf_customerservice_error", "tf_customerservice_error_send", false);  // the player can try again
}

void CustomerServiceController::Tell(const std::string& titleId, const std::string& textId,
                                     bool closesForm) const {
  const auto close = [guid = Guid] { App().GetPopupManager().CancelPopup(guid); };
  Helpers::QueueBasicPopup(T(titleId), T(textId), "", closesForm ? Action<>(close) : Action<>(), true,
                           static_cast<PopupImportance>(static_cast<int32_t>(_data->importance) + 1), true,
                           SkyholmState::PopupSequence);
}
