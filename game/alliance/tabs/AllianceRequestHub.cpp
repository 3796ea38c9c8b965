#include "game/alliance/tabs/AllianceRequestHub.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "game/alliance/AllianceController.h"
#include "game/alliance/AllianceJoinController.h"
#include "game/alliance/AllianceScreens.h"
#include "game/analytics/TrackingManager.h"
#include "game/common/OstrelApp.h"

static const Json::Registered<AllianceRequestHub> registered;
static const Json::Registered<AllianceRequestEntryHub> registeredEntry;

using namespace AllianceScreens;

// --- a request

void AllianceRequestEntryHub::Describe(Type<AllianceRequestEntryHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(AllianceRequestEntryHub, memberHeroPicker, memberName, memberLevel);
  type.Operation("OnAcceptButton", &AllianceRequestEntryHub::OnAcceptButton);
  type.Operation("OnIgnoreButton", &AllianceRequestEntryHub::OnIgnoreButton);
  type.Operation("InspectPlayer", &AllianceRequestEntryHub::InspectPlayer);
}

void AllianceRequestEntryHub::Setup(const AllianceUserData& user) {
  userData = user;
  ShowPlayer(user, *memberHeroPicker, *memberName, *memberLevel);
}

void AllianceRequestEntryHub::OnAcceptButton() {
  App().GetEventManager().TriggerEvent(AcceptRequest, userData.userId);
  TrackingManager::Current().TrackAllianceAcceptRequest();
}

void AllianceRequestEntryHub::OnIgnoreButton() {
  App().GetEventManager().TriggerEvent(IgnoreRequest, userData.userId);
  TrackingManager::Current().TrackAllianceIgnoreRequest();
}

void AllianceRequestEntryHub::InspectPlayer() {
  Inspect(*this, userData.userId, userData.name, "alliance_request_inspect");
}

// --- the tab

void AllianceRequestHub::Describe(Type<AllianceRequestHub>& type) {
  type.Base<AllianceViewElement>();
  JSON_FIELDS(AllianceRequestHub, scrollView, elementGrid, noRequestLabel, memberCount);
}

void AllianceRequestHub::Setup(const Json::Value& data) {
  _allianceId = data["AllianceId"].Text();
  memberCount->SetText("");
  SetShown(noRequestLabel, false);
  Listen({AllianceRequestEntryHub::AcceptRequest.name, AllianceRequestEntryHub::IgnoreRequest.name,
          AllianceJoinController::OnRequestListSuccessAction.name,
          AllianceJoinController::OnAcceptRequestSuccessAction.name,
          AllianceJoinController::OnAcceptRequestFailureAction.name,
          AllianceJoinController::OnRejectRequestSuccessAction.name,
          AllianceJoinController::OnRejectRequestFailureAction.name,
          AllianceController::OnAllianceInfoSuccessAction.name});
  AskForRequests();
}

void AllianceRequestHub::AskForRequests() {
  App().GetAllianceJoinController().GetRequestList(_allianceId);
  App().GetAllianceController().GetAllianceInfo(_allianceId);
}

bool AllianceRequestHub::HandleEvent(const IEvent& event) {
  using Join = AllianceJoinController;
  AllianceJoinController& requests = App().GetAllianceJoinController();
  if (const auto* user = event.Read(AllianceRequestEntryHub::AcceptRequest))
    requests.AcceptRequest(*user, _allianceId, currentMemberCount);
  if (const auto* user = event.Read(AllianceRequestEntryHub::IgnoreRequest))
    requests.RejectRequest(*user, _allianceId);
  if (const auto* users = event.Read(Join::OnRequestListSuccessAction)) ProcessRequestList(*users);
  if (const auto* user = event.Read(Join::OnAcceptRequestSuccessAction)) {
    RemoveEntry(*user);
    SetMemberCount(currentMemberCount + 1);
  }
  if (const auto* user = event.Read(Join::OnRejectRequestSuccessAction)) RemoveEntry(*user);
  for (const auto& failure : {Join::OnAcceptRequestFailureAction, Join::OnRejectRequestFailureAction}) {
    const auto* reason = event.Read(failure);
    if (!reason || reason->empty()) continue;
    RequestFailed(*reason);
    AskForRequests();  // who asked may have thought better of it, or another officer was quicker
  }
  if (const auto* info = event.Read(AllianceController::OnAllianceInfoSuccessAction))
    SetMemberCount(info->numMembers);
  return false;
}

void AllianceRequestHub::ProcessRequestList(const std::vector<AllianceUserData>& users) {
  for (const auto& entry : std::exchange(requestEntryList, {})) Object::Destroy(Ref<Object>(&entry->Owner()));
  for (const AllianceUserData& user : users) {
    const auto entry = AddRow<AllianceRequestEntryHub>("AllianceRequestEntryUI", elementGrid);
    entry->Setup(user);
    requestEntryList.push_back(entry);
  }
  ShowEntries();
}

void AllianceRequestHub::RemoveEntry(const std::string& userId) {
  const auto entry =
      std::ranges::find_if(requestEntryList, [&](const auto& one) { return one->GetUserId() == userId; });
  if (entry == requestEntryList.end()) return;
  Object::Destroy(Ref<Object>(&(*entry)->Owner()));
  requestEntryList.erase(entry);
  ShowEntries();
}

void AllianceRequestHub::ShowEntries() {
  elementGrid->Reposition();
  scrollView->ResetPosition();
  SetShown(noRequestLabel, requestEntryList.empty());
  App().GetAllianceController().GetAllianceCacheProfile().UpdateRequests(
      static_cast<int32_t>(requestEntryList.size()));
}

void AllianceRequestHub::SetMemberCount(int32_t count) {
  currentMemberCount = count;
  memberCount->SetText(MembersText(count));
}
