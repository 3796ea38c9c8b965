#include "game/alliance/tabs/AllianceRequestHub.h"

#include "engine/base/Clock.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "game/alliance/AllianceController.h"
#include "game/alliance/AllianceJoinController.h"
#include "game/alliance/AllianceScreens.h"
#include "game/analytics/TrackingManager.h"
#include "game/common/OstrelApp.h"

static const Json::Registered<AllianceRequestHub> registered;
static const Json::Registered<AllianceRequestEntryHub> registeredRequest;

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
  using Answers = AllianceJoinController;
  EventManager& events = App().GetEventManager();
  _heard.On(events, AllianceRequestEntryHub::AcceptRequest, {this, &AllianceRequestHub::Accept});
  _heard.On(events, AllianceRequestEntryHub::IgnoreRequest, {this, &AllianceRequestHub::Ignore});
  _heard.On(events, Answers::OnRequestListSuccessAction, {this, &AllianceRequestHub::ProcessRequestList});
  _heard.On(events, Answers::OnAcceptRequestSuccessAction, {this, &AllianceRequestHub::OnAccepted});
  _heard.On(events, Answers::OnRejectRequestSuccessAction, {this, &AllianceRequestHub::RemoveEntry});
  _heard.On(events, Answers::OnAcceptRequestFailureAction, {this, &AllianceRequestHub::OnFailure});
  _heard.On(events, Answers::OnRejectRequestFailureAction, {this, &AllianceRequestHub::OnFailure});
  _heard.On(events, AllianceController::OnAllianceInfoSuccessAction,
            {this, [this](const AllianceInfoData& info) { SetMemberCount(info.numMembers); }});
  _heard.On(events, AllianceCacheProfile::UpdateAllianceRequestValue, {this, &AllianceRequestHub::OnCounted});
  _heard.On(events, BaseAllianceHUB::SelectTabEventName, {this, &AllianceRequestHub::OnTabTapped});
  AskForRequests();
}

// The badge may count a request that has come after the list was loaded.
void AllianceRequestHub::OnCounted(int32_t requests) {
  if (_isListed && requests != std::ssize(requestEntryList)) AskForRequests();
}

// A tap on the open tab loads the list again.
void AllianceRequestHub::OnTabTapped(BaseAllianceHUB::AllianceTabType tab) {
  if (tab == BaseAllianceHUB::AllianceTabType::Requests) AskForRequests();
}

void AllianceRequestHub::AskForRequests() {
  App().GetAllianceJoinController().GetRequestList(_allianceId);
  App().GetAllianceController().GetAllianceInfo(_allianceId);
}

// After an answer, the next request moves up. A double click must not answer both.
bool AllianceRequestHub::IsMeant() const {
  constexpr double doubleClick = 0.4;
  return Clock::SinceStart() - _closedUpAt > doubleClick;
}

void AllianceRequestHub::Accept(const std::string& userId) {
  if (!IsMeant()) return;
  App().GetAllianceJoinController().AcceptRequest(userId, _allianceId, currentMemberCount);
}

void AllianceRequestHub::Ignore(const std::string& userId) {
  if (!IsMeant()) return;
  App().GetAllianceJoinController().RejectRequest(userId, _allianceId);
}

void AllianceRequestHub::OnAccepted(const std::string& userId) {
  RemoveEntry(userId);
  SetMemberCount(currentMemberCount + 1);
}

void AllianceRequestHub::OnFailure(const std::string& reason) {
  if (reason.empty()) return;
  RequestFailed(reason);
  AskForRequests();  // the request may have been withdrawn, or answered by another officer
}

void AllianceRequestHub::ProcessRequestList(const std::vector<AllianceUserData>& users) {
  _isListed = true;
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
  _closedUpAt = Clock::SinceStart();
  ShowEntries();
}

void AllianceRequestHub::ShowEntries() {
  elementGrid->Reposition();
  scrollView->ShowStart();
  SetShown(noRequestLabel, requestEntryList.empty());
  App().GetAllianceController().GetAllianceCacheProfile().UpdateRequests(
      static_cast<int32_t>(requestEntryList.size()));
}

void AllianceRequestHub::SetMemberCount(int32_t count) {
  currentMemberCount = count;
  memberCount->SetText(MembersText(count));
}
