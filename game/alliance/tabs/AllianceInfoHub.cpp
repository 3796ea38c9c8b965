#include "game/alliance/tabs/AllianceInfoHub.h"

#include "engine/toolkit/TextInput.h"
#include "engine/toolkit/Toggle.h"
#include "game/alliance/AllianceController.h"
#include "game/alliance/AllianceEmblemPickerPopupHub.h"
#include "game/alliance/AllianceScreens.h"
#include "game/alliance/NotInAllianceHub.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/AllianceConfigManager.h"
#include "game/hub/SkyholmDoor.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/badges/BadgeBehaviour.h"
#include "game/ui/kit/icons/SmartUITexture.h"

static const Json::Registered<AllianceInfoHub> registered;

using namespace AllianceScreens;

namespace {

AllianceController& Alliances() {
  return App().GetAllianceController();
}

}  // namespace

void AllianceInfoHub::Describe(Type<AllianceInfoHub>& type) {
  type.Base<AllianceViewElement>();
  JSON_FIELDS(AllianceInfoHub, EditEmblemButton, NoticeForOwners, DescriptionForOwners, SaveDescription,
              SaveNotice, EmblemTexture, AllianceDescriptionInputText, AllianceNoticeInputText,
              AlliancePrivacy, AllianceDescriptionCharacterLimit, AllianceNoticeCharacterLimit, OwnerUserName,
              AllianceMembersCount, AllianceName, PrivacyTextForMembers, PrivacyTextForOwner, missionsBadge);
  type.Operation("OnChangePrivacy", &AllianceInfoHub::OnChangePrivacy);
  type.Operation("OnChangeDescription", &AllianceInfoHub::OnChangeDescription);
  type.Operation("OnChangeNotice", &AllianceInfoHub::OnChangeNotice);
  type.Operation("OnSaveDescription", &AllianceInfoHub::OnSaveDescription);
  type.Operation("OnSaveNotice", &AllianceInfoHub::OnSaveNotice);
  type.Operation("OnEmblemPickerClick", &AllianceInfoHub::OnEmblemPickerClick);
  type.Operation("OnGoToMissionClicked", &AllianceInfoHub::OnGoToMissionClicked);
  type.Operation("OnLeaveAllianceClicked", &AllianceInfoHub::OnLeaveAllianceClicked);
}

void AllianceInfoHub::Setup(const Json::Value& data) {
  initialPrivacyTextColor = PrivacyTextForOwner->Tint();
  OnGetAllianceInfo({});
  missionsBadge->Setup();
  using Answers = AllianceController;
  EventManager& events = App().GetEventManager();
  _heard.On(events, Answers::OnAllianceInfoSuccessAction, {this, &AllianceInfoHub::OnGetAllianceInfo});
  _heard.On(events, Answers::OnReturnMembershipInfo, {this, &AllianceInfoHub::OnGetMemberShipCallBack});
  _heard.On(events, Answers::OnLeaveAlliance, {this, &AllianceInfoHub::OnLeaveAllianceCallBack});
  _heard.On(events, Answers::OnAllianceDescriptionChanged, {this, &AllianceInfoHub::ShowDescription});
  _heard.On(events, Answers::OnAllianceNoticeChanged, {this, &AllianceInfoHub::ShowNotice});
  _heard.On(events, Answers::OnAlliancePrivacyUpdated, {this, &AllianceInfoHub::ShowPrivacy});
  _heard.On(events, Answers::OnAllianceEmblemUpdated, {EmblemTexture.Get(), &SmartUITexture::SetTextureName});
  Alliances().GetAllianceInfo(data["AllianceId"].Text());
}

void AllianceInfoHub::OnGetAllianceInfo(const AllianceInfoData& info) {
  const AllianceConfigManager& config = App().GetAllianceConfigManager();
  currentAllianceInfo = info;
  isOwner = !info.ownerId.empty() && info.ownerId == App().GetProfile().GetID();
  AllianceName->SetText(info.name);
  AllianceMembersCount->SetText(info.id.empty() ? "" : MembersText(info.numMembers));
  OwnerUserName->SetText(
      info.ownerUserName.empty() ? "" : T("tf_alliance_led_by", {{"name", info.ownerUserName}}));
  EmblemTexture->SetTextureName(info.GetEmblemImage(AllianceEmblemIconType::Symbol));

  for (const Ref<TextInput>& input : {AllianceDescriptionInputText, AllianceNoticeInputText}) {
    input->SetDefaultText(isOwner ? T("tf_tap_to_edit") : "");
    SetEditable(*input, isOwner);
  }
  AllianceDescriptionInputText->characterLimit = config.allianceDescriptionCharacterLimit;
  AllianceNoticeInputText->characterLimit = config.allianceNoticeCharacterLimit;
  ShowDescription(info.description);
  ShowNotice(info.notice);
  for (const Ref<Object>& part : {EditEmblemButton, DescriptionForOwners, NoticeForOwners})
    part->SetActive(isOwner);
  SetShown(AlliancePrivacy, isOwner);
  SetShown(PrivacyTextForMembers, !isOwner && !info.id.empty());
  ShowPrivacy(info.isPrivate);
}

// --- what the leader can change

void AllianceInfoHub::ShowDescription(const std::string& text) {
  currentAllianceInfo.description = text;
  AllianceDescriptionInputText->SetValue(text);
  OnChangeDescription();
}

void AllianceInfoHub::ShowNotice(const std::string& text) {
  currentAllianceInfo.notice = text;
  AllianceNoticeInputText->SetValue(text);
  OnChangeNotice();
}

void AllianceInfoHub::ShowPrivacy(bool isPrivate) {
  currentAllianceInfo.isPrivate = isPrivate;
  AlliancePrivacy->SetValue(isPrivate);
  PrivacyTextForOwner->SetTint(isPrivate ? Color() : initialPrivacyTextColor);
  PrivacyTextForMembers->SetText(T(isPrivate ? "tf_private_alliance" : "tf_public_alliance"));
}

void AllianceInfoHub::OnChangePrivacy() {
  if (isOwner && AlliancePrivacy->Value() != currentAllianceInfo.isPrivate)
    Alliances().ChangeAlliancePrivacy(AlliancePrivacy->Value(), currentAllianceInfo.id);
}

void AllianceInfoHub::OnChangeDescription() {
  const std::string text = AllianceDescriptionInputText->Value();
  ShowCount(*AllianceDescriptionCharacterLimit, text,
            App().GetAllianceConfigManager().allianceDescriptionCharacterLimit);
  SaveDescription->SetActive(text != currentAllianceInfo.description);
}

void AllianceInfoHub::OnChangeNotice() {
  const std::string text = AllianceNoticeInputText->Value();
  ShowCount(*AllianceNoticeCharacterLimit, text,
            App().GetAllianceConfigManager().allianceNoticeCharacterLimit);
  SaveNotice->SetActive(text != currentAllianceInfo.notice);
}

void AllianceInfoHub::OnSaveDescription() {
  if (isOwner)
    Alliances().ChangeAllianceDescription(AllianceDescriptionInputText->Value(), currentAllianceInfo.id);
}

void AllianceInfoHub::OnSaveNotice() {
  if (isOwner) Alliances().ChangeAllianceNotice(AllianceNoticeInputText->Value(), currentAllianceInfo.id);
}

void AllianceInfoHub::OnEmblemPickerClick() {
  AllianceEmblemPickerPopupHub::Show(currentAllianceInfo.GetEmblemImage(AllianceEmblemIconType::Symbol),
                                     {this, &AllianceInfoHub::SetEmblem});
}

void AllianceInfoHub::SetEmblem(const std::string& emblemName) {
  AllianceEmblemData emblem;
  emblem.SetEmblemImage(AllianceEmblemIconType::Symbol, emblemName);
  currentAllianceInfo.emblem = emblem;
  Alliances().ChangeAllianceEmblem(emblem, currentAllianceInfo.id);
}

// --- missions, and leaving

void AllianceInfoHub::OnGoToMissionClicked() {
  SkyholmDoor::Open("allianceMissions");
}

void AllianceInfoHub::OnLeaveAllianceClicked() {
  if (currentAllianceInfo.id.empty()) return;
  Confirm("tf_confirm_leave_alliance_title",
          T("tf_confirm_leave_alliance_desc", {{"allianceName", currentAllianceInfo.name}}),
          {this, [this](PopupBehaviour& popup) {
             popup.Close();
             OnLeaveAlliance();
           }});
}

void AllianceInfoHub::OnLeaveAlliance() {
  if (!isOwner) return Alliances().LeaveAlliance(currentAllianceInfo.id);
  getMembershipInfo = true;
  Alliances().GetMembershipInfo(currentAllianceInfo.id);
}

// An owner can leave only as the last member, or after passing on the leadership.
void AllianceInfoHub::OnGetMemberShipCallBack(const std::vector<AllianceMemberData>& members) {
  if (!std::exchange(getMembershipInfo, false)) return;
  if (members.empty()) return LoggingManager::LogError("Leaving an empty Alliance!!");
  if (members.size() > 1) {
    Helpers::QueueConfirmPopup({.title = T("tf_leave_alliance_pass_leadership_title"),
                                .body = T("tf_leave_alliance_pass_leadership_desc"),
                                .okButton = T("tf_continue"),
                                .hasXButton = false,
                                .hasCancelButton = false,
                                .importance = PopupImportance::Action});
    return;
  }
  Confirm("tf_confirm_disbandalliance_title", T("tf_confirm_disbandalliance_desc"),
          [id = currentAllianceInfo.id](PopupBehaviour& popup) {
            popup.Close();
            Alliances().DeleteAlliance(id);
          });
}

void AllianceInfoHub::OnLeaveAllianceCallBack() {
  NotInAllianceHub::Show(BaseAllianceHUB::AllianceTabType::Join);
}
