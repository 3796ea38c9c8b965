#pragma once

#include "game/alliance/AllianceJoinController.h"
#include "game/alliance/BaseAllianceHUB.h"

class Label;
class ScrollView;
class Table;
class TextInput;

// An alliance that the player may ask to join, or has asked.
class AllianceJoinEntryHub final : public Component {
 public:
  static void Describe(Type<AllianceJoinEntryHub>& type);

  // Without an origin it is the request that is pending.
  void Setup(AllianceJoinController::Entry data, const std::string& requestAllianceId,
             const std::string& analyticOrigin);
  void OnButton();
  void InspectPlayer();

 private:
  JSON_MEMBER_ENUM(Type, Join, Cancel);

  Ref<Label> allianceName, description, leaderInfo;
  Ref<Widget> allianceEmblem;
  Ref<Object> joinButton, cancelButton;

  Type _type = Type::Join;
  AllianceJoinController::Entry _searchData;
  std::string _analyticOrigin;
};

// Finds an alliance by its name, or among a few that are suggested.
class AllianceJoinHub final : public BaseAllianceHUB::AllianceViewElement {
 public:
  static void Describe(Type<AllianceJoinHub>& type);

  void OnSearch();
  void OnRefreshList();
  void InfoButton();

  void Setup(const Json::Value& data) override;
  bool HandleEvent(const IEvent& event) override;

 private:
  using Entry = AllianceJoinController::Entry;
  using Entries = AllianceJoinController::Entries;
  void RefreshListEntries();
  void AddSection(const Ref<Label>& header, const Entries& entries, const std::string& origin);

  Ref<ScrollView> scrollView;
  Ref<Table> elementGrid;
  Ref<Label> resultsLabel, noResultsLabel, suggestedLabel, pendingLabel;
  Ref<TextInput> searchInput;

  Entries _found, _recommended;
  Entry _request;
  bool _hasSearched = false;
};
