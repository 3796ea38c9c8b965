#include "game/arena/PvpHub.h"

#include "engine/services/CrashReporter.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ProgressBar.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Sprite.h"
#include "game/analytics/TrackingManager.h"
#include "game/arena/PvpInfoPopupHub.h"
#include "game/arena/PvpLogsElementHub.h"
#include "game/arena/PvpMatchesElementHub.h"
#include "game/arena/PvpRewardsElementHub.h"
#include "game/arena/PvpTopElementHub.h"
#include "game/arena/PvpUIController.h"
#include "game/battle/results/RewardsV2UIController.h"
#include "game/campaign/CampaignManager.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/HelpersLookups.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/KnownIds.h"
#include "game/data/records/ArenaPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/PvPEventDataPrototype.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/events/EventSelectionMenuUIController.h"
#include "game/hub/SkyholmDoor.h"
#include "game/net/session/NetworkManager.h"
#include "game/profile/Profile.h"
#include "game/tutorial/FTUEManager.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/Screens.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/framework/tendrils/TendrilManager.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/icons/HelpersIcons.h"
#include "game/ui/kit/icons/SmartUITexture.h"
#include "game/ui/kit/widgets/TabRow.h"
#include "game/ui/kit/widgets/UITopBarHub.h"
#include "json/Converter.h"

static const Json::Registered<PvpHub> registered;

namespace {

PvPMatchManager& Manager() {
  return App().GetProfile().PvPMatchManager();
}

PvpUIController& Arena() {
  return App().GetPvpUIController();
}

std::string PictureOf(const std::string& eventId) {
  const auto battle = Helpers::GetFirstScriptedBattleProtoFromPvpEventId(eventId);
  const auto arena = battle ? App().GetProtoDB().GetPrototype<ArenaPrototype>(battle->Arena) : nullptr;
  return arena ? arena->ScreenshotAsset : AssetId();
}

std::string TitleOf(const std::string& eventId) {
  const auto event = App().GetProtoDB().GetPrototype<PvPEventDataPrototype>(eventId);
  return T("tf_mappvp_topbar_title_" + (event ? event->ArenaTypeAsString() : ""));
}

std::optional<ScheduledEvent> OccurrenceOf(const std::string& eventId) {
  const auto event = App().GetProtoDB().GetPrototype<PvPEventDataPrototype>(eventId);
  if (!event) return std::nullopt;
  return App().GetCampaignManager().ScheduleManager().GetScheduledEventForCampaignId(
      ServerTime::Now, event->campaignId, CampaignType::PvP, CampaignSubType::PvP);
}

// The present cycle of the rolling leaderboard, by the server's clock.
std::optional<int64_t> CurrentCycle() {
  const auto& boards = App().GetProgressionDataManager().RollingLeaderboardData().GetEntries();
  if (boards.empty() || boards.front().CycleLength <= 0) return std::nullopt;
  return (App().GetNetworkManager().CurrentServerTimeUtc() - boards.front().StartDate) /
         boards.front().CycleLength;
}

}  // namespace

void PvpHub::Describe(Type<PvpHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(PvpHub, backdrop, tabs, pvpElementGrid, matchesTemplate, logTemplate, topTemplate,
              rewardTemplate, scrollView, refreshButton, collectButton, storeButton);
  JSON_FIELDS(PvpHub, yourRankContainer, yourRankNumber, yourRankIcon, rewardTimeLeft, winStreakLabel,
              winStreak, norevenge, hint, winStreakBar, winStreakReward);
  type.Operation("InformationButtonClicked", &PvpHub::InformationButtonClicked);
  type.Operation("OnStoreClicked", &PvpHub::OnStoreClicked);
  type.Operation("RefreshMatches", &PvpHub::RefreshMatches);
  type.Operation("CollectAllMatchesWon", &PvpHub::CollectAllMatchesWon);
}

void PvpHub::Show(const std::string& pvpId, PvpTabType tab) {
  TrackingManager::Current().TrackUINavigationEntered("game", "pvp");
  Screens::Open(UIKey, UILayerEnums::StorePopupLayer,
                {{"tabType", std::string(Json::NameOf(tab))}, {"pvpId", pvpId}});
}

// --- opening and closing

void PvpHub::OnEnter(int32_t, const std::any& param) {
  Listen();
  const Json::Value* args = Parameter::Read<Json::Value>(param);
  _args = args && args->IsObject() ? *args : Json::Value::Object();
  _pvpEventId = _args["pvpId"].Text();
  if (_pvpEventId.empty()) _pvpEventId = KnownIds::Current().weeklyTournament;

  const std::string picture = PictureOf(_pvpEventId);
  SetShown(backdrop, !picture.empty());
  backdrop->SetTextureName(picture);
  const auto onTab = [this](int32_t tab) {
    if (tab != static_cast<int32_t>(_currentTab))
      SelectTab(std::string(Json::NameOf(static_cast<PvpTabType>(tab))));
  };
  tabs->Setup(static_cast<int32_t>(tabs->buttons.size()), {this, onTab});
  ShowPartsOf(PvpTabType::Logs);  // the tab with the fewest parts, until data arrive

  PvPMatchManager& manager = Manager();
  if (!manager.HasLoadedData() || manager.CurrentEventId() != _pvpEventId ||
      !App().GetProfile().ProfileData().HasSeen(PvPMatchManager::PvpFlagFirstTime)) {
    manager.SetEventId(_pvpEventId);
  }
  ShowTopBar();  // the player can go back even if the server refuses or does not reply
  if (manager.EventData()) return Begin();
  manager.GetUserPvpDataFromServer({this, [this](const Json::Value&) { Begin(); }});
}

void PvpHub::Begin() {
  _schedule = OccurrenceOf(_pvpEventId);
  _isReady = true;
  if (IsOver()) return;  // the next frame tells the player
  Manager().GetMatchData();
  SelectTab(_args["tabType"].IsEmpty() ? "Matches" : _args["tabType"].Text());
}

void PvpHub::ShowTopBar() {
  std::vector<std::string> currencies = {Currency::VictoryPoints, Currency::Tempus, Currency::PvP};
  if (Helpers::UseNewPvpCost()) {
    for (const Currency& cost : App().GetProfile().GetStartBattleCost(true)) currencies.push_back(cost.Type);
  } else {
    currencies.emplace_back(Currency::Stamina);
  }
  _topBar = UITopBarHub::Show(
      *this, {.name = TitleOf(_pvpEventId), .currencies = currencies, .onBack = {this, &PvpHub::OnBack}});
}

void PvpHub::OnExit(int32_t) {
  if (OstrelApp::Instance()) ClearElements();
}

// Leads to the menu of the tournaments, even if the player did not come from there.
void PvpHub::OnBack() {
  using Menu = EventSelectionMenuUIController;
  UIManager& ui = App().GetUIManager();
  if (ui.GetTendrilManager().ExistUIElementWithPrefabId(Menu::UIKey)) return Screens::Leave(UIKey);
  const auto openMenu = [&ui] {
    ui.HandleUiUrl(Menu::CreateUiUri(CampaignType::PvP, CampaignSubType::PvP), {});
  };
  ui.Leave(UIKey, nullptr, Action<>(openMenu));
}

void PvpHub::Listen() {
  EventManager& events = App().GetEventManager();
  const auto onLog = [this] {
    if (_currentTab == PvpTabType::Logs) SetupLogs();
  };
  const auto note = [](const IEvent& event) {
    CrashReporter::SetKey("PvpHub.HandleEvent.evtName", event.GetName());
  };
  _heard.OnAny(events,
               {PvPMatchManager::UpdateListMatchesName.name, PvPMatchManager::UpdateBattleLog.name,
                PvPMatchManager::ShowPvPInfoCardEvent.name, CheckPVPInspectFTUEEvent.name},
               {this, note});
  _heard.On(events, PvPMatchManager::UpdateListMatchesName, {this, &PvpHub::OnMatches});
  _heard.On(events, PvPMatchManager::UpdateBattleLog, {this, onLog});
  _heard.On(events, PvPMatchManager::ShowPvPInfoCardEvent, {this, &PvpInfoPopupHub::Show});
  _heard.On(events, CheckPVPInspectFTUEEvent, {this, &PvpHub::OfferInspectStep});
}

void PvpHub::OnMatches(const Json::Value& reply) {
  if (_topBar) _topBar->ForceUpdateCurrencyViews(Currency::VictoryPoints);
  SetupCurrentTab();
  // Without the rewards, the rows will be made again, and the tutorial must wait for the new ones.
  if (Arena().GetFirstCompletionReward() &&
      App().GetProfile().ProfileData().HasSeen(PvPMatchManager::PvpFlagFirstTime))
    OfferInspectStep();
  if (!Arena().GetMatchesList().empty()) ShowRewards(reply);
}

bool PvpHub::IsOver() const {
  return !_schedule || _schedule->GetTimeUntilEnd(ServerTime::Now) <= 0;
}

void PvpHub::OnFrame() {
  if (!_isReady) return;
  if (IsOver()) return SayThatItIsOver();
  if (rewardTimeLeft->On()) {
    rewardTimeLeft->SetText(T("arena_time_left", {{"time", PvpUIController::GetLeaderboardTimeLeft(App())}}));
  }
  const std::optional<int64_t> cycle = CurrentCycle();
  if (std::exchange(_cycle, cycle).value_or(cycle.value_or(0)) == cycle.value_or(0)) return;
  Manager().GetTop100();
  RefreshRewards();
}

void PvpHub::SayThatItIsOver() {
  _isReady = false;
  Helpers::QueueBasicPopup(T("tf_pvp_event_over_title"), T("tf_pvp_event_over_description"), "",
                           {this, &PvpHub::OnBack});
}

// --- tabs

void PvpHub::SelectTab(const std::string& tabType) {
  if (tabType.empty() || !_isReady) return;
  const std::optional<int32_t> known = EnumTableOf(PvpTabType()).Find(tabType);
  if (!known) LoggingManager::LogWarning("The arena has no tab " + tabType);
  _currentTab = static_cast<PvpTabType>(known.value_or(0));
  _args.SetItem("tabType", Json::NameOf(_currentTab));
  tabs->Select(static_cast<int32_t>(_currentTab));

  ClearElements();  // otherwise, the last tab's rows would stay after a refusal
  ShowPartsOf(_currentTab);
  switch (_currentTab) {
    case PvpTabType::Matches:
      RefreshRewards();
      return SetupMatches();
    case PvpTabType::Logs:
      return Manager().GetBattleLog();
    case PvpTabType::Top:
      return Manager().GetTop100();
    case PvpTabType::Rewards:
      return RefreshRewards();
  }
}

void PvpHub::SetupCurrentTab() {
  switch (_currentTab) {
    case PvpTabType::Matches:
      return SetupMatches();
    case PvpTabType::Logs:
      return SetupLogs();
    case PvpTabType::Top:
      return SetupLeaderboardRanks();
    case PvpTabType::Rewards:
      return SetupRewards();
  }
}

void PvpHub::ShowPartsOf(PvpTabType tab) {
  const bool isMatches = tab == PvpTabType::Matches, isRewards = tab == PvpTabType::Rewards;
  SetShown(yourRankContainer, tab == PvpTabType::Top);
  for (const Ref<Component>& part : std::initializer_list<Ref<Component>>{
           refreshButton, winStreak, winStreakLabel, winStreakBar, winStreakReward})
    SetShown(part, isMatches);
  SetShown(collectButton, false);
  SetShown(storeButton, isRewards);
  SetShown(rewardTimeLeft, isRewards);
  SetShown(norevenge, false);
  hint->SetText(T("arena_hint_" + std::string(Json::NameOf(tab))));
}

void PvpHub::ClearElements() {
  _filling.Stop();
  FrameworkHelpers::ClearChildrenUnderRootObject(pvpElementGrid->Owner());
}

template <class Row, class Record>
void PvpHub::AddRow(const Ref<Row>& rowTemplate, const Record& record) {
  const Ref<Object> copy = Object::Copy(rowTemplate->Owner(), &pvpElementGrid->Owner());
  copy->SetActive(true);
  copy->template Get<Row>()->Setup(record);
}

void PvpHub::Arrange() {
  pvpElementGrid->Reposition();
  scrollView->ShowStart();
}

// --- opponents

void PvpHub::SetupMatches() {
  ShowPartsOf(PvpTabType::Matches);
  const std::vector<PvPMatchManager::Entry> matches = Arena().GetMatchesList();
  ClearElements();
  for (const PvPMatchManager::Entry& match : matches) AddRow(matchesTemplate, match);
  Arrange();

  const auto won =
      static_cast<int32_t>(std::ranges::count_if(matches, &PvPMatchManager::PvPMatchEntry::cleared));
  SetupStreak(won, static_cast<int32_t>(matches.size()));
  if (Arena().GetFirstCompletionReward()) {
    SetupStreakReward();
  } else if (!matches.empty() && !_hasAskedForRewards) {
    RefreshRewards();
  }
}

void PvpHub::SetupStreak(int32_t won, int32_t total) {
  const bool isAllWon = total > 0 && won == total;
  winStreakLabel->SetText(T("tf_pvp_winstreak_label"));
  winStreak->SetText(T("tf_pvp_winstreak", {{"win", std::to_string(won)}, {"total", std::to_string(total)}}));
  winStreakBar->SetValue(total > 0 ? static_cast<float>(won) / static_cast<float>(total) : 0);
  SetShown(winStreakBar, !isAllWon);
  SetShown(collectButton, isAllWon);
  SetShown(refreshButton, !isAllWon);  // also for an empty list: the first request may have failed
  if (isAllWon) return;
  refreshButton->UpdateCurrency(Arena().GetRefreshCost(), T("tf_pvp_refresh"), "", "",
                                {.showInvalidClickMessage = false, .currencyPrompt = true});
  refreshButton->Owner().Get<UIButton>()->onClick.Set({this, &PvpHub::AskBeforeRefresh});
}

// When the player has agreed, the button checks the price, and then does what the layout says.
void PvpHub::AskBeforeRefresh() {
  if (Arena().GetMatchesList().empty())
    return Manager().GetMatchData();  // an empty list is replaced for free
  const auto goOn = [this](PopupBehaviour& popup) {
    popup.Close();
    refreshButton->ClickHandler();
  };
  Helpers::QueueConfirmPopup({.title = T("tf_pvp_loosestreak_title"),
                              .body = T("tf_pvp_loosestreak_des"),
                              .okButton = T("tf_continue"),
                              .onOk = {this, goOn},
                              .cancelButton = T("tf_cancel"),
                              .onCancel = &PopupManager::ClosePopup,
                              .hasXButton = false,
                              .importance = PopupImportance::Action});
}

void PvpHub::SetupStreakReward() {
  const Reward reward = Arena().GetFirstCompletionReward().value();
  if (std::exchange(_completionRewardId, reward.ID) == reward.ID) return;
  FrameworkHelpers::ClearChildrenUnderRootObject(winStreakReward->Owner());
  Helpers::CreateItemUIElementForReward(App(), reward, winStreakReward, winStreakReward,
                                        Helpers::ElementFragmentSize::_52, true, true);
}

// The tutorial can point at the first opponent.
void PvpHub::OfferInspectStep() {
  constexpr const char* step = FTUESeenFlags::FTUEExtraPvpInspectPlayer;
  const Ref<PvpMatchesElementHub> first = pvpElementGrid->Owner().GetInTree<PvpMatchesElementHub>();
  if (!first || App().GetProfile().ProfileData().HasSeen(step)) return;
  first->SetupFTUE();
  App().GetFTUEManager().TriggerEvent(step);
}

void PvpHub::RefreshMatches() {
  Manager().GetNewMatchData(true);
}

void PvpHub::CollectAllMatchesWon() {
  if (collectButton->On()) Manager().GetNewMatchData(false);
}

void PvpHub::ShowRewards(const Json::Value& reply) {
  const auto rewards = Json::Converter::AsObjectList<Reward>(reply["rewards"], &Reward::FromJson);
  if (rewards.empty()) return;
  TrackingManager::Current().AddRewards(rewards, "pvp_battles_cleared");
  RewardsV2UIController::ShowFromRewards(
      rewards, RewardsFlowType::Mission, "tf_pvp_collect_all_matches_rewards_title",
      "tf_pvp_collect_all_matches_rewards_header", {this, &PvpHub::RefreshRewards});
}

void PvpHub::RefreshRewards() {
  _hasAskedForRewards = true;
  Manager().GetRewards();
}

// --- the other tabs

void PvpHub::SetupLogs() {
  ShowPartsOf(PvpTabType::Logs);
  ClearElements();
  const std::vector<BattleLogManager::Entry>& log = Arena().GetLogsList();
  for (auto attack = log.rbegin(); attack != log.rend(); ++attack) AddRow(logTemplate, *attack);
  SetShown(norevenge, log.empty());
  Arrange();
}

void PvpHub::SetupLeaderboardRanks() {
  ShowPartsOf(PvpTabType::Top);
  const int32_t rank = Arena().GetCurrentLeaderboardRank();
  yourRankNumber->SetText(std::to_string(rank));
  PvpUIController::ShowRankIcon(*yourRankIcon, rank);
  ClearElements();
  _filling = Start(InstantiateTop100());
}

// Adds the rows in batches. A hundred at once would take too long for a frame.
Routine PvpHub::InstantiateTop100() {
  constexpr size_t batch = 10;
  const std::vector<PvPMatchManager::LeaderboardRank> places = Arena().GetTopList();
  for (size_t i = 0; i < places.size() && _currentTab == PvpTabType::Top; ++i) {
    AddRow(topTemplate, places[i]);
    if (i % batch != 0) continue;
    Arrange();
    co_await NextFrame();
    co_await NextFrame();
  }
  Arrange();
}

// Lists the leagues, and scrolls to the player's own.
void PvpHub::SetupRewards() {
  ShowPartsOf(PvpTabType::Rewards);
  ClearElements();
  const std::vector<PvPMatchManager::PvpRewards> leagues = Arena().GetRewardList();
  for (const PvPMatchManager::PvpRewards& league : leagues) AddRow(rewardTemplate, league);
  Arrange();
  const auto above = static_cast<float>(std::ssize(leagues) - Arena().GetCurrentLeaderboardLeague());
  if (above >= 5) scrollView->SetDragAmount(0, above / static_cast<float>(leagues.size()), false);
}

void PvpHub::InformationButtonClicked() {
  PvpInfoPopupHub::Show();
}

void PvpHub::OnStoreClicked() {
  SkyholmDoor::Open("store", {{"tab", {"Social"}}});
}
