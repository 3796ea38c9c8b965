#include "game/survival/SurvivalModeMapUIController.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ProgressBar.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Tween.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "game/survival/SurvivalModeInfoPopupHub.h"
#include "game/survival/SurvivalModeSkyholmRoom.h"
#include "game/survival/SurvivalThreatViews.h"
#include "game/system/OnlineTroubles.h"
#include "game/tutorial/FTUEManager.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/FlowHelpers.h"
#include "game/ui/framework/flow/FlowManager.h"
#include "game/ui/framework/flow/Screens.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/kit/cards/HeroList.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/popups/GenericPurchaseController.h"
#include "game/ui/kit/widgets/UIButton.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

static const Json::Registered<SurvivalModeMapUIController> registered;

namespace {

SurvivalModeManager& Run() {
  return App().GetSurvivalModeManager();
}

template <class T>
Ref<T> CopyOf(const Ref<Object>& pattern, Component& below) {
  const Ref<Object> copy = Object::Copy(*pattern, &below.Owner());
  copy->SetActive(true);
  return copy->Get<T>();
}

// This does not depend on the screen, so input stays blocked until the reply in any case.
void PerformPaidReset(SingleUseCallback<> onComplete) {
  Run().PerformPaidReset(
      [onComplete](bool done) mutable {
        // After a lost connection, the request is sent again.
        if (!done && !App().GetOnlineTroubles().IsAskingToReconnect()) {
          Helpers::QueueBasicPopup(T("tf_survival_mode_paidresetfail_title"),
                                   T("tf_survival_mode_paidresetfail_desc"), T("tf_okay"));
        }
        onComplete.Invoke();
      },
      true);
}

}  // namespace

void SurvivalModeMapUIController::Describe(Type<SurvivalModeMapUIController>& type) {
  type.Base<BaseRoomUIController>();
  JSON_FIELDS(SurvivalModeMapUIController, mapTexture, MapMarkerTemplate, EventCardTemplate,
              RewardCardTemplate, EventGrid, RewardGrid, EventScrollView, RewardScrollView, EventInfoCard,
              RewardPanel, allNodesCompleteLabel);
  JSON_FIELDS(SurvivalModeMapUIController, RewardButton, resetButton, timeRemainingLabel, threatDescription,
              threatSubDescription, threatProgress, heroList);
  type.Operation("ShowRewards", &SurvivalModeMapUIController::ShowRewards);
  type.Operation("OnRequestPaidReset", &SurvivalModeMapUIController::OnRequestPaidReset);
  type.Operation("InfoButtonPress", &SurvivalModeMapUIController::InfoButtonPress);
}

void SurvivalModeMapUIController::Show() {
  if (!OstrelApp::Instance() || !Run().DataLoaded()) return;
  Screens::Open(UIKey, UILayerEnums::DefaultScreenLayer);
}

// --- opening and closing

void SurvivalModeMapUIController::OnEnter(int32_t, const std::any&) {
  SetRoom(SurvivalModeSkyholmRoom::RoomName, std::make_shared<SurvivalModeSkyholmRoomParams>());
  UITopBarHub::Show(*this, {.name = T("tf_skyholm_alert_system"),
                            .includeNativeShare = true,
                            .currencies = {Currency::Tempus, Currency::HeroPoints},
                            .onBack = {this, &SurvivalModeMapUIController::OnBackClicked}});
  EventManager& events = App().GetEventManager();
  _heard.OnAny(events,
               {SurvivalModeManager::SurvivalModeOpenedMessage.name,
                SurvivalModeManager::SurvivalModeClosedMessage.name,
                SurvivalModeManager::SurvivalModeUserDataUpdatedMessage.name},
               {this, &SurvivalModeMapUIController::ShowRun});
  _heard.On(events, SurvivalModeManager::SurvivalModeRolledOverMessage,
            {this, &SurvivalModeMapUIController::SayThatTheDayHasTurned});
  ShowRun();
  App().GetFTUEManager().TriggerEvent(FTUETrigger::EnterRedAlertsTrigger);
}

void SurvivalModeMapUIController::OnBackClicked() {
  Screens::Leave(PanelId);
}

void SurvivalModeMapUIController::SayThatTheDayHasTurned() {
  Helpers::QueueBasicPopup(T("tf_survival_mode_rollover_popup_title"),
                           T("tf_survival_mode_rollover_popup_desc"),
                           T("tf_survival_mode_rollover_popup_refresh"),
                           {this, &SurvivalModeMapUIController::ShowRun}, true, PopupImportance::Important);
}

void SurvivalModeMapUIController::OnFrame() {
  if (!OstrelApp::Instance()) return;
  const int64_t left = Run().TimeRemaining();
  if (std::exchange(_lastTimeRemaining, left) == left) return;
  timeRemainingLabel->SetText(T("tf_survival_mode_map_rollover_timer", {{"0", DurationText(left)}}));
}

// --- the day

void SurvivalModeMapUIController::ShowRun() {
  if (!Run().DataLoaded()) return OnBackClicked();
  Area::UpdateAnchorsBelow(Owner());
  UpdateThreatsInfo();
  RefreshMapUI();
  PopulateRewardList();
  PopulateEventList();
  PopulatePickerGrid();
  resetButton->UpdateCurrency(Run().NextResetCost.AsList(), T("tf_survival_mode_reset_button"), "", "",
                              {.showInvalidClickMessage = false, .currencyPrompt = true});
  ShowRewardPanel(false);
  const Ref<Card> first = FirstOpenCard();
  SetShown(EventInfoCard, first != nullptr);
  first ? OnEventClicked(first->GetProtoID(), 0.5f) : ShowRewards();
  RewardButton->SetEnabled(first != nullptr);
}

void SurvivalModeMapUIController::UpdateThreatsInfo() {
  const SurvivalModeManager& run = Run();
  const std::string level = ThreatLevelText(run);
  threatDescription->SetText(T(level));
  threatDescription->SetTint(level.ends_with("hard")  ? Color{0.91f, 0.47f, 0.35f, 1}
                             : level.ends_with("med") ? Color{0.88f, 0.69f, 0.37f, 1}
                                                      : Color{0.55f, 0.75f, 0.42f, 1});
  threatSubDescription->SetText(
      T("tf_survival_mode_threats_cleared_info",
        {{"0", std::to_string(run.NumNodesCleared)}, {"1", std::to_string(run.TotalNodes())}}));
  threatProgress->SetValue(static_cast<float>(run.NumNodesCleared) /
                           static_cast<float>(std::max(run.TotalNodes(), 1)));
}

// The position of a threat is relative to the size of the map, and counts from its center.
void SurvivalModeMapUIController::RefreshMapUI() {
  for (const auto& marker : _mapMarkers) {
    if (marker) Object::Destroy(&marker->Owner());
  }
  _mapMarkers.clear();
  for (int32_t i = 0; i < Run().TotalNodes(); ++i) {
    const auto* node = Run().GetNodeByIndex(i);
    const auto design = node->PrototypeNode();
    if (!design) continue;
    const auto marker = CopyOf<SurvivalModeMapMarkerUIController>(MapMarkerTemplate, *mapTexture);
    marker->Owner().SetLocalPosition({design->xPosition * static_cast<float>(mapTexture->Width()),
                                      design->yPosition * static_cast<float>(mapTexture->Height()), 0});
    marker->Setup(*node);
    _mapMarkers.push_back(marker);
  }
}

void SurvivalModeMapUIController::PopulateEventList() {
  FrameworkHelpers::ClearChildrenUnderRootObject(EventGrid->Owner());
  _eventCardList.clear();
  const int32_t engaged = Run().EngagedNode;
  for (int32_t i = 0; i < Run().TotalNodes(); ++i) {
    const auto* node = Run().GetNodeByIndex(i);
    const auto card = CopyOf<Card>(EventCardTemplate, *EventGrid);
    card->Setup(*node, i);
    _eventCardList.push_back(card);
    card->Button()->onClick.Clear();
    if (node->Cleared) {
      card->SetCleared();
    } else if (engaged < 0 || engaged == i) {
      card->Button()->onClick.Add({this, [this, id = node->NodeProtoId] { OnEventClicked(id); }});
    } else {
      card->SetLocked();
      card->Button()->onClick.Add({this, &SurvivalModeMapUIController::OnLockedClicked});
    }
  }
  // A threat with an open battle comes first, and cleared ones come last.
  std::ranges::stable_sort(_eventCardList, {}, [&](const Ref<Card>& card) {
    return std::pair(card->GetNodeIndex() != engaged, card->IsCleared());
  });
  for (int32_t i = 0; i < std::ssize(_eventCardList); ++i) _eventCardList[i]->Owner().SetIndex(i);
  EventGrid->Reposition();
  EventScrollView->ShowStart();
}

Ref<SurvivalModeMapEventCardUIController> SurvivalModeMapUIController::FirstOpenCard() const {
  const bool isOpen = !_eventCardList.empty() && !_eventCardList.front()->IsCleared();
  return isOpen ? _eventCardList.front() : nullptr;
}

void SurvivalModeMapUIController::OnLockedClicked() const {
  Helpers::QueueBasicPopup(T("tf_survival_map_locked_popup_title"), T("tf_survival_map_locked_popup_desc"),
                           T("tf_survival_map_locked_popup_button"));
}

void SurvivalModeMapUIController::OnEventClicked(const std::string& nodeProtoId, float delay) {
  _lastClickedEvent = nodeProtoId;
  int32_t index = -1;
  for (const Ref<Card>& card : _eventCardList) {
    const bool isIt = card->GetProtoID() == nodeProtoId;
    if (isIt && card->IsSelected()) return;
    if (isIt) index = card->GetNodeIndex();
    card->SetSelected(isIt);
  }
  for (const auto& marker : _mapMarkers)
    marker->NodeProtoId() == nodeProtoId ? marker->PlaySelectedAnim() : marker->Deselect();
  const auto* node = Run().GetNodeByIndex(index);
  if (!node) return;
  EventInfoCard->Setup(*node, index);
  ShowRewardPanel(false);
  SetShown(EventInfoCard, true);
  for (const Ref<Tween>& tween : EventInfoCard->Owner().GetAllInTree<Tween>()) {
    tween->delay = delay;
    tween->ResetToBeginning();
    tween->PlayForward();
  }
}

// --- rewards

void SurvivalModeMapUIController::PopulateRewardList() {
  FrameworkHelpers::ClearChildrenUnderRootObject(RewardGrid->Owner());
  for (int32_t tier = Run().TotalNodes(); tier > 0; --tier) {
    CopyOf<SurvivalModeMapRewardUIController>(RewardCardTemplate, *RewardGrid)
        ->Setup(tier, tier <= Run().NumNodesCleared);
  }
  RewardGrid->Reposition();
}

void SurvivalModeMapUIController::ShowRewardPanel(bool shown) {
  RewardPanel->SetActive(shown);
  RewardButton->SetNormalSprite(shown ? "button_round_go" : "button_round");
}

void SurvivalModeMapUIController::ShowRewards() {
  if (RewardPanel->ActiveSelf()) {
    if (!_lastClickedEvent.empty()) OnEventClicked(_lastClickedEvent);
    return;
  }
  for (const Ref<Card>& card : _eventCardList) card->SetSelected(false);
  for (const auto& marker : _mapMarkers) marker->Deselect();
  SetShown(EventInfoCard, false);
  const bool isOver = Run().NumNodesCleared >= Run().TotalNodes();
  ShowRewardPanel(true);
  SetShown(RewardGrid, !isOver);
  SetShown(allNodesCompleteLabel, isOver);
  Area::UpdateAnchorsBelow(*RewardPanel);
  if (!isOver) {
    // The last tier that was reached stands at the bottom, and the next one above it.
    RewardScrollView->SetDragAmount(0, 1, true);
    const float rows = static_cast<float>(Run().NumNodesCleared - 1);
    RewardScrollView->MoveRelative({0, -RewardGrid->cellHeight * rows, 0});
    RewardScrollView->RestrictWithinBounds(true);
    return;
  }
  if (std::exchange(_saidThatAllIsQuiet, true)) return;
  Helpers::QueueBasicPopup(T("tf_survival_map_cleared_popup_title"), T("tf_survival_map_cleared_popup_desc"),
                           T("tf_survival_map_cleared_popup_button"));
}

// --- the heroes

void SurvivalModeMapUIController::PopulatePickerGrid() {
  const auto statusOf = [](const CharacterInstance& hero) {
    return Run().PlayerData.TryGetCharacterStatus(hero.ID());
  };
  const auto isDead = [&](const CharacterInstance& hero) {
    return statusOf(hero) && statusOf(hero)->IsDead();
  };
  SuperteamInstance::Characters heroes = App().GetProfile().CharacterManager().OwnedCharacters();
  std::erase_if(heroes, [](const auto& hero) { return !hero->IsUnlocked(); });
  std::ranges::stable_sort(heroes, [&](const auto& x, const auto& y) {
    return isDead(*x) != isDead(*y) ? isDead(*y) : HeroList::ComesBefore(*x, *y);
  });
  heroList->Clear();
  for (const auto& hero : heroes) ShowWounds(*heroList->Add(*hero), *hero, statusOf(*hero));
  heroList->Refresh();
}

// --- resetting the day

void SurvivalModeMapUIController::OnRequestPaidReset() {
  GenericPurchaseController::ShowPopup(
      {.title = T("tf_survival_mode_reset_confirm_title"),
       .body = T("tf_survival_mode_reset_confirm_body"),
       .okButton = T("tf_survival_mode_reset_confirm_okay"),
       .onOk =
           [](PopupBehaviour& popup) {
             popup.Close();
             using Step = Action<SingleUseCallback<>>;
             App()
                 .GetUIManager()
                 .GetFlowManager()
                 .CreateChain("Survival Mode Paid Reset")
                 ->ThenRunFunctions(std::vector<Step>{Step(&FlowHelpers::PushInputBlocker)})
                 .ThenRunFunctions(std::vector<Step>{Step(&PerformPaidReset)})
                 .ThenRunFunctions(std::vector<Step>{Step(&FlowHelpers::PopInputBlocker)})
                 .Commit();
           },
       .cost = Run().NextResetCost.AsList(),
       .until = [] { return Run().NextRolloverTime; }});
}

void SurvivalModeMapUIController::InfoButtonPress() {
  SurvivalModeInfoPopupHub::Show();
}
