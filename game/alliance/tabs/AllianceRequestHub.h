#pragma once

#include "game/alliance/AllianceRecords.h"
#include "game/alliance/BaseAllianceHUB.h"

class Grid;
class Label;
class ScrollView;

// A player who asks to join the alliance.
class AllianceRequestEntryHub final : public Component {
 public:
  static constexpr EventName<std::string> AcceptRequest{"AcceptRequest"};
  static constexpr EventName<std::string> IgnoreRequest{"IgnoreRequest"};
  static void Describe(Type<AllianceRequestEntryHub>& type);

  void Setup(const AllianceUserData& user);
  const std::string& GetUserId() const { return userData.userId; }
  void OnAcceptButton();
  void OnIgnoreButton();
  void InspectPlayer();

 private:
  Ref<Widget> memberHeroPicker;
  Ref<Label> memberName, memberLevel;
  AllianceUserData userData;
};

// The requests to join the alliance, for its officers.
class AllianceRequestHub final : public BaseAllianceHUB::AllianceViewElement {
 public:
  static void Describe(Type<AllianceRequestHub>& type);

  void Setup(const Json::Value& data) override;

 private:
  void OnCounted(int32_t requests);
  void OnTabTapped(BaseAllianceHUB::AllianceTabType tab);
  void AskForRequests();
  bool IsMeant() const;
  void Accept(const std::string& userId);
  void Ignore(const std::string& userId);
  void OnAccepted(const std::string& userId);
  void OnFailure(const std::string& reason);
  void ProcessRequestList(const std::vector<AllianceUserData>& users);
  void RemoveEntry(const std::string& userId);
  void SetMemberCount(int32_t count);
  void ShowEntries();

  Ref<ScrollView> scrollView;
  Ref<Grid> elementGrid;
  Ref<Label> noRequestLabel, memberCount;

  std::string _allianceId;
  std::vector<Ref<AllianceRequestEntryHub>> requestEntryList;
  int32_t currentMemberCount = 0;
  bool _isListed = false;
  double _closedUpAt = 0;
};
