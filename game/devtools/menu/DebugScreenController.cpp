#include "game/devtools/menu/DebugScreenController.h"

#include "engine/base/Clock.h"
#include "engine/device/Device.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/World.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Toggle.h"
#include "game/battle/OutpostManager.h"
#include "game/cellar/AspectRatio.h"
#include "game/cellar/Files.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/combat/view/camera/CombatCamera.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/ArenaPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/devtools/measure/FPSCounterUIController.h"
#include "game/net/client/InfoService.h"
#include "game/net/client/NimbralNet.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/widgets/TabRow.h"

static const Json::Registered<DebugScreenController> registered;

static int32_t lastTab = 0;  // kept until the program ends

void DebugScreenController::Describe(Type<DebugScreenController>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(DebugScreenController, tabs, pages, statusLabel, fpsLabel, buildNumberLabel, buildIdLabel,
              arenaPrototype, environmentLabel, infoServiceLabel, platformLabel, transactionLabel, uuidLabel,
              nextOpponentLabel, cameraLabel, protoDBLabel, screenAspectRatioLabel, assetServerLabel);
  type.Operation("OnCloseClick", &DebugScreenController::OnCloseClick);
  DescribeCheats(type);
  DescribeBattle(type);
  DescribeStory(type);
  DescribeTools(type);
  DescribeDisplays(type);
}

OstrelApp& DebugScreenController::App() {
  return *OstrelApp::Instance();
}

// --- opening and closing

bool DebugScreenController::IsOpen() {
  return World::FindFirst<DebugScreenController>() != nullptr;
}

void DebugScreenController::Show() {
  if (!IsOpen()) App().GetUIManager().AppendToLayer(UILayerEnums::DebugLayer, UIKey);
}

void DebugScreenController::OnCloseClick() {
  App().GetUIManager().RemoveFromLayer(UILayerEnums::DebugLayer, &Owner());
}

void DebugScreenController::OnEnter(int32_t, const std::any&) {
  App().GetUIManager().GetInputDispatcher().RegisterReceiver(this);
  _showsCounter = FPSCounterUIController::IsVisible;
  FPSCounterUIController::Hide();
  ShowSwitches();
  FillCutscenes();
  FillTools();
  tabs->Setup(static_cast<int32_t>(pages.size()), {this, &DebugScreenController::ShowTab});
  ShowTab(lastTab);
  ShowFacts();
  Say("");
}

void DebugScreenController::OnExit(int32_t) {
  if (_showsCounter) FPSCounterUIController::Show();
  if (const Ref<OstrelApp> app = OstrelApp::Instance())
    app->GetUIManager().GetInputDispatcher().UnregisterReceiver(this);
}

void DebugScreenController::ShowSwitches() {
  ShowBattleSwitches();
  ShowDisplaySwitches();
  forceSeenAllToggle->SetValue(!App().GetGlobalConfig().enableFTUE);
}

void DebugScreenController::ShowTab(int32_t index) {
  lastTab = index;
  tabs->Select(index);
  for (size_t i = 0; i < pages.size(); ++i) pages[i]->SetActive(static_cast<int32_t>(i) == index);
}

void DebugScreenController::Say(const std::string& text) {
  statusLabel->SetText(text);
}

// --- information about this run

void DebugScreenController::OnFrame() {
  constexpr double interval = 0.5;
  ++_frames;
  const double now = Clock::SinceStart();
  if (now - _lastTime < interval) return;
  fpsLabel->SetText(_lastTime > 0 ? std::to_string(std::lround(_frames / (now - _lastTime))) : "-");
  _lastTime = now;
  _frames = 0;
}

void DebugScreenController::ShowFacts() {
  constexpr size_t lettersOfVersion = 12;
  const auto orNone = [](const std::string& text) { return text.empty() ? std::string("-") : text; };
  const auto hostOf = [](std::string_view service) {
    const auto host = App().GetNimbralNet().Endpoint().TryGetServiceHost(service);
    return host ? host->ToString() : "-";
  };
  buildNumberLabel->SetText(App().GetBuildNumber());
  buildIdLabel->SetText(orNone(App().GetBuildId()));
  environmentLabel->SetText(orNone(InfoService::gameServerEnvName));
  infoServiceLabel->SetText(InfoService::baseUrl);
  platformLabel->SetText(std::string(Device::Platform()) + ", " + Device::Model());
  transactionLabel->SetText(hostOf(NimbralServices::Transaction));
  assetServerLabel->SetText(App().GetGlobalConfig().GetAssetHost());
  protoDBLabel->SetText(App().GetVersion(Versions::DataVersion).value_or("-").substr(0, lettersOfVersion));
  uuidLabel->SetText(App().GetMaskedUUID());
  screenAspectRatioLabel->SetText(std::to_string(Graphics::Width()) + " x " +
                                  std::to_string(Graphics::Height()) + ", " +
                                  std::string(Json::NameOf(AspectRatio::GetAspectRatio())).substr(2));
  const Ref<CombatCamera> camera = World::FindFirst<CombatCamera>();
  cameraLabel->SetText(camera ? std::string(Json::NameOf(camera->Mode())) : "-");

  const auto battle = App().GetProfile().OutpostManager().CurrentBattleInstance;
  const auto design =
      battle ? App().GetProtoDB().GetPrototype<ScriptedBattlePrototype>(battle->ScriptedBattle) : nullptr;
  nextOpponentLabel->SetText(
      !battle ? "-" : orNone(battle->IsPVP ? battle->DefenderUserName : battle->ScriptedBattle));
  arenaPrototype->SetText(design ? orNone(design->Arena) : "-");
}
