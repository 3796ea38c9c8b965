#include "game/campaign/results/VictoryScreenHub.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/campaign/CampaignManager.h"
#include "game/campaign/CampaignSkyholmRoom.h"
#include "game/campaign/MapSkyholmRoomParams.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/sim/BattleResultData.h"
#include "game/combat/view/BattleManager.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/HelpersLookups.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/KnownIds.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/profile/MapStateManager.h"
#include "game/profile/Profile.h"
#include "game/system/rating/RateMeUIHub.h"
#include "game/tutorial/FTUEManager.h"
#include "game/ui/kit/rewards/IUIStates.h"
#include "game/ui/kit/rewards/RewardShelf.h"

namespace {

const Json::Registered<VictoryScreenHub> registered;

std::string RootOf(const std::string& mapId) {
  const auto map = App().GetProtoDB().GetPrototype<MapPrototype>(mapId);
  return map ? map->RootNode : "";
}

}  // namespace

void VictoryScreenHub::Describe(Type<VictoryScreenHub>& type) {
  type.Base<RewardsV2UIController>();
  JSON_FIELDS(VictoryScreenHub, NextChapterButtonLabel, playNextButton, HeroicButton, NextChapterButton,
              BackToCampaignButton, NextChapterButtonSprite, starContainer, Stars, earnedStars, shelf);
  type.Operation("OnNextBattle", &VictoryScreenHub::OnNextBattle);
  type.Operation("OnGoToHeroic", &VictoryScreenHub::OnGoToHeroic);
  type.Operation("OnGoToNextChapter", &VictoryScreenHub::OnGoToNextChapter);
}

void VictoryScreenHub::SetupFromBattle() {
  EventManager& events = App().GetEventManager();
  _heard.On(events, OutpostManager::MapCoolDownDataEventName, {this, &VictoryScreenHub::KeepToDailyLimit});
  _heard.On(events, BattleButton::BattleButtonUpdatedEvent, {this, &VictoryScreenHub::CountUsedUp});
  if (MapIsAvailable()) {
    SetupNextBattle();
    SetupChapterEnd();
  }
  const std::string& battle = Results().ScriptedBattleID;
  if (Results().IsPVP) RateMeUIHub::flagForShow("showRateMePvPVictory", "pvpVictory", battle);
  if (_unlockNewChapter) RateMeUIHub::flagForShow("showRateMeChapterComplete", "chapterComplete", battle);
  ShowStars();
  ShowRewards();
}

void VictoryScreenHub::OnExit(int32_t direction) {
  _heard.End();
  RewardsV2UIController::OnExit(direction);
}

std::vector<std::string> VictoryScreenHub::Currencies() const {
  std::vector<std::string> currencies = {Currency::Tempus};
  if (Results().IsPVP) currencies.emplace_back(Currency::Stamina);
  const auto design = Results().IsPVP ? nullptr : Design();
  if (!design) return currencies;
  for (const Currency& cost : Helpers::GetBattleCost(*design, nullptr)) currencies.push_back(cost.Type);
  return currencies;
}

void VictoryScreenHub::ShowStars() {
  const int32_t rating = Results().IsPVP ? 0 : Results().CombatRating();
  SetShown(starContainer, !Results().IsPVP);
  for (int32_t i = 0; i < std::ssize(Stars); ++i) SetShown(Stars[i], i < rating);
  for (int32_t i = 0; i < std::ssize(earnedStars); ++i)
    earnedStars[i]->SetSpriteName(i < rating ? "star" : "star_empty");
}

void VictoryScreenHub::ShowRewards() {
  shelf->Fill(_data->rewards, RewardShelf::Icons::WaitForTheirTurn, false);
  Owner().Get<IUIStates>()->SetVisible(true, {this, &VictoryScreenHub::DisplayFTUEArrow}, _data->noAnimation);
}

void VictoryScreenHub::DisplayFTUEArrow() {
  FTUEManager& tutorial = App().GetFTUEManager();
  tutorial.TriggerEvent("XPRewardCollected");
  if (Results().ScriptedBattleID == KnownIds::Current().secondBattle)
    tutorial.TriggerEvent("CompletedChapter1Node2");
  Start(CelebrateLevelUp());
}

// Leaves time to read the rewards, because the new level's cards may lead away from here.
Routine VictoryScreenHub::CelebrateLevelUp() {
  co_await Seconds(1.5f);
  App().GetProfile().PerformPlayerLevelUp();
}

// --- the ways on

void VictoryScreenHub::SetupNextBattle() {
  const std::string& battleId = Results().ScriptedBattleID;
  const auto map = App().GetProtoDB().GetPrototype<MapPrototype>(_mapId);
  _nextBattleId = map && !Results().IsPVP ? MapStateManager::GetNextBattle(*map, battleId) : "";
  SetShown(playNextButton, !_nextBattleId.empty());
  if (!_nextBattleId.empty()) SetupButton(*playNextButton, _nextBattleId, "tf_next_battle");
}

void VictoryScreenHub::SetupChapterEnd() {
  const MapStateManager& progress = App().GetProfile().MapStateManager();
  _unlockNewChapter = progress.IsNewChapterUnlocked(*_campaign, _mapIndex, Results().ScriptedBattleID);
  if (!progress.IsEndOfChapter(*_campaign, _mapIndex, Results().ScriptedBattleID)) return;

  const std::string heroicId = MapStateManager::GetHeroicMapId(*_campaign, _mapIndex);
  const bool isHeroic = heroicId == _mapId;
  _nextChapterId =
      MapStateManager::GetNextChapterMapId(App().GetCampaignManager(), *_campaign, _mapIndex, isHeroic);
  SetShown(HeroicButton, !isHeroic && !heroicId.empty());
  SetShown(NextChapterButton, true);
  const bool goesOn = !_nextChapterId.empty();
  NextChapterButton->isClickEnabled = goesOn;
  NextChapterButtonSprite->SetDesaturated(!goesOn);
  NextChapterButtonLabel->SetText(T(goesOn ? "tf_play_next_chapter" : "tf_coming_soon"));
}

void VictoryScreenHub::OnNextBattle() {
  OpenVersusScreen(_nextBattleId);
}

// The next heroic map may belong to an earlier chapter than this one.
void VictoryScreenHub::OnGoToHeroic() {
  GoToMap(CampaignSkyholmRoom::NextMap(true)->mapProtoId);
}

void VictoryScreenHub::OnGoToNextChapter() {
  GoToMap(_nextChapterId);
}

void VictoryScreenHub::GoToMap(const std::string& mapId) {
  const auto params = std::make_shared<MapSkyholmRoomParams>();
  params->comingBackToMap = ReturningToMapType::FromBattle;
  params->campaignProtoId = _campaign->ProtoID;
  params->mapProtoId = mapId;
  params->mapNodeId = RootOf(mapId);
  params->selectNode = true;
  LeaveToRoom("MapRoom", params);
}

// --- daily limits

void VictoryScreenHub::KeepToDailyLimit(const OutpostManager::MapCoolDownData& counters) {
  if (!MapIsAvailable() || counters.MapSetId != _campaign->Maps.at(_mapIndex).MapSetID) return;
  const bool isReached = Allowance::OfChapter(_campaign->Maps.at(_mapIndex), counters).IsUsedUp();
  if (isReached == _playNextHidden) return;
  _playNextHidden = isReached;
  SetShown(playNextButton, !isReached && !_nextBattleId.empty());
  buttonGrid->Reposition();
}

void VictoryScreenHub::CountUsedUp(const BattleButton::BattleButtonEventData& status) {
  if (status.State == BattleButton::BattleButtonUpdateState::NoMorePlays) {
    _battlesUsedUp.insert(status.BattleId);
  } else {
    _battlesUsedUp.erase(status.BattleId);
  }
  if (_battlesUsedUp.size() > 1) OfferOnlyTheMap();
}

void VictoryScreenHub::OfferOnlyTheMap() {
  for (const Ref<Component>& button : std::initializer_list<Ref<Component>>{playNextButton, playAgainButton,
                                                                            HeroicButton, NextChapterButton})
    SetShown(button, false);
  SetShown(BackToCampaignButton, true);
  buttonGrid->Reposition();
}
