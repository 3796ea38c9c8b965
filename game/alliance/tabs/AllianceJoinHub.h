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
  void Setup(AllianceJoinController::Entry data, const std::string& analyticOrigin);
  void OnButton();
  void InspectPlayer();

 private:
  Ref<Label> allianceName, description, leaderInfo;
  Ref<Widget> allianceEmblem;
  Ref<Object> joinButton, cancelButton;

  AllianceJoinController::Entry _searchData;
  std::string _analyticOrigin;
};

// Finds an alliance by its name, or among a few that are suggested. The lists are the controller's, and stay
// as they are for who looks at something and comes back.
class AllianceJoinHub final : public BaseAllianceHUB::AllianceViewElement {
 public:
  static void Describe(Type<AllianceJoinHub>& type);

  void OnSearch();
  void OnRefreshList();
  void InfoButton();

  void Setup(const Json::Value& data) override;

 private:
  using Entries = AllianceJoinController::Entries;
  void RefreshListEntries();
  void AddSection(const Ref<Label>& header, const Entries& entries, const std::string& origin);

  Ref<ScrollView> scrollView;
  Ref<Table> elementGrid;
  Ref<Label> resultsLabel, noResultsLabel, suggestedLabel, pendingLabel;
  Ref<TextInput> searchInput;

  Json::Value _data;  // "hasSuggestions", once they have come
  bool _hasSearched = false;
};
