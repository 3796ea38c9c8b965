#include "game/campaign/MapDebugOverlays.h"

#include "engine/toolkit/Label.h"
#include "game/cellar/OptionsManager.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/MapPrototype.h"
#include "game/ui/framework/UIManager.h"

static const Json::Registered<MatchmakingDebugScreenController> registeredMatchmaking;
static const Json::Registered<MapNodeDebugPanelController> registeredNode;

Ref<Object> MapDebugOverlay::Append(const char* key) {
  if (!App().GetOptionsManager().GetBoolSlow(MatchmakingDebugToggle, false)) return nullptr;
  return App().GetUIManager().AppendToLayer(UILayerEnums::FadeToColor, key);
}

void MapDebugOverlay::Remove(const Ref<MapDebugOverlay>& overlay) {
  if (overlay) App().GetUIManager().RemoveFromLayer(UILayerEnums::FadeToColor, &overlay->Owner());
}

void MatchmakingDebugScreenController::Describe(Type<MatchmakingDebugScreenController>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(MatchmakingDebugScreenController, matchmakingBandLabel, battleIdLabel, defenderIdLabel,
              defenderNameLabel, interruptKeyLabel, conquestIdLabel);
}

void MatchmakingDebugScreenController::Populate(const BattleInstance& battle) {
  matchmakingBandLabel->SetText(battle.MatchmakingBand);
  battleIdLabel->SetText(battle.ID);
  defenderIdLabel->SetText(battle.DefenderUserID);
  defenderNameLabel->SetText(battle.DefenderUserName);
  interruptKeyLabel->SetText(battle.ModificationKey);
  conquestIdLabel->SetText(battle.ConquestStateId);
}

void MapNodeDebugPanelController::Describe(Type<MapNodeDebugPanelController>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(MapNodeDebugPanelController, mapId, nodeName, nodeXP, nodeBattles, nodeCaptureLootTable,
              nodeResturationLootTable);
}

void MapNodeDebugPanelController::Populate(const MapPrototype& map, const std::string& nodeId) {
  const MapNode& node = map.Nodes.at(nodeId);
  mapId->SetText(map.ProtoID);
  nodeName->SetText(nodeId);
  nodeXP->SetText(std::to_string(node.XP));
  for (size_t i = 0; i < nodeBattles.size(); ++i)
    nodeBattles[i]->SetText(i < node.Battles.size() ? std::string(node.Battles[i]) : "");
  nodeCaptureLootTable->SetText(node.CaptureLootTable);
  nodeResturationLootTable->SetText(node.RestorationLootTable);
}
