#include "game/campaign/MapPanelPvEUIController.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/TextureWidget.h"
#include "engine/toolkit/Tweens.h"
#include "game/assets/AssetManager.h"
#include "game/battle/BattlePreviewManager.h"
#include "game/battle/OutpostManager.h"
#include "game/battle/VersusScreenParams.h"
#include "game/campaign/MapDebugOverlays.h"
#include "game/campaign/MapManager.h"
#include "game/campaign/MapPanelLootTableUIController.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/HelpersLookups.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ArenaPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/profile/MapStateManager.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/widgets/UIButton.h"

namespace {

const Json::Registered<MapPanelDifficultyController> registeredTab;
const Json::Registered<MapPanelPvEUIController> registered;

constexpr float pictureFade = 0.3f;

}  // namespace

// --- a tab

void MapPanelDifficultyController::Describe(Type<MapPanelDifficultyController>& type) {
  type.Base<Component>();
  JSON_FIELDS(MapPanelDifficultyController, difficultySprite, normalBackground, lockedBackground,
              selectedBackground, button);
}

void MapPanelDifficultyController::Setup(int32_t level, bool isLocked) {
  _level = level;
  _isLocked = isLocked;
  button->isClickEnabled = !isLocked;
  SetShown(lockedBackground, isLocked);
  for (const Ref<Sprite>& part : {difficultySprite, normalBackground, selectedBackground})
    SetShown(part, !isLocked);
}

void MapPanelDifficultyController::Select(int32_t level) {
  if (_isLocked) return;
  SetShown(normalBackground, level != _level);
  SetShown(selectedBackground, level == _level);
}

// --- the panel

void MapPanelPvEUIController::Describe(Type<MapPanelPvEUIController>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(MapPanelPvEUIController, nodeNameLabel, nodeTitleLabel, recommendedPowerLable,
              activeMissionLable, nodeEnergyCostLabel, potentialRewardsGrid, arenaScreenshotTexture,
              lootTableContainer, lootButtonSprite, difficultyUIcollections);
  type.Operation("OnSelectEasy", &MapPanelPvEUIController::OnSelectEasy);
  type.Operation("OnSelectMedium", &MapPanelPvEUIController::OnSelectMedium);
  type.Operation("OnSelectHard", &MapPanelPvEUIController::OnSelectHard);
  type.Operation("OnBattleClicked", &MapPanelPvEUIController::OnBattleClicked);
  type.Operation("OnEnemyLootTableClicked", &MapPanelPvEUIController::OnEnemyLootTableClicked);
}

void MapPanelPvEUIController::Load(const MapPrototype& map, const std::string& nodeId,
                                   DifficultyLevel difficultyLevel) {
  _battles = MapStateManager::GetBattleIdsOnNode(map, nodeId);
  nodeNameLabel->SetText(T(map.Nodes.at(nodeId).Name));
  const MapStateManager& progress = App().GetProfile().MapStateManager();
  for (int32_t level = 0; level < std::ssize(difficultyUIcollections); ++level) {
    const bool isOpen =
        level < std::ssize(_battles) && progress.IsEasierBattleWon(map, nodeId, _battles[level]);
    difficultyUIcollections[level]->Setup(level, !isOpen);
  }
  const auto asked = static_cast<int32_t>(difficultyLevel);
  const bool isMeant = asked > 0 && !difficultyUIcollections.at(asked)->IsLocked();
  SetSelectedDifficultyLevel(isMeant ? asked : DetermineCurrentDifficultyLevel());

  EventManager& events = App().GetEventManager();
  const auto onUnfocus = [this] {
    SetShown(_mapNodeDebug, false);
    CloseLootTable(false);
  };
  _heard.On(events, MapManager::MapNodeUnfocusEventName, {this, onUnfocus});
  _heard.On(events, MapPanelLootTableUIController::MapPanelLootTableCloseEventName,
            {this, &MapPanelPvEUIController::CloseLootTable});
  _mapNodeDebug = MapDebugOverlay::Show<MapNodeDebugPanelController>();
  if (_mapNodeDebug) _mapNodeDebug->Populate(map, nodeId);
}

void MapPanelPvEUIController::OnEnter(int32_t, const std::any&) {
  App().GetProfile().OutpostManager().CurrentBattleInstance = nullptr;
}

void MapPanelPvEUIController::OnExit(int32_t) {
  MapDebugOverlay::Remove(_mapNodeDebug);
}

// --- the chosen battle

bool MapPanelPvEUIController::IsWon(const std::string& battleId) const {
  return App().GetProfile().MapStateManager().IsBattleComplete(battleId);
}

int32_t MapPanelPvEUIController::DetermineCurrentDifficultyLevel() const {
  const auto last = static_cast<int32_t>(std::min(_battles.size(), difficultyUIcollections.size())) - 1;
  int32_t level = 0;
  while (level < last && IsWon(_battles[level])) ++level;
  return level;
}

void MapPanelPvEUIController::ChooseBattle(const std::string& battleId) {
  if (battleId == _currentlySelectedBattleID) return;
  const auto battle = std::ranges::find(_battles, battleId);
  if (battle != _battles.end()) SetSelectedDifficultyLevel(static_cast<int32_t>(battle - _battles.begin()));
}

void MapPanelPvEUIController::SetSelectedDifficultyLevel(int32_t level) {
  for (const Ref<MapPanelDifficultyController>& tab : difficultyUIcollections) tab->Select(level);
  _currentlySelectedBattleID = _battles.at(level);
  const auto battle = App().GetProtoDB().GetPrototype<ScriptedBattlePrototype>(_currentlySelectedBattleID);
  if (!battle) return;
  ShowArena(battle->Arena);
  UpdateRecommendedPowerScore(0);
  if (activeMissionLable) activeMissionLable->SetText(T("tf_num_active_missions", {{"num", "0"}}));
  const std::vector<Currency> cost = Helpers::GetBattleCost(*battle, nullptr);
  nodeEnergyCostLabel->SetText(Culture::Format(cost.empty() ? 0 : cost.front().Value));

  _currentBattlePreview = nullptr;
  FrameworkHelpers::ClearChildrenUnderRootObject(potentialRewardsGrid->Owner());
  App().GetProfile().BattlePreviewManager().FetchPvEBattlePreview(
      _currentlySelectedBattleID, {this, &MapPanelPvEUIController::OnPreviewBattleSuccess});
}

void MapPanelPvEUIController::ShowArena(const std::string& arenaId) {
  const auto arena = App().GetProtoDB().GetPrototype<ArenaPrototype>(arenaId);
  if (!arena) return;
  nodeTitleLabel->SetText(ArenaPrototype::GetFullArenaName(App().GetLocalizationManager(), *arena));
  if (arena->ScreenshotAsset.empty() || arena->ScreenshotAsset == _textureHandle.AssetName()) return;
  arenaScreenshotTexture->SetAlpha(0);
  const auto show = [this](const AssetHandle<Texture>& picture) {
    _textureHandle = picture;
    arenaScreenshotTexture->SetMainTexture(picture.Asset());
    TweenAlpha::Begin(arenaScreenshotTexture->Owner(), pictureFade, 1);
  };
  App().GetAssetManager().LoadAssetAsync<Texture>(arena->ScreenshotAsset, {this, show});
}

void MapPanelPvEUIController::UpdateRecommendedPowerScore(int32_t powerScore) {
  recommendedPowerLable->SetText(
      T("tf_recommended_power_score", {{"power", powerScore == 0 ? "???" : Culture::Format(powerScore)}}));
}

void MapPanelPvEUIController::OnPreviewBattleSuccess(const Preview& preview) {
  if (preview->ScriptedBattle != _currentlySelectedBattleID) return;  // the player has chosen another battle
  _currentBattlePreview = preview;
  FrameworkHelpers::ClearChildrenUnderRootObject(potentialRewardsGrid->Owner());
  for (const std::shared_ptr<CharacterInstance>& boss : preview->GetWaveBosses())
    MapPanelLootTableRowController::AddCard(boss, potentialRewardsGrid);
  potentialRewardsGrid->Reposition();
  UpdateRecommendedPowerScore(preview->RecommendedPowerScore);
  if (_lootTable) _lootTable->Setup(*preview);
}

void MapPanelPvEUIController::OnBattleClicked() {
  const UIManager& ui = App().GetUIManager();
  if (ui.QueueIsBusy() || ui.IsTransitioning) return;
  VersusScreenParams::GenerateParams(_currentlySelectedBattleID).Show();
}

// --- the drawer

void MapPanelPvEUIController::OnEnemyLootTableClicked() {
  if (_lootTable || !_currentBattlePreview) return CloseLootTable(false);
  _lootTable = MapPanelLootTableUIController::Show(*lootTableContainer, *_currentBattlePreview);
  lootButtonSprite->SetFlip(PictureFlip::Horizontally);
}

void MapPanelPvEUIController::CloseLootTable(bool force) {
  if (const Ref<MapPanelLootTableUIController> drawer = std::exchange(_lootTable, nullptr))
    drawer->Hide(force);
  lootButtonSprite->SetFlip(PictureFlip::None);
}
