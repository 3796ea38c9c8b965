#include "game/alliance/tabs/AllianceMemberHub.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Sprite.h"
#include "game/alliance/AllianceController.h"
#include "game/alliance/AllianceScreens.h"
#include "game/analytics/TrackingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"

static const Json::Registered<AllianceMemberHub> registered;
static const Json::Registered<AllianceMemberEntryHub> registeredMember;

using namespace AllianceScreens;

namespace {

using Change = void (AllianceController::*)(const std::string& allianceId, const std::string& memberId);

// Does not use the row, which may be gone by the time the player answers.
void Ask(const char* title, const char* text, Change change, const std::string& allianceId,
         const AllianceMemberData& member) {
  Confirm(title, T(text, {{"name", member.userData.name}}),
          [change, allianceId, id = member.userId](PopupBehaviour& popup) {
            popup.Close();
            (App().GetAllianceController().*change)(allianceId, id);
          });
}

bool SortingMember(const AllianceMemberData& a, const AllianceMemberData& b) {
  return std::pair(a.rank, a.userData.lifetimeContribution) >
         std::pair(b.rank, b.userData.lifetimeContribution);
}

}  // namespace

// --- a member

void AllianceMemberEntryHub::Describe(Type<AllianceMemberEntryHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(AllianceMemberEntryHub, rank, points, lastPlayed, memberName, memberLevel, bg,
              promoteDemoteIcon, memberHeroPicker, promoteDemote, transfer, remove);
  type.Operation("OnPromoteDemote", &AllianceMemberEntryHub::OnPromoteDemote);
  type.Operation("OnLeaderTransfer", &AllianceMemberEntryHub::OnLeaderTransfer);
  type.Operation("OnRemove", &AllianceMemberEntryHub::OnRemove);
  type.Operation("InspectPlayer", &AllianceMemberEntryHub::InspectPlayer);
}

void AllianceMemberEntryHub::Setup(const AllianceMemberData& member, AllianceRank viewersRank,
                                   const std::string& alliance) {
  data = member;
  userRank = viewersRank;
  allianceId = alliance;
  const auto promote = [this](const std::string& id) { OnRankChange(id, AllianceRank::Officer); };
  const auto demote = [this](const std::string& id) { OnRankChange(id, AllianceRank::Member); };
  _heard.On(App().GetEventManager(), AllianceController::OnPromoteMember, {this, promote});
  _heard.On(App().GetEventManager(), AllianceController::OnDemoteMember, {this, demote});
  Refresh();
}

void AllianceMemberEntryHub::Refresh() {
  const AllianceUserData& user = data.userData;
  ShowPlayer(user, *memberHeroPicker, *memberName, *memberLevel);
  rank->SetText(std::string(Json::NameOf(data.rank)));
  points->SetText(Culture::Format(user.lifetimeContribution) + "pts");
  lastPlayed->SetText("Last Logged in " +
                      DurationText(std::max<int64_t>(ServerTime::Now - user.lastActive, 0)));
  if (data.userId == App().GetProfile().GetID()) bg->SetSpriteName("alliance_row_container_selected");

  const bool leads = userRank == AllianceRank::Leader && data.rank != AllianceRank::Leader;
  promoteDemote->SetActive(leads);
  transfer->SetActive(leads);
  remove->SetActive(leads || (userRank == AllianceRank::Officer && data.rank == AllianceRank::Member));
  promoteDemoteIcon->SetSpriteName(data.rank == AllianceRank::Member ? "icon_positive_versus"
                                                                     : "icon_negative_versus");
}

void AllianceMemberEntryHub::OnRankChange(const std::string& memberId, AllianceRank now) {
  if (memberId == data.userId) data.rank = now;
  Refresh();
}

void AllianceMemberEntryHub::OnPromoteDemote() {
  if (data.rank == AllianceRank::Member) {
    Ask("tf_alliance_promote_title", "tf_alliance_promote_des", &AllianceController::PromoteMember,
        allianceId, data);
  } else {
    Ask("tf_alliance_demote_title", "tf_alliance_demote_des", &AllianceController::DemoteMember, allianceId,
        data);
  }
}

void AllianceMemberEntryHub::OnLeaderTransfer() {
  Ask("tf_alliance_transfer_title", "tf_alliance_transfer_des", &AllianceController::TransferLeadership,
      allianceId, data);
}

void AllianceMemberEntryHub::OnRemove() {
  Ask("tf_alliance_remove_title", "tf_alliance_remove_des", &AllianceController::RemoveMember, allianceId,
      data);
}

void AllianceMemberEntryHub::InspectPlayer() {
  Inspect(*this, data.userId, data.userData.name, "alliance_member_inspect");
}

// --- the tab

void AllianceMemberHub::Describe(Type<AllianceMemberHub>& type) {
  type.Base<AllianceViewElement>();
  JSON_FIELDS(AllianceMemberHub, scrollView, elementGrid, memberCount);
}

void AllianceMemberHub::Setup(const Json::Value& data) {
  userId = data["UserId"].Text();
  allianceId = data["AllianceId"].Text();
  memberCount->SetText("");
  EventManager& events = App().GetEventManager();
  _heard.On(events, AllianceController::OnRemoveMember, {this, &AllianceMemberHub::OnRemoveMember});
  _heard.On(events, AllianceController::OnTransferMembership, {this, &AllianceMemberHub::AskForMembers});
  _heard.On(events, AllianceController::OnReturnMembershipInfo,
            {this, &AllianceMemberHub::OnGetMembershipInfo});
  AskForMembers();
}

void AllianceMemberHub::AskForMembers() {
  App().GetAllianceController().GetMembershipInfo(allianceId);
}

void AllianceMemberHub::OnGetMembershipInfo(std::vector<AllianceMemberData> members) {
  const auto mine = std::ranges::find(members, userId, &AllianceMemberData::userId);
  if (mine != members.end()) userRank = mine->rank;
  std::ranges::stable_sort(members, SortingMember);
  memberCount->SetText(MembersText(static_cast<int32_t>(members.size())));
  for (const auto& entry : std::exchange(allianceMemberEntryList, {}))
    Object::Destroy(Ref<Object>(&entry->Owner()));
  for (const AllianceMemberData& member : members) {
    const auto entry = AddRow<AllianceMemberEntryHub>("AllianceMemberEntryUI", elementGrid);
    entry->Setup(member, userRank, allianceId);
    allianceMemberEntryList.push_back(entry);
  }
  elementGrid->Reposition();
  scrollView->ShowStart();
}

void AllianceMemberHub::OnRemoveMember(const std::string& entryId) {
  const auto entry = std::ranges::find_if(allianceMemberEntryList,
                                          [&](const auto& one) { return one->GetEntryId() == entryId; });
  if (entry == allianceMemberEntryList.end()) return;
  Object::Destroy(Ref<Object>(&(*entry)->Owner()));
  allianceMemberEntryList.erase(entry);
  const auto left = static_cast<int32_t>(allianceMemberEntryList.size());
  memberCount->SetText(MembersText(left));
  elementGrid->Reposition();
  scrollView->ShowStart();
  TrackingManager::Current().TrackDeleteAllianceMember(allianceId, entryId, left);
}
