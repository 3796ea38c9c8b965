#include "game/campaign/MapPanelPvEV2UIController.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "game/battle/BattleButton.h"
#include "game/battle/BattlePreviewManager.h"
#include "game/battle/VersusScreenParams.h"
#include "game/battle/results/RewardsV2UIController.h"
#include "game/campaign/MapManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/BattleResultData.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/HelpersJson.h"
#include "game/common/HelpersLookups.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/CampaignPrototype.h"
#include "game/data/records/CurrencyPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/profile/MapStateManager.h"
#include "game/profile/Profile.h"
#include "game/profile/SuperteamManager.h"
#include "game/tutorial/FTUEManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/cards/HelpersHeroCards.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/icons/HelpersIcons.h"
#include "game/ui/kit/popups/TachyraAmountPopupHub.h"

namespace {

const Json::Registered<MapPanelPvEV2UIController> registered;

constexpr int32_t mostSweeps = 10000;
constexpr float patience = 3;  // seconds before a failed preview is requested again
constexpr auto iconSize = Helpers::ElementFragmentSize::_95;

std::shared_ptr<const ScriptedBattlePrototype> BattleOf(const std::string& id) {
  return App().GetProtoDB().GetPrototype<ScriptedBattlePrototype>(id);
}

// The heroic maps open long before a team is strong enough for them, and look much like the others.
bool IsHopeless(const ScriptedBattlePrototype& battle) {
  Profile& player = App().GetProfile();
  player.SuperteamManager().UpdateLocalCopy();
  const auto& heroes = player.CharacterManager().OwnedCharacters();
  const SuperteamManager::Team team = player.SuperteamManager().GetSuperteamInstanceByIndex(
      player.SuperteamManager().GetLastUsedOrFirstValidSuperteam(heroes));
  // An empty team, which was only looked at, says nothing about the player.
  const auto power = team ? team->GetPower(heroes) : 0;
  return power > 0 && battle.RecommendedPowerScore > 2 * power;
}

// If the player cannot pay for this battle twice, the tutorial explains where energy comes from.
void ExplainEnergy(const ScriptedBattlePrototype& battle) {
  const auto isHeldTwice = [](const Currency& cost) {
    return App().GetProfile().HasEnoughCurrency(cost.Type, 2 * int64_t{cost.Value});
  };
  if (!std::ranges::all_of(Helpers::GetBattleCost(battle, nullptr), isHeldTwice))
    App().GetFTUEManager().TriggerEvent("EnergyRunsLow");
}

std::vector<Reward> Sorted(std::vector<Reward> rewards,
                           const BattlePreviewInstance::PotentialRewardsContainer& ranges) {
  std::ranges::stable_sort(rewards, [](const Reward& a, const Reward& b) {
    return Reward::ComesBefore(a, b, App().GetProtoDB());
  });
  for (Reward& reward : rewards) reward.SetPotentialRange(ranges.GetPotentialRewardValue(reward.ID));
  return rewards;
}

std::vector<Reward> FirstTimeRewards(const BattlePreviewInstance& preview) {
  std::vector<Reward> rewards = preview.FirstTimeRewards;
  for (Reward& reward : rewards) {
    if (reward.Type != Reward::RewardCurrency && reward.Type != Reward::RewardShard) reward.Amount = 0;
  }
  return Sorted(std::move(rewards), preview.FirstTimePotentialRewards);
}

std::vector<Reward> EveryTimeRewards(const BattlePreviewInstance& preview) {
  std::vector<Reward> rewards = preview.BattleRewards;
  std::erase_if(rewards, [](const Reward& reward) {
    if (reward.Type != Reward::RewardCurrency) return false;
    const auto currency = App().GetProtoDB().GetPrototype<CurrencyPrototype>(reward.ID);
    return !currency || !currency->AlwaysShowInBattlePreview;
  });
  for (Reward& reward : rewards) {
    if (reward.Type != Reward::RewardShard) reward.Amount = 0;
  }
  if (const auto battle = BattleOf(preview.ScriptedBattle); battle && battle->XP > 0)
    rewards.push_back(Helpers::RewardAsObject("proto_currency_xp", Reward::RewardCurrency, battle->XP, 0));
  return Sorted(std::move(rewards), preview.EveryTimePotentialRewards);
}

void Arrange(Grid& grid) {
  grid.Reposition();
  if (const Ref<ScrollView> view = grid.Owner().Parent()->Get<ScrollView>()) view->ShowStart();
}

}  // namespace

void MapPanelPvEV2UIController::Describe(Type<MapPanelPvEV2UIController>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(MapPanelPvEV2UIController, NodeTitle, BattleButton, AutoResolveButton, MultiAutoResolveButton,
              autoResolveHint, tooStrong, BossesGrid, RewardsGrid, firstDrop, waiting, recommendedPower);
  type.Operation("OnBattleClicked", &MapPanelPvEV2UIController::OnBattleClicked);
  type.Operation("OnAutoResolveClicked", &MapPanelPvEV2UIController::OnAutoResolveClicked);
  type.Operation("OnMultiAutoResolveClicked", &MapPanelPvEV2UIController::OnMultiAutoResolveClicked);
}

void MapPanelPvEV2UIController::Load(const MapNode& currentNode) {
  EventManager& events = App().GetEventManager();
  _heard.On(events, MapManager::MapNodeUnfocusEventName, {this, [this] { SetShown(NodeTitle, false); }});
  _heard.On(events, OutpostManager::AutoResolveEventName, {this, &MapPanelPvEV2UIController::OnSwept});
  _currentlySelectedBattleID = currentNode.Battles.at(0);
  if (const auto battle = BattleOf(_currentlySelectedBattleID)) {
    SetUpButtons(*battle);
    ExplainEnergy(*battle);
    NodeTitle->SetText(T(currentNode.Name));
    recommendedPower->SetText(
        T("tf_recommended_power_score", {{"power", Culture::Format(battle->RecommendedPowerScore)}}));
  } else {
    LoggingManager::LogError("MapPanelPvEV2UIController: No scriptBattleId");
  }
  CreatePreviewBattle(currentNode.Battles.back());
}

// The battle button enables all three buttons when it knows that the battle can be fought.
void MapPanelPvEV2UIController::SetUpButtons(const ScriptedBattlePrototype& battle) {
  const bool canBeSwept = !Helpers::GetBattleAutoResolveCost(battle, nullptr).empty();
  const int32_t stars =
      App().GetProfile().MapStateManager().GetBattleRatingForBattle(_currentlySelectedBattleID);
  const bool isEarned = stars >= MapStateManager::MaxBattleRating;
  const bool isHopeless = !isEarned && IsHopeless(battle);
  tooStrong->SetActive(isHopeless);
  autoResolveHint->SetActive(canBeSwept && !isEarned && !isHopeless);
  for (const auto& [button, caption] : {std::pair(AutoResolveButton, T("tf_autoresolve")),
                                        {MultiAutoResolveButton, T("tf_autoresolve_multi")}}) {
    SetShown(button, canBeSwept && isEarned);
    if (button)
      button->UpdateCurrency(Allowance::CostOfSweep(battle), caption, "", "",
                             {.showInvalidClickMessage = false, .currencyPrompt = true});
  }
  BattleButton->SetupButton(_currentlySelectedBattleID, T("tf_battle_plan"), "", "", true, false);
  DisableButtons();
}

void MapPanelPvEV2UIController::DisableButtons() {
  BattleButton->SetEnableState(false);
  for (const Ref<CurrencyButton>& button : {AutoResolveButton, MultiAutoResolveButton}) {
    if (button) button->SetEnableState(false);
  }
}

void MapPanelPvEV2UIController::OnSwept(const std::shared_ptr<BattleResultData>& results) {
  RewardsV2UIController::ShowFromRewards(results->Rewards, RewardsFlowType::AutoComplete,
                                         "tf_auto_resolve_success", "tf_auto_resolve_header",
                                         {&App().GetProfile(), &Profile::PerformPlayerLevelUp});
  BattleButton->AskForCounters();
}

// --- the preview

void MapPanelPvEV2UIController::CreatePreviewBattle(const std::string& battleId) {
  LoggingManager::Log("MapPanelPvEV2UIController: FetchPvEBattlePreview for battleID " + battleId);
  App().GetProfile().BattlePreviewManager().FetchPvEBattlePreview(
      battleId, {this, &MapPanelPvEV2UIController::OnPreviewBattleSuccess}, false,
      {this, [this, battleId] { Start(TryAgain(battleId)); }});
}

Routine MapPanelPvEV2UIController::TryAgain(std::string battleId) {
  co_await Seconds(patience);
  if (!_hasPreview) CreatePreviewBattle(battleId);
}

void MapPanelPvEV2UIController::OnPreviewBattleSuccess(const Preview& preview) {
  if (std::exchange(_hasPreview, true)) return;
  LoggingManager::Log("MapPanelPvEV2UIController: OnPreviewBattle received " + preview->BattleId);
  waiting->SetActive(false);
  SetupNodeReward(*preview);
  SetupBosses(*preview);
}

void MapPanelPvEV2UIController::SetupNodeReward(const BattlePreviewInstance& preview) {
  for (const Reward& reward : FirstTimeRewards(preview)) CreateReward(reward);
  for (const Reward& reward : EveryTimeRewards(preview)) CreateReward(reward);
  Arrange(*RewardsGrid);
}

void MapPanelPvEV2UIController::CreateReward(const Reward& reward) {
  if (reward.ID.empty())
    return LoggingManager::LogError("MapPanelPvEV2UIController: Create Reward with no ID");
  const Ref<ItemRewardIconHub> icon =
      Helpers::CreateItemUIElementForReward(App(), reward, RewardsGrid, RewardsGrid, iconSize, false, true);
  if (!icon) {
    return LoggingManager::LogError(
        "MapPanelPvEV2UIController: Create Reward did not resolve to an item with reward ID: " + reward.ID);
  }
  if (!reward.isFirstTimeReward) return;
  const Ref<Object> mark = Object::Copy(*firstDrop, &icon->Owner());
  mark->ResetLocalPlace();
  mark->SetActive(true);
}

void MapPanelPvEV2UIController::SetupBosses(const BattlePreviewInstance& preview) {
  for (const std::shared_ptr<CharacterInstance>& boss : preview.GetWaveBosses()) {
    const Ref<Object> card =
        Helpers::AddCharacterUItoComponent({boss}, BossesGrid, boss->ProtoID(), boss->Rank(),
                                           boss->PrestigeCount(), false, false, iconSize, true);
    Helpers::AddDragable(*card);
  }
  Arrange(*BossesGrid);
}

// --- the buttons

void MapPanelPvEV2UIController::OnBattleClicked() {
  const UIManager& ui = App().GetUIManager();
  if (ui.QueueIsBusy() || ui.IsTransitioning || !SkyholmState::Current()) return;
  DisableButtons();
  VersusScreenParams::GenerateParams(_currentlySelectedBattleID).Show();
}

void MapPanelPvEV2UIController::OnAutoResolveClicked() {
  if (!AutoResolveButton->IsEnableState()) return;
  if (App().GetProfile().OutpostManager().AutoResolve(_currentlySelectedBattleID)) DisableButtons();
}

void MapPanelPvEV2UIController::OnMultiAutoResolveClicked() {
  if (!MultiAutoResolveButton->IsEnableState()) return;
  const auto count = std::make_shared<int32_t>(0);
  const auto question = std::make_shared<TachyraAmountPopupData>();
  question->title = T("tf_autoresolve_multi_title");
  question->content = T("tf_how_many_tachyra");
  question->buttonLabel = T("tf_autoresolve_collect");
  question->maxAmount = CalculateMaxAutoResolve();
  question->amountUpdateFnc = [count](int32_t amount) { *count = amount; };
  question->costs = Allowance::CostOfSweep(*BattleOf(_currentlySelectedBattleID));
  const auto sweep = [this, count] {
    if (*count < 1) return;
    if (App().GetProfile().OutpostManager().MultiAutoResolve(_currentlySelectedBattleID, *count))
      DisableButtons();
  };
  App().GetUIManager().GetPopupManager().QueuePopup(TachyraAmountPopupHub::UIKey, question,
                                                    UILayerEnums::ConfirmationLayer, PopupImportance::Normal,
                                                    {this, sweep});
}

int32_t MapPanelPvEV2UIController::CalculateMaxAutoResolve() const {
  const Allowance today = BattleButton->Today().value_or(Allowance());
  int64_t most = std::min(today.left.value_or(mostSweeps), today.restsAfterEach ? 1 : mostSweeps);
  for (const Currency& price : Allowance::CostOfSweep(*BattleOf(_currentlySelectedBattleID))) {
    if (price.Value > 0) most = std::min(most, App().GetProfile().GetCurrency(price.Type) / price.Value);
  }
  return static_cast<int32_t>(most);
}
