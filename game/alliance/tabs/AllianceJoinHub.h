#pragma once

#include "game/alliance/AllianceJoinController.h"
#include "game/alliance/BaseAllianceHUB.h"

class Label;
class ScrollView;
class Table;
class TextInput;

// An alliance that the player can ask to join, or has already asked.
class AllianceJoinEntryHub final : public Component {
 public:
  static void Describe(Type<AllianceJoinEntryHub>& type);

  // An empty origin means that this is the player's pending request.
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

// Finds alliances by name, and suggests some. The controller keeps both lists, so they are unchanged when the
// player looks at something else and comes back.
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

  Json::Value _data;  // has "hasSuggestions" once they are loaded
  bool _hasSearched = false;
};
