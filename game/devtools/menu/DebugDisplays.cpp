// What the menu can show about the running game, on the screen or in the log.
#include "engine/drawing/Renderer.h"
#include "engine/objects/World.h"
#include "engine/toolkit/Toggle.h"
#include "game/assets/AssetManager.h"
#include "game/campaign/MapDebugOverlays.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/OptionsManager.h"
#include "game/common/OstrelApp.h"
#include "game/devtools/measure/BatteryMonitor.h"
#include "game/devtools/measure/FillrateTool.h"
#include "game/devtools/measure/OverdrawCalculator.h"
#include "game/devtools/measure/Profiling.h"
#include "game/devtools/menu/DebugScreenController.h"
#include "game/devtools/statistics/NimbralStatsViewer.h"
#include "game/ui/framework/LocalizedText.h"

namespace {

// Logs all downloads while it is turned on.
class DownloadLog final : public Component {
 public:
  static void Describe(Type<DownloadLog>& type) { type.Base<Component>(); }

  void OnCreated() override {
    for (AssetManager* manager : Managers()) {
      manager->AddAssetDownloadCallback({this, &DownloadLog::OnBegun});
      manager->AddAssetDownloadedCallback({this, &DownloadLog::OnEnded});
    }
  }
  void OnDestroyed() override {
    if (!OstrelApp::Instance()) return;
    for (AssetManager* manager : Managers()) {
      manager->RemoveAssetDownloadCallback({this, &DownloadLog::OnBegun});
      manager->RemoveAssetDownloadedCallback({this, &DownloadLog::OnEnded});
    }
  }

 private:
  static std::array<AssetManager*, 2> Managers() {
    const Ref<OstrelApp> app = OstrelApp::Instance();
    return {&app->GetAssetManager(), &app->GetDataManager()};
  }
  void OnBegun(const std::string& name) { LoggingManager::Log("Download: " + name); }
  void OnEnded(const std::string& name, const std::string&, const std::string& error) {
    LoggingManager::Log("Download: " + name + (error.empty() ? " has come" : " has failed: " + error));
  }
};

const Json::Registered<DownloadLog> registered;

bool showsIds = false;

}  // namespace

void DebugScreenController::DescribeDisplays(Type<DebugScreenController>& type) {
  using Menu = DebugScreenController;
  JSON_FIELDS(DebugScreenController, matchmakingToggle, assetLoadingToggle, locLabelsToggle,
              statisticsToggle);
  type.Operation("OnToggleMatchmakingDebug", &Menu::OnToggleMatchmakingDebug);
  type.Operation("OnToggleAssetLoadingDebug", &Menu::OnToggleAssetLoadingDebug);
  type.Operation("OnDebugLocLabels", &Menu::OnDebugLocLabels);
  type.Operation("OnToggleStatistics", &Menu::OnToggleStatistics);
  type.Operation("OnToggleInfoOverlay", &Menu::OnToggleInfoOverlay);
  type.Operation("OnToggleBatteryLogTool", &Menu::OnToggleBatteryLogTool);
  type.Operation("OnProfileEnvironment", &Menu::OnProfileEnvironment);
  type.Operation("OnDebugCharacterTextures", &Menu::OnDebugCharacterTextures);
  type.Operation("RemoveOverdrawTool", &Menu::RemoveOverdrawTool);
}

// --- switches

void DebugScreenController::ShowDisplaySwitches() {
  const OptionsManager& options = App().GetOptionsManager();
  matchmakingToggle->SetValue(options.GetBoolSlow(MapDebugOverlay::MatchmakingDebugToggle, false));
  assetLoadingToggle->SetValue(OstrelApp::Host()->Get<DownloadLog>() != nullptr);
  locLabelsToggle->SetValue(showsIds);
  statisticsToggle->SetValue(NimbralStatsViewer::StatsVisisble());
}

void DebugScreenController::OnToggleMatchmakingDebug() {
  App().GetOptionsManager().SetBoolSlow(MapDebugOverlay::MatchmakingDebugToggle, matchmakingToggle->Value());
}

void DebugScreenController::OnToggleAssetLoadingDebug() {
  const bool isOn = assetLoadingToggle->Value();
  App().GetOptionsManager().SetBoolSlow(AssetLoadingDebugToggle, isOn);
  Object& host = *OstrelApp::Host();
  const Ref<DownloadLog> log = host.Get<DownloadLog>();
  if (isOn && !log) host.Add<DownloadLog>();
  if (!isOn && log) Object::Destroy(log);
}

void DebugScreenController::OnDebugLocLabels() {
  showsIds = locLabelsToggle->Value();
  for (const Ref<LocalizedText>& text : World::FindAll<LocalizedText>()) text->ShowId(showsIds);
}

void DebugScreenController::OnToggleStatistics() {
  NimbralStatsViewer::SetStatsVisisble(statisticsToggle->Value());
}

// --- measurements

void DebugScreenController::OnToggleInfoOverlay() {
  _showsCounter = !_showsCounter;
  Say(_showsCounter ? "The frame rate shows once this menu is closed" : "The frame rate stays away");
}

void DebugScreenController::OnToggleBatteryLogTool() {
  BatteryMonitor& battery = *App().GetBatteryMonitor();
  battery.IsMonitoringBattery() ? battery.StopBatteryMonitoring() : battery.StartBatteryMonitoring();
  Say(battery.IsMonitoringBattery() ? "The battery is being watched" : "Nobody watches the battery any more");
}

void DebugScreenController::OnProfileEnvironment() {
  const EnvironmentProfile profile = Profiling::ProfileEnvironment(Profiling::GetEnvironmentLayers());
  const auto tell = [](const std::string& text) { LoggingManager::Log("Level Profile: " + text); };
  tell(profile.name);
  tell("Triangles: " + std::to_string(profile.triangleCount));
  tell("Vertices: " + std::to_string(profile.vertexCount));
  tell("Meshes (Draw Calls): " + std::to_string(profile.meshes.size()));
  for (const std::string& warning : profile.warnings) LoggingManager::LogWarning("Level Profile: " + warning);
  Say(profile.name + ": " + std::to_string(profile.triangleCount) + " triangles, " +
      std::to_string(profile.warnings.size()) + " warnings. The log says more.");
}

void DebugScreenController::OnDebugCharacterTextures() {
  std::vector<const Object*> figures;
  for (const Ref<SkinnedRenderer>& body : World::FindAll<SkinnedRenderer>()) {
    Ref<const Object> figure = &body->Owner();
    while (figure && !Profiling::GameObjectIsCharacter(*figure)) figure = figure->Parent();
    if (figure && std::ranges::find(figures, figure.Get()) == figures.end()) figures.push_back(figure.Get());
  }
  for (const Object* figure : figures) {
    const std::optional<CharacterProfile> profile = Profiling::ProfileCharacter(*figure);
    if (!profile) continue;
    LoggingManager::Log("Character Profile: " + profile->name + ", " +
                        std::to_string(profile->TotalTriangleCount()) + " triangles, " +
                        std::to_string(profile->materials.size()) + " materials");
    for (const std::string& warning : profile->warnings)
      LoggingManager::LogWarning("Character Profile: " + warning);
  }
  Say("The log tells of " + std::to_string(figures.size()) + " figures");
}

void DebugScreenController::RemoveOverdrawTool() {
  for (const Ref<FillrateWatch>& watch : World::FindAll<FillrateWatch>()) Object::Destroy(watch);
  for (const Ref<OverdrawCalculator>& tool : World::FindAll<OverdrawCalculator>())
    Object::Destroy(&tool->Owner());
}
