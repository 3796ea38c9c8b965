#include "game/devtools/choreography/ChoreographyToolState.h"

#include "engine/device/Preferences.h"
#include "engine/objects/World.h"
#include "game/assets/audio/MusicManager.h"
#include "game/battle/hud/BattleUIController.h"
#include "game/common/OstrelApp.h"
#include "game/devtools/DeveloperTool.h"
#include "game/devtools/choreography/ChoreographyToolManager.h"
#include "game/devtools/choreography/ChoreographyToolScreen.h"
#include "game/net/session/NetworkManager.h"
#include "game/system/SystemStates.h"
#include "game/ui/framework/UIManager.h"

namespace {

struct ChoreographyTool final : DeveloperTool {
  void Start(OstrelApp& app) override { app.SwitchToState(ChoreographyToolState::StateKey); }
};

const Json::Registered<ChoreographyToolState> registered;
const Json::Registered<ChoreographyTool> registeredTool;

constexpr const char* sceneKey = "choreoTool_attacker_scene";

std::string NameIn(const std::string& path) {
  const size_t folder = path.rfind('/');
  if (folder == path.npos) return path;
  const std::string file = path.substr(folder + 1);
  return file.substr(0, file.rfind('.'));
}

}  // namespace

std::string ChoreographyToolState::SceneID() const {
  if (Preferences::GetString(sceneKey).empty()) Preferences::SetString(sceneKey, DefaultScene);
  return NameIn(Preferences::GetString(sceneKey));
}

void ChoreographyToolState::SetSceneID(std::string id) {
  Preferences::SetString(sceneKey, NameIn(id));
}

// The server is not needed here.
void ChoreographyToolState::OnStateEntered(const std::any&) {
  _wasInOfflineMode = App().GetNetworkManager().OfflineMode();
  App().GetNetworkManager().SetOfflineMode(true);
  UIManager& ui = App().GetUIManager();
  for (const UILayerEnums layer : {UILayerEnums::ZozErevTopBarLayer, UILayerEnums::ZozErevBottomBarLayer,
                                   UILayerEnums::DefaultHUDLayer}) {
    ui.DismissAllFromLayer(layer);
  }
  App().GetMusicManager().SetMusicEnabled(false);

  if (const auto tool = World::FindFirst<ChoreographyToolManager>()) {
    tool->ReloadCharacters();
  } else {
    Object::Create("ChoreographyTool")->Add<ChoreographyToolManager>().Setup();
  }
  App().GetEventManager().TriggerEvent(BattleUIController::SuppressBattleUIEventName, true);
  ui.QueueReplaceLayer(UILayerEnums::DefaultScreenLayer, ChoreographyToolScreen::UIKey);
}

void ChoreographyToolState::OnStateExited() {
  App().GetNetworkManager().SetOfflineMode(_wasInOfflineMode);
  App().GetUIManager().DismissAllFromLayer(UILayerEnums::DefaultScreenLayer);
  App().GetEventManager().TriggerEvent(ChoreographyToolManager::CloseToolEvent);
  App().GetEventManager().TriggerEvent(BattleUIController::SuppressBattleUIEventName, false);
}

// Goes through the loading screen, because the empty state already starts to load a scene of its own.
void ChoreographyToolState::Reload() {
  App().SwitchToState(std::string(EmptyState::StateKey));
  App().SwitchToState(StateKey, {}, true);
}
