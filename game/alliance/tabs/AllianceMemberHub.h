#pragma once

#include "game/alliance/AllianceRecords.h"
#include "game/alliance/BaseAllianceHUB.h"

class Grid;
class Label;
class ScrollView;
class Sprite;

// A member of the alliance, with buttons for what the player may do.
class AllianceMemberEntryHub final : public Component {
 public:
  static void Describe(Type<AllianceMemberEntryHub>& type);

  void Setup(const AllianceMemberData& member, AllianceRank viewersRank, const std::string& alliance);
  const std::string& GetEntryId() const { return data.userId; }
  void OnPromoteDemote();
  void OnLeaderTransfer();
  void OnRemove();
  void InspectPlayer();

 private:
  void Refresh();
  void OnRankChange(const std::string& memberId, AllianceRank now);

  Ref<Label> rank, points, lastPlayed, memberName, memberLevel;
  Ref<Sprite> bg, promoteDemoteIcon;
  Ref<Widget> memberHeroPicker;
  Ref<Object> promoteDemote, transfer, remove;

  AllianceRank userRank = AllianceRank::Member;  // the player's own rank
  std::string allianceId;
  AllianceMemberData data;
  Listening _heard;
};

// The members of the player's alliance, with the leader first.
class AllianceMemberHub final : public BaseAllianceHUB::AllianceViewElement {
 public:
  static void Describe(Type<AllianceMemberHub>& type);

  void Setup(const Json::Value& data) override;

 private:
  void AskForMembers();
  void OnGetMembershipInfo(std::vector<AllianceMemberData> members);
  void OnRemoveMember(const std::string& entryId);

  Ref<ScrollView> scrollView;
  Ref<Grid> elementGrid;
  Ref<Label> memberCount;

  std::vector<Ref<AllianceMemberEntryHub>> allianceMemberEntryList;
  AllianceRank userRank = AllianceRank::Member;
  std::string userId, allianceId;
};
