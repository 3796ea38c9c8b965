#pragma once

#include "game/alliance/AllianceCacheProfile.h"
#include "game/cellar/Listening.h"

class OstrelApp;

// Sends the requests about alliances and their members. Replies are passed on as events. A refusal opens a
// pop-up, and nothing has changed.
class AllianceController : public Tracked {
 public:
  static constexpr EventName<std::vector<AllianceMemberData>> OnReturnMembershipInfo{
      "OnReturnMembershipInfo"};
  // With the member's id.
  static constexpr EventName<std::string> OnRemoveMember{"OnRemoveMember"};
  static constexpr EventName<std::string> OnTransferMembership{"OnTransferMembership"};
  static constexpr EventName<std::string> OnPromoteMember{"OnPromoteMember"};
  static constexpr EventName<std::string> OnDemoteMember{"OnDemoteMember"};

  static constexpr EventName<> OnLeaveAlliance{"OnLeaveAlliance"};
  static constexpr EventName<AllianceInfoData> OnGetUserAllianceInfo{"OnGetAllianceUserInfo"};
  static constexpr EventName<AllianceInfoData> OnAllianceInfoSuccessAction{"OnAllianceInfoSuccess"};
  static constexpr EventName<AllianceUserData> AllianceCreatedEventName{"AllianceCreated"};
  static constexpr EventName<AllianceCreateFailData> AllianceCreateFailEventName{"AllianceCreateFail"};
  static constexpr EventName<Json::Value> OnGetAllianceHubInfo{"OnGetAllianceHubInfo"};

  // With the value that is valid now, whether the change was accepted or not.
  static constexpr EventName<std::string> OnAllianceDescriptionChanged{"OnAllianceDescriptionChanged"};
  static constexpr EventName<std::string> OnAllianceNoticeChanged{"OnAllianceNoticeChanged"};
  static constexpr EventName<bool> OnAlliancePrivacyUpdated{"OnAlliancePrivacyUpdated"};
  static constexpr EventName<std::string> OnAllianceEmblemUpdated{"OnAllianceEmblemUpdated"};

  using OnReply = Action<const Json::Value&>;

  void Setup(OstrelApp& app);
  AllianceCacheProfile& GetAllianceCacheProfile() { return _allianceCacheProfile; }

  // --- members
  void GetMembershipInfo(const std::string& allianceId);
  // The cache keeps the reply if it is about the player. The callback also runs after a refusal.
  void GetUserData(const std::string& userId, OnReply callback);
  void LeaveAlliance(const std::string& allianceId);
  void TransferLeadership(const std::string& allianceId, const std::string& memberId);
  void PromoteMember(const std::string& allianceId, const std::string& memberId);
  void DemoteMember(const std::string& allianceId, const std::string& memberId);
  void RemoveMember(const std::string& allianceId, const std::string& memberId);

  // --- the alliance
  void GetUserAllianceInfo(const std::string& userId);
  void GetAllianceInfo(const std::string& allianceId);
  void CreateAlliance(const AllianceEmblemData& emblem, const std::string& name,
                      const std::string& description, bool isPrivate);
  void DeleteAlliance(const std::string& allianceId);
  void ChangeAllianceDescription(const std::string& description, const std::string& allianceId);
  void ChangeAllianceNotice(const std::string& notice, const std::string& allianceId);
  void ChangeAlliancePrivacy(bool isPrivate, const std::string& allianceId);
  void ChangeAllianceEmblem(const AllianceEmblemData& emblem, const std::string& allianceId);
  void GetAllianceHubInfo();
  void SetJustJoinedAllianceFlag();
  void SetJustRejectedbyAllianceFlag();

 private:
  static void ShowError(const Json::Value& reply);
  void Send(const char* controller, const char* action, const Json::Value& body, OnReply success,
            OnReply failure = &AllianceController::ShowError);
  void Get(const char* controller, const char* action, const Json::Value& body, const OnReply& success);
  void HasLeft(const std::string& allianceId);
  void ChangeMember(const char* action, EventName<std::string> changed, const std::string& allianceId,
                    const std::string& memberId);
  void ChangeText(const char* member, const std::string& text, const std::string& allianceId);

  AllianceCacheProfile _allianceCacheProfile;
  Listening _heard;
};
