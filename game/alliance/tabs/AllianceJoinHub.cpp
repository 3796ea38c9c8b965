#include "game/alliance/tabs/AllianceJoinHub.h"

#include "engine/base/Utf8.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/TextInput.h"
#include "game/alliance/AllianceScreens.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/AllianceConfigManager.h"
#include "game/ui/kit/icons/HelpersIcons.h"
#include "json/Text.h"

static const Json::Registered<AllianceJoinHub> registered;
static const Json::Registered<AllianceJoinEntryHub> registeredEntry;

using namespace AllianceScreens;

namespace {

using Entries = AllianceJoinController::Entries;

void RemoveThose(const Entries& shown, Entries& list) {
  std::erase_if(list, [&](const AllianceJoinController::Entry& entry) {
    return std::ranges::any_of(
        shown, [&](const auto& other) { return other->allianceInfo.id == entry->allianceInfo.id; });
  });
}

}  // namespace

// --- an alliance

void AllianceJoinEntryHub::Describe(::Type<AllianceJoinEntryHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(AllianceJoinEntryHub, allianceName, description, leaderInfo, allianceEmblem, joinButton,
              cancelButton);
  type.Operation("OnButton", &AllianceJoinEntryHub::OnButton);
  type.Operation("InspectPlayer", &AllianceJoinEntryHub::InspectPlayer);
}

void AllianceJoinEntryHub::Setup(AllianceJoinController::Entry data, const std::string& analyticOrigin) {
  const AllianceConfigManager& config = App().GetAllianceConfigManager();
  _searchData = std::move(data);
  const AllianceInfoData& alliance = _searchData->allianceInfo;
  const std::string size =
      std::to_string(_searchData->numMembers) + "/" + std::to_string(config.allianceMaximumMembers);
  allianceName->SetText(KeptApart(alliance.name) + " (" + size + ")" +
                        (alliance.isPrivate ? " - " + T("tf_private") : ""));
  const AllianceUserData& leader = _searchData->leaderInfo;
  leaderInfo->SetText(KeptApart(Shortened(leader.name, config.allianceLeaderJoinDisplayLength)) + ", " +
                      T("tf_level_short") + std::to_string(leader.level));
  description->SetText(alliance.description);
  if (alliance.emblem) Helpers::CreateEmblemUIElement(*allianceEmblem, *alliance.emblem);

  _analyticOrigin = analyticOrigin;
  joinButton->SetActive(!analyticOrigin.empty());
  cancelButton->SetActive(analyticOrigin.empty());
  if (!analyticOrigin.empty()) _searchData->analyticOrigin = analyticOrigin;
}

void AllianceJoinEntryHub::OnButton() {
  const std::string id = _searchData->allianceInfo.id;
  _searchData->analyticPending = _analyticOrigin.empty();
  _analyticOrigin.empty() ? App().GetAllianceJoinController().CancelRequest(id)
                          : App().GetAllianceJoinController().MakeRequest(id);
}

void AllianceJoinEntryHub::InspectPlayer() {
  Inspect(*this, _searchData->leaderInfo.userId, _searchData->leaderInfo.name, "alliance_join_inspect");
}

// --- the tab

void AllianceJoinHub::Describe(Type<AllianceJoinHub>& type) {
  type.Base<AllianceViewElement>();
  JSON_FIELDS(AllianceJoinHub, scrollView, elementGrid, resultsLabel, noResultsLabel, suggestedLabel,
              pendingLabel, searchInput);
  type.Operation("OnSearch", &AllianceJoinHub::OnSearch);
  type.Operation("OnRefreshList", &AllianceJoinHub::OnRefreshList);
  type.Operation("InfoButton", &AllianceJoinHub::InfoButton);
}

void AllianceJoinHub::Setup(const Json::Value& data) {
  _data = data;
  searchInput->SetDefaultText(T("tf_search_alliance"));
  searchInput->SetValue(_data["search"].Text());
  RefreshListEntries();
  using Answers = AllianceJoinController;
  const auto found = [this] {
    _hasSearched = true;
    RefreshListEntries();
  };
  const auto suggested = [this] {
    _data.SetItem("hasSuggestions", true);
    RefreshListEntries();
  };
  EventManager& events = App().GetEventManager();
  _heard.On(events, Answers::OnSearchCallback, {this, found});
  _heard.On(events, Answers::OnGetRecommendations, {this, suggested});
  _heard.OnAny(events,
               {Answers::OnGetRequestData.name, Answers::OnMakeRequest.name, Answers::OnCancelRequest.name},
               {this, &AllianceJoinHub::RefreshListEntries});
  if (!_data.Has("hasSuggestions")) OnRefreshList();
}

void AllianceJoinHub::OnRefreshList() {
  App().GetAllianceJoinController().GetRecommendations(
      App().GetAllianceConfigManager().allianceJoinRecommendations);
}

void AllianceJoinHub::OnSearch() {
  constexpr int32_t shortest = 3;
  const std::string text = searchInput->Value();
  if (Json::CountCharacters(text) < shortest)
    return Notice("tf_invalid_search_entry_title", T("tf_invalid_search_entry_description"), "");
  _data.SetItem("search", text);
  App().GetAllianceJoinController().Search(text);
}

void AllianceJoinHub::InfoButton() {
  Notice("tf_alliance_join_info_title", T("tf_alliance_join_info_desc"), "");
}

// First the alliance that the player has asked, then the search results, then suggestions; each only once.
void AllianceJoinHub::RefreshListEntries() {
  for (const Ref<AllianceJoinEntryHub>& row : elementGrid->Owner().GetAllInTree<AllianceJoinEntryHub>())
    Object::Destroy(Ref<Object>(&row->Owner()));
  const AllianceJoinController& lists = App().GetAllianceJoinController();
  const bool isUpToDate = _data.Has("hasSuggestions");
  Entries asked, found = lists.GetSearchList(), suggested;
  if (isUpToDate && lists.GetRequest()) asked.push_back(lists.GetRequest());
  if (isUpToDate) suggested = lists.GetRecommendedList();
  SetShown(noResultsLabel, _hasSearched && found.empty());
  RemoveThose(asked, found);
  RemoveThose(asked, suggested);
  RemoveThose(found, suggested);

  AddSection(pendingLabel, asked, "");
  AddSection(resultsLabel, found, "Search_");
  AddSection(suggestedLabel, suggested, "Suggested_");
  elementGrid->Reposition();
  scrollView->ShowStart();
}

void AllianceJoinHub::AddSection(const Ref<Label>& header, const Entries& entries,
                                 const std::string& origin) {
  const int32_t last = elementGrid->Owner().ChildCount() - 1;
  header->Owner().SetIndex(last);
  SetShown(header, !entries.empty());
  if (header == resultsLabel) noResultsLabel->Owner().SetIndex(last);
  for (size_t i = 0; i < entries.size(); ++i) {
    AddRow<AllianceJoinEntryHub>("AllianceJoinEntryUI", elementGrid)
        ->Setup(entries[i], origin.empty() ? "" : origin + std::to_string(i));
  }
}
