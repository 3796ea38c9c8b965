#pragma once

#include "game/alliance/AllianceRecords.h"
#include "game/alliance/BaseAllianceHUB.h"

class Label;
class SmartUITexture;
class TextInput;
class Toggle;

// What the player's alliance is. Its leader can change that; everybody can leave.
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
  bool HandleEvent(const IEvent& event) override;

 private:
  void OnGetAllianceInfo(const AllianceInfoData& info);
  void ShowPrivacy();
  void SetEmblem(const std::string& emblemName);
  void OnLeaveAlliance();
  void OnGetMemberShipCallBack(size_t members);
  void OnLeaveAllianceCallBack();

  Ref<Object> EditEmblemButton, NoticeForOwners, DescriptionForOwners, SaveDescription, SaveNotice;
  Ref<SmartUITexture> EmblemTexture;
  Ref<TextInput> AllianceDescriptionInputText, AllianceNoticeInputText;
  Ref<Toggle> AlliancePrivacy;
  Ref<Label> AllianceDescriptionCharacterLimit, AllianceNoticeCharacterLimit, OwnerUserName,
      AllianceMembersCount, AllianceName, PrivacyTextForMembers;

  bool isOwner = false;
  bool getMembershipInfo = false;  // to see whether the owner may leave
  AllianceInfoData currentAllianceInfo;
};
