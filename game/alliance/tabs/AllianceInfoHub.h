#pragma once

#include "game/alliance/AllianceRecords.h"
#include "game/alliance/BaseAllianceHUB.h"

class BadgeBehaviour;
class Label;
class SmartUITexture;
class TextInput;
class Toggle;

// The player's alliance. Its leader can change the texts and settings here, and everybody can leave.
class AllianceInfoHub final : public BaseAllianceHUB::AllianceViewElement {
 public:
  static void Describe(Type<AllianceInfoHub>& type);

  void OnChangePrivacy();
  void OnChangeDescription();
  void OnChangeNotice();
  void OnSaveDescription();
  void OnSaveNotice();
  void OnEmblemPickerClick();
  void OnGoToMissionClicked();
  void OnLeaveAllianceClicked();

  void Setup(const Json::Value& data) override;

 private:
  void OnGetAllianceInfo(const AllianceInfoData& info);
  void ShowDescription(const std::string& text);
  void ShowNotice(const std::string& text);
  void ShowPrivacy(bool isPrivate);
  void SetEmblem(const std::string& emblemName);
  void OnLeaveAlliance();
  void OnGetMemberShipCallBack(const std::vector<AllianceMemberData>& members);
  void OnLeaveAllianceCallBack();

  Ref<Object> EditEmblemButton, NoticeForOwners, DescriptionForOwners, SaveDescription, SaveNotice;
  Ref<SmartUITexture> EmblemTexture;
  Ref<TextInput> AllianceDescriptionInputText, AllianceNoticeInputText;
  Ref<Toggle> AlliancePrivacy;
  Ref<Label> AllianceDescriptionCharacterLimit, AllianceNoticeCharacterLimit, OwnerUserName,
      AllianceMembersCount, AllianceName, PrivacyTextForMembers, PrivacyTextForOwner;
  Ref<BadgeBehaviour> missionsBadge;

  Color initialPrivacyTextColor;  // of the owner's text; a private alliance has a white one
  bool isOwner = false;
  bool getMembershipInfo = false;  // to see whether the owner may leave
  AllianceInfoData currentAllianceInfo;
};
