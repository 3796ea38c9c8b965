#pragma once

#include "game/alliance/AllianceRecords.h"
#include "game/alliance/BaseAllianceHUB.h"

class Grid;
class Label;
class ScrollView;
class Sprite;

// A member, with what the player may do to them.
class AllianceMemberEntryHub final : public Component, public IEventListener {
 public:
  static void Describe(Type<AllianceMemberEntryHub>& type);

  void Setup(const AllianceMemberData& member, AllianceRank viewersRank, const std::string& alliance);
  const std::string& GetEntryId() const { return data.userId; }
  void OnPromoteDemote();
  void OnLeaderTransfer();
  void OnRemove();
  void InspectPlayer();

  bool HandleEvent(const IEvent& event) override;

 private:
  void Refresh();

  Ref<Label> rank, points, lastPlayed, memberName, memberLevel;
  Ref<Sprite> bg, promoteDemoteIcon;
  Ref<Widget> memberHeroPicker;
  Ref<Object> promoteDemote, transfer, remove;

  AllianceRank userRank = AllianceRank::Member;  // of who looks at it
  std::string allianceId;
  AllianceMemberData data;
};

// Everybody in the player's alliance, the leader first.
class AllianceMemberHub final : public BaseAllianceHUB::AllianceViewElement {
 public:
  static void Describe(Type<AllianceMemberHub>& type);

  void Setup(const Json::Value& data) override;
  bool HandleEvent(const IEvent& event) override;

 private:
  void OnGetMembershipInfo(std::vector<AllianceMemberData> members);
  void OnRemoveMember(const std::string& entryId);

  Ref<ScrollView> scrollView;
  Ref<Grid> elementGrid;
  Ref<Label> memberCount;

  std::vector<Ref<AllianceMemberEntryHub>> allianceMemberEntryList;
  AllianceRank userRank = AllianceRank::Member;
  std::string userId, allianceId;
};
