#include "game/alliance/AllianceJoinController.h"

#include "game/alliance/AllianceController.h"
#include "game/alliance/AllianceScreens.h"
#include "game/analytics/TrackingManager.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/profile/Profile.h"

static const Managed<AllianceJoinController> joining({.setUp = &AllianceJoinController::Setup,
                                                      .tearDown = &AllianceJoinController::Teardown});

AllianceJoinController& OstrelApp::GetAllianceJoinController() const {
  return joining.Of(*this);
}

using namespace AllianceScreens;

namespace {

constexpr const char* controller = "AllianceJoinController";

AllianceJoinController::Entries EntriesOf(const Json::Value& list) {
  AllianceJoinController::Entries entries;
  for (const Json::Value entry : list.Elements())
    entries.push_back(std::make_shared<AllianceSearchData>(entry));
  return entries;
}

// From which list the player has withdrawn a request.
const char* OriginOf(const AllianceSearchData& entry) {
  if (entry.analyticPending) return "pending_request";
  return entry.analyticOrigin.find("Search") != std::string::npos ? "search_results" : "suggested_request";
}

}  // namespace

void AllianceJoinController::Setup() {
  waiting = false;
}

void AllianceJoinController::Teardown() {
  searchList.clear();
  recommendedList.clear();
  request = nullptr;
}

AllianceJoinController::Entry AllianceJoinController::GetAllianceInfo(std::string_view allianceId) const {
  for (const Entries* list : {&searchList, &recommendedList}) {
    for (const Entry& entry : *list) {
      if (entry->allianceInfo.id == allianceId) return entry;
    }
  }
  return nullptr;
}

void AllianceJoinController::Send(const char* action, const Json::Value& body, const OnReply& success) {
  const auto failed = [](const Json::Value& reply) { RequestFailed(reply["error"].Text()); };
  App().GetProfile().SendProfileTransaction(controller, action, body, success, failed, true);
}

// --- for players without an alliance

void AllianceJoinController::GetRecommendations(int32_t recommendations) {
  if (std::exchange(waiting, true)) return;
  const auto replied = [this](const Json::Value& reply) {
    waiting = false;
    recommendedList = EntriesOf(reply["recommendations"]);
    const Entries pending = EntriesOf(reply["request"]);
    request = pending.empty() ? nullptr : pending.front();
    App().GetEventManager().QueueEvent(OnGetRecommendations, recommendedList);
    App().GetEventManager().QueueEvent(OnGetRequestData, request);
  };
  const Action<> askAgain(this, [this, recommendations] { GetRecommendations(recommendations); });
  const auto failed = [this, askAgain](const Json::Value& reply) {
    waiting = false;
    RequestFailed(reply["error"].Text(), askAgain);
  };
  App().GetProfile().SendProfileTransaction(
      controller, "GetRecommendations",
      Json::Value::Object({{"recommendations", recommendations}, {"randomization", true}}), {this, replied},
      {this, failed}, true);
}

void AllianceJoinController::Search(const std::string& searchString) {
  const auto found = [this](const Json::Value& reply) {
    searchList = EntriesOf(reply["result"]);
    App().GetEventManager().QueueEvent(OnSearchCallback, searchList);
  };
  Send("Search", Json::Value::Object({{"searchString", searchString}}), {this, found});
}

void AllianceJoinController::MakeRequest(const std::string& allianceId) {
  const auto asked = [this, allianceId](const Json::Value&) {
    request = GetAllianceInfo(allianceId);
    App().GetEventManager().QueueEvent(OnMakeRequest, request);
    TrackingManager::Current().TrackAllianceJoin();
    if (request) TrackingManager::Current().TrackAllianceJoinOrigin(request->analyticOrigin);
  };
  Send("MakeRequest", Json::Value::Object({{"allianceId", allianceId}}), {this, asked});
}

void AllianceJoinController::CancelRequest(const std::string& allianceId) {
  const auto withdrawn = [this, allianceId](const Json::Value&) {
    request = nullptr;
    App().GetEventManager().QueueEvent(OnCancelRequest);
    App().GetAllianceController().SetJustRejectedbyAllianceFlag();
    if (const Entry entry = GetAllianceInfo(allianceId))
      TrackingManager::Current().TrackAllianceCancelJoinOrigin(OriginOf(*entry));
    TrackingManager::Current().TrackAllianceCancelJoin();
  };
  Send("CancelRequest", Json::Value::Object({{"allianceId", allianceId}}), {this, withdrawn});
}

// --- for officers

void AllianceJoinController::GetRequestList(const std::string& allianceId) {
  const auto replied = [](const Json::Value& reply) {
    std::vector<AllianceUserData> users;
    for (const Json::Value user : reply["result"].Elements()) users.emplace_back(user);
    App().GetEventManager().QueueEvent(OnRequestListSuccessAction, std::move(users));
  };
  const Action<> askAgain(this, [this, allianceId] { GetRequestList(allianceId); });
  const auto failed = [askAgain](const Json::Value& reply) {
    RequestFailed(reply["error"].Text(), askAgain);
  };
  App().GetProfile().SendProfileTransaction(controller, "GetRequestList",
                                            Json::Value::Object({{"allianceId", allianceId}}),
                                            {this, replied}, failed, true);
}

void AllianceJoinController::Answer(const char* action, const std::string& userId,
                                    const std::string& allianceId, const OnReply& replied) {
  App().GetProfile().SendProfileTransaction(
      controller, action, Json::Value::Object({{"allianceId", allianceId}, {"userId", userId}}), replied,
      replied, true);
}

void AllianceJoinController::AcceptRequest(const std::string& userId, const std::string& allianceId,
                                           int32_t currentMemberCount) {
  const auto replied = [userId, currentMemberCount](const Json::Value& reply) {
    EventManager& events = App().GetEventManager();
    if (!reply["success"].AsBoolean()) {
      events.QueueEvent(OnAcceptRequestFailureAction, Localized(reply["error"].Text()));
      return;
    }
    events.QueueEvent(OnAcceptRequestSuccessAction, userId);
    TrackingManager::Current().TrackAddAllianceMember(
        App().GetAllianceController().GetAllianceCacheProfile().AllianceID(), userId, currentMemberCount + 1);
    TrackingManager::Current().TrackAllianceAcceptJoinRequest();
  };
  Answer("AcceptRequest", userId, allianceId, {this, replied});
}

void AllianceJoinController::RejectRequest(const std::string& userId, const std::string& allianceId) {
  const auto replied = [userId](const Json::Value& reply) {
    const bool done = reply["success"].AsBoolean();
    App().GetEventManager().QueueEvent(done ? OnRejectRequestSuccessAction : OnRejectRequestFailureAction,
                                       done ? userId : Localized(reply["error"].Text()));
  };
  Answer("RejectRequest", userId, allianceId, {this, replied});
}
