#include "game/arena/MapPanelPvPBaseUIController.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "game/analytics/TrackingManager.h"
#include "game/arena/MapPanelPopupRetreatConfirmUIController.h"
#include "game/arena/PvPNodeManager.h"
#include "game/battle/BattlePreviewInstance.h"
#include "game/battle/BattlePreviewManager.h"
#include "game/campaign/CampaignManager.h"
#include "game/cellar/Files.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ArenaPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/profile/Profile.h"
#include "game/profile/SuperteamManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"

void MapPanelPvPBaseUIController::Describe(Type<MapPanelPvPBaseUIController>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(MapPanelPvPBaseUIController, titleLabel);
  type.Operation("OnRetreat", &MapPanelPvPBaseUIController::OnRetreat);
}

void MapPanelPvPBaseUIController::Setup(const std::string& mapId, const std::string& nodeId,
                                        const std::vector<std::string>& battles) {
  const auto campaign = App().GetCampaignManager().GetCampaignForMap(mapId);
  const auto battle =
      battles.empty() ? nullptr : App().GetProtoDB().GetPrototype<ScriptedBattlePrototype>(battles.front());
  _campaignId = campaign ? campaign->ProtoID : "";
  _mapId = mapId;
  _nodeId = nodeId;
  _pvpNode = App().GetProfile().PvPNodeManager().FindNode(_campaignId, _mapId, _nodeId);
  _trackingId = battle ? std::string(battle->ReplacementBattleId) : "";
}

void MapPanelPvPBaseUIController::OnExit(int32_t) {
  if (const Ref<OstrelApp> app = OstrelApp::Instance())
    app->GetEventManager().DetachListener(this, PvPNodeManager::RetreatNodeEventName.name);
  _currentBattlePreview = nullptr;
}

// --- for the panels

void MapPanelPvPBaseUIController::SetupTitle(const ScriptedBattlePrototype& battle) {
  const auto arena = App().GetProtoDB().GetPrototype<ArenaPrototype>(battle.Arena);
  titleLabel->SetText(arena ? ArenaPrototype::GetFullArenaName(App().GetLocalizationManager(), *arena) : "");
}

void MapPanelPvPBaseUIController::SetupDefendingTeam(Grid& grid, int32_t superteamIndex) const {
  Profile& player = App().GetProfile();
  const SuperteamManager::Team team = player.SuperteamManager().GetSuperteamInstanceByIndex(superteamIndex);
  const auto heroes = team ? team->GetCharacters(player.CharacterManager().OwnedCharacters())
                           : SuperteamInstance::Characters();
  for (const auto& hero : heroes) HeroPickerItemController::Create(Files::heroPrefab_95, grid, *hero);
  grid.Reposition();
}

void MapPanelPvPBaseUIController::PreviewConquest() {
  App().GetProfile().BattlePreviewManager().FetchPvPHarvestRewardsPreview(
      _pvpNode->ConquestStateID, {this, &MapPanelPvPBaseUIController::OnPreviewBattleSuccess});
}

void MapPanelPvPBaseUIController::PreviewBattle(const BattleInstance& battle) {
  App().GetProfile().BattlePreviewManager().FetchPvPBattlePreview(
      battle.ID, {this, &MapPanelPvPBaseUIController::OnPreviewBattleSuccess});
}

void MapPanelPvPBaseUIController::OnPreviewBattleSuccess(
    const std::shared_ptr<const BattlePreviewInstance>& preview) {
  _currentBattlePreview = preview;
  OnPvPBattlePreview();
}

// --- retreating

void MapPanelPvPBaseUIController::OnRetreat() {
  TrackingManager::Current().PvpAbandon(_trackingId);
  App().GetUIManager().QueueAppendToLayer(UILayerEnums::DefaultPopoverLayer,
                                          MapPanelPopupRetreatConfirmUIController::UIKey,
                                          Ref<MapPanelPvPBaseUIController>(this));
}

void MapPanelPvPBaseUIController::OnRetreatConfirmed() {
  App().GetEventManager().AddListener(this, PvPNodeManager::RetreatNodeEventName.name);
  App().GetProfile().PvPNodeManager().RetreatNode(_campaignId, _mapId, _nodeId);
}
