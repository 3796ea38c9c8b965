#include "game/alliance/AllianceController.h"

#include "engine/device/Device.h"
#include "engine/objects/World.h"
#include "game/alliance/AllianceScreens.h"
#include "game/alliance/chat/ChatController.h"
#include "game/alliance/tabs/AllianceCreationHub.h"
#include "game/analytics/TrackingManager.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/profile/Profile.h"
#include "game/profile/SkyholmInfo.h"

static const Managed<AllianceController> alliance({.madeAnew = true, .setUp = &AllianceController::Setup});

AllianceController& OstrelApp::GetAllianceController() const {
  return alliance.Of(*this);
}

using namespace AllianceScreens;

namespace {

constexpr const char* memberController = "AllianceMemberController";
constexpr const char* allianceController = "AllianceInfoController";

bool Succeeded(const Json::Value& reply) {
  return reply["success"].AsBoolean();
}

Json::Value Change(const std::string& allianceId, const char* setting, const Json::Value& value) {
  return Json::Value::Object({{"id", allianceId}, {"allianceInfo", Json::Value::Object({{setting, value}})}});
}

// The texts of an alliance that can be changed, and what the player reads if the server rejects one.
struct TextChange {
  const char *member, *refusal, *title, *explanation;
  EventName<std::string> changed;
};
constexpr TextChange textChanges[] = {
    {"description", AllianceServerMessage::INVALID_ALLIANCE_DESCRIPTION, "tf_invalid_alliance_desc_title",
     "tf_invalid_alliance_desc_desc", AllianceController::OnAllianceDescriptionChanged},
    {"notice", AllianceServerMessage::INVALID_ALLIANCE_NOTICE, "tf_invalid_alliance_notice_title",
     "tf_invalid_alliance_notice_desc", AllianceController::OnAllianceNoticeChanged}};

}  // namespace

void AllianceController::Setup(OstrelApp& app) {
  const auto update = [this](const SkyholmInfo& info) {
    _allianceCacheProfile.UpdateRequests(info.reply["badging"]);
    _allianceCacheProfile.UpdateData(info.reply["badging"]);
  };
  // The chat has noticed this by itself, so the pop-up must not speak of a failed request.
  const auto leadOut = [] { RequestFailed("tf_alliance_not_yours", {}, "tf_alliance_topbar_title"); };
  _heard.On(app.GetEventManager(), SkyholmInfo::Received, {this, update});
  _heard.On(app.GetEventManager(), ChatController::ChatAllianceErrorEvent, {this, leadOut});
}

void AllianceController::ShowError(const Json::Value& reply) {
  RequestFailed(reply["error"].Text());
}

void AllianceController::Send(const char* controller, const char* action, const Json::Value& body,
                              OnReply success, OnReply failure) {
  App().GetProfile().SendProfileTransaction(controller, action, body, std::move(success), std::move(failure),
                                            true);
}

// If this fails, the player can try again, because a tab would stay empty otherwise.
void AllianceController::Get(const char* controller, const char* action, const Json::Value& body,
                             const OnReply& success) {
  const Action<> askAgain(this, [=, this] { Get(controller, action, body, success); });
  Send(controller, action, body, success,
       [askAgain](const Json::Value& reply) { RequestFailed(reply["error"].Text(), askAgain); });
}

// --- members

void AllianceController::GetMembershipInfo(const std::string& allianceId) {
  const auto replied = [](const Json::Value& reply) {
    std::vector<AllianceMemberData> members;
    for (const Json::Value member : reply["result"].Elements()) members.emplace_back(member);
    App().GetEventManager().QueueEvent(OnReturnMembershipInfo, std::move(members));
  };
  Get(memberController, "GetMemberList", Json::Value::Object({{"allianceId", allianceId}}), {this, replied});
}

void AllianceController::GetUserData(const std::string& userId, OnReply callback) {
  const auto replied = [this, callback](const Json::Value& reply) {
    const bool isMine = reply["result"]["UserId"].View() == App().GetProfile().GetID();
    if (Succeeded(reply) && isMine) _allianceCacheProfile.UpdateData(AllianceUserData(reply["result"]));
    callback(reply);
  };
  Send(memberController, "GetUserData", Json::Value::Object({{"userId", userId}}), {this, replied}, callback);
}

void AllianceController::LeaveAlliance(const std::string& allianceId) {
  const auto left = [this, allianceId](const Json::Value&) { HasLeft(allianceId); };
  // The screen may be out of date: the player has been made the leader.
  const auto refused = [this, allianceId](const Json::Value& reply) {
    ShowError(reply);
    if (!reply["error"].IsEmpty()) GetAllianceInfo(allianceId);
  };
  Send(memberController, "LeaveAlliance", Json::Value::Object({{"allianceId", allianceId}}), {this, left},
       {this, refused});
}

void AllianceController::HasLeft(const std::string& allianceId) {
  TrackingManager::Current().TrackDisbandAlliance(allianceId);
  _allianceCacheProfile.UpdateData(AllianceUserData());
  App().GetEventManager().QueueEvent(OnLeaveAlliance);
}

void AllianceController::ChangeMember(const char* action, EventName<std::string> changed,
                                      const std::string& allianceId, const std::string& memberId) {
  // The list may be out of date: the member has left, or the player's own rank has changed.
  const auto refused = [this, allianceId](const Json::Value& reply) {
    ShowError(reply);
    if (!reply["error"].IsEmpty()) GetMembershipInfo(allianceId);
  };
  const auto replied = [changed, memberId](const Json::Value&) {
    App().GetEventManager().QueueEvent(changed, memberId);
  };
  Send(memberController, action, Json::Value::Object({{"allianceId", allianceId}, {"memberId", memberId}}),
       {this, replied}, {this, refused});
}

void AllianceController::TransferLeadership(const std::string& allianceId, const std::string& memberId) {
  ChangeMember("TransferLeadership", OnTransferMembership, allianceId, memberId);
}

void AllianceController::PromoteMember(const std::string& allianceId, const std::string& memberId) {
  ChangeMember("PromoteMember", OnPromoteMember, allianceId, memberId);
}

void AllianceController::DemoteMember(const std::string& allianceId, const std::string& memberId) {
  ChangeMember("DemoteMember", OnDemoteMember, allianceId, memberId);
}

void AllianceController::RemoveMember(const std::string& allianceId, const std::string& memberId) {
  ChangeMember("RemoveMember", OnRemoveMember, allianceId, memberId);
}

// --- the alliance

void AllianceController::GetUserAllianceInfo(const std::string& userId) {
  const auto replied = [](const Json::Value& reply) {
    if (!reply["allianceInfo"].IsEmpty())
      App().GetEventManager().QueueEvent(OnGetUserAllianceInfo, AllianceInfoData(reply["allianceInfo"]));
  };
  const auto refused = [](const Json::Value& reply) {
    if (!reply.IsNull()) RequestFailed("tf_no_user_profile");
  };
  Send(allianceController, "GetAllianceInfoByUser", Json::Value::Object({{"userId", userId}}),
       {this, replied}, refused);
}

void AllianceController::GetAllianceInfo(const std::string& allianceId) {
  const auto replied = [](const Json::Value& reply) {
    App().GetEventManager().QueueEvent(OnAllianceInfoSuccessAction, AllianceInfoData(reply));
  };
  Get(allianceController, "GetAllianceInfoByID", Json::Value::Object({{"allianceId", allianceId}}),
      {this, replied});
}

void AllianceController::CreateAlliance(const AllianceEmblemData& emblem, const std::string& name,
                                        const std::string& description, bool isPrivate) {
  const auto replied = [this, name](const Json::Value& reply) {
    const AllianceUserData user(reply["userData"]);
    _allianceCacheProfile.UpdateData(user);
    TrackingManager::Current().TrackAllianceCreate();
    App().GetEventManager().TriggerEvent(AllianceCreatedEventName, user);
    // The form tells the player and opens the alliance. If the form is closed, this pop-up tells the player.
    if (!World::FindFirst<AllianceCreationHub>())
      Notice("tf_alliance_creation_success_title",
             T("tf_alliance_creation_success_desc", {{"allianceName", name}}));
  };
  // The form waits for this event if it is still open.
  const auto failed = [](const Json::Value& reply) {
    App().GetEventManager().TriggerEvent(AllianceCreateFailEventName, AllianceCreateFailData(reply));
  };
  Send(allianceController, "CreateAlliance",
       Json::Value::Object({{"name", name},
                            {"description", description},
                            {"isPrivate", isPrivate},
                            {"emblem", emblem.ConvertToJson()},
                            {"language", Device::Language()}}),
       {this, replied}, {this, failed});
}

void AllianceController::DeleteAlliance(const std::string& allianceId) {
  const auto left = [this, allianceId](const Json::Value&) { HasLeft(allianceId); };
  const auto replied = [this, left](const Json::Value&) {
    GetUserData(App().GetProfile().GetID(), {this, left});
  };
  Send(allianceController, "DeleteAlliance", Json::Value::Object({{"id", allianceId}}), {this, replied});
}

// If the server rejects a text, it sends back a version that is allowed.
void AllianceController::ChangeText(const char* member, const std::string& text,
                                    const std::string& allianceId) {
  const TextChange& change = *std::ranges::find(textChanges, std::string_view(member), &TextChange::member);
  const auto replied = [&change, text](const Json::Value& reply) {
    App().GetEventManager().QueueEvent(change.changed, Succeeded(reply) ? text : "");
  };
  const auto refused = [&change, text](const Json::Value& reply) {
    const std::string error = reply["error"].Text();
    if (error.empty()) return;  // the connection was lost
    const bool isRewritten = error == change.refusal;
    isRewritten ? Notice(change.title, T(change.explanation))
                : Notice("tf_alliance_error_title", Localized(error));
    App().GetEventManager().QueueEvent(change.changed, isRewritten ? reply["hashed"].Text() : text);
  };
  const Json::Value body = Change(allianceId, member, text);
  body.SetItem("language", Device::Language());
  Send(allianceController, "UpdateAllianceInfo", body, {this, replied}, {this, refused});
}

void AllianceController::ChangeAllianceDescription(const std::string& description,
                                                   const std::string& allianceId) {
  ChangeText("description", description, allianceId);
}

void AllianceController::ChangeAllianceNotice(const std::string& notice, const std::string& allianceId) {
  ChangeText("notice", notice, allianceId);
}

void AllianceController::ChangeAlliancePrivacy(bool isPrivate, const std::string& allianceId) {
  const auto replied = [isPrivate](const Json::Value&) {
    App().GetEventManager().QueueEvent(OnAlliancePrivacyUpdated, isPrivate);
  };
  const auto refused = [isPrivate](const Json::Value& reply) {
    ShowError(reply);
    if (!reply.IsNull()) App().GetEventManager().QueueEvent(OnAlliancePrivacyUpdated, !isPrivate);
  };
  Send(allianceController, "UpdateAllianceInfo", Change(allianceId, "isPrivate", isPrivate), {this, replied},
       {this, refused});
}

void AllianceController::ChangeAllianceEmblem(const AllianceEmblemData& emblem,
                                              const std::string& allianceId) {
  const std::string image = emblem.GetEmblemImage(AllianceEmblemIconType::Symbol);
  const auto replied = [image](const Json::Value&) {
    App().GetEventManager().QueueEvent(OnAllianceEmblemUpdated, image);
  };
  Send(allianceController, "UpdateAllianceInfo", Change(allianceId, "emblem", emblem.ConvertToJson()),
       {this, replied});
}

void AllianceController::GetAllianceHubInfo() {
  const auto replied = [](const Json::Value& reply) {
    App().GetEventManager().QueueEvent(OnGetAllianceHubInfo, reply);
  };
  Get(allianceController, "GetAllianceHubInfo", {}, {this, replied});
}

void AllianceController::SetJustJoinedAllianceFlag() {
  const auto seen = [this](const Json::Value&) { _allianceCacheProfile.JustJoinedAllianceFlagSeen(); };
  Send(allianceController, "SetJustJoinedAllianceSeenFlag", {}, {this, seen}, {});
}

void AllianceController::SetJustRejectedbyAllianceFlag() {
  const auto seen = [this](const Json::Value&) { _allianceCacheProfile.JustRejectedByAllianceFlagSeen(); };
  Send(allianceController, "SetJustRejectedAllianceSeenFlag", {}, {this, seen}, {});
}

std::string TrackingManager::AllianceOfPlayer() const {
  const AllianceCacheProfile& alliance = _app->GetAllianceController().GetAllianceCacheProfile();
  return alliance.IsInAlliance() ? alliance.AllianceID() : "";
}
