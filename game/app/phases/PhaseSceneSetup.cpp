#include "engine/objects/Scene.h"
#include "game/assets/AssetManager.h"
#include "game/assets/BundledAtlasManager.h"
#include "game/battle/OutpostManager.h"
#include "game/combat/view/BattleManager.h"
#include "game/combat/view/BattleStage.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/profile/Profile.h"
#include "game/system/loading/BootScreenHub.h"
#include "game/system/loading/LoadingScreenUC.h"
#include "game/ui/framework/popups/FadeToColorController.h"

namespace {

// Loads the scene of the present transition, and the assets that a battle in it needs.
class PhaseSceneSetup final : public Phase {
 public:
  void Setup(BaseApp& hostApp) override;
  void Teardown(BaseApp& hostApp) override;
  PhaseResponse Update(BaseApp& hostApp) override;

 private:
  const std::string& TargetSceneName() const { return _app->GetNextTransition().value().NextSceneID; }
  Routine Load();
  Routine LoadSceneAssets(std::string scene);
  Routine LoadScene(std::string scene);

  OstrelApp* _app = nullptr;
  AssetHandle<Asset> _sceneAssets;
  Ref<BattleAssetManager> _battleAssets;  // if the scene is for a battle
  bool _assetsAreThere = false;
  std::optional<std::string> _loadedScene;
};
const Json::Registered<PhaseSceneSetup> registered;

void PhaseSceneSetup::Setup(BaseApp& hostApp) {
  _app = static_cast<OstrelApp*>(&hostApp);
  _app->GetEventManager().QueueEvent(BootScreenHub::ClearDownloadStateEventName);
  _app->GetEventManager().QueueEvent(BootScreenHub::SetStatusMessageEventName, "tf_loading_assets");
  _app->CoroutineRunner().Start(Load(), this);
}

Phase::PhaseResponse PhaseSceneSetup::Update(BaseApp&) {
  if (!_loadedScene) return PhaseResponse::Normal;
  if (*_loadedScene == TargetSceneName()) return PhaseResponse::Finished;
  // Another transition has replaced this one. Its state must not begin in the wrong scene.
  _loadedScene.reset();
  _app->CoroutineRunner().Start(Load(), this);
  return PhaseResponse::Normal;
}

Routine PhaseSceneSetup::Load() {
  co_await NextFrame();
  // An empty scene in between, so that the old one and the new one are never in memory together.
  if (!_app->CurrentSceneID().empty()) Scene::Load(_app->GetGlobalConfig().levelLoadScene);
  co_await NextFrame();

  _app->GetEventManager().QueueEvent(OstrelApp::phaseStatusUpdateName, "Preloading assets...");
  _app->GetLoadingScreenController().CountFromNow();
  const std::string scene = TargetSceneName();
  _app->GetBundledAtlasManager().Setup(_app->GetAssetManager());
  if (const auto battle = _app->GetProfile().OutpostManager().CurrentBattleInstance;
      battle && !scene.empty()) {
    _battleAssets = &_app->GetBattleManager().Stage()->BattleAssetManager();
    _battleAssets->Setup(battle.get());
  }
  // Scenes that come with the package need nothing more.
  if (_app->GetAssetManager().AssetExistsInBundle(scene)) co_await LoadSceneAssets(scene);
  while (_battleAssets && !_battleAssets->AllBundlesDownloaded()) co_await NextFrame();
  if (!scene.empty() && scene != Scene::OpenName()) co_await LoadScene(scene);
  while (_battleAssets && !_battleAssets->AllCharactersReady()) co_await NextFrame();
  _loadedScene = scene;
}

Routine PhaseSceneSetup::LoadSceneAssets(std::string scene) {
  const Action<AssetHandle<Asset>> loaded(this, [this](const AssetHandle<Asset>& handle) {
    _sceneAssets = handle;
    if (!handle.Error().empty()) return _app->AssetSystemPanic(handle.Error());
    _assetsAreThere = true;
  });
  _assetsAreThere = false;
  _app->GetAssetManager().LoadAssetAsync<Asset>(scene, loaded, true);
  while (!_assetsAreThere) co_await NextFrame();
}

Routine PhaseSceneSetup::LoadScene(std::string scene) {
  const std::shared_ptr<SceneLoad> load = Scene::LoadAsync(scene);
  load->SetHeld(true);
  while (load->Progress() < 0.9f) co_await NextFrame();
  const Action<> open([load] { load->SetHeld(false); });
  if (const Ref<FadeToColorController> cover = _app->GetSceneCover()) {
    cover->FadeOut(Color{0, 0, 0, 1}, 0.2f, open);
  } else {
    open();
  }
  while (!load->Done()) co_await NextFrame();
  co_await NextFrame();
}

void PhaseSceneSetup::Teardown(BaseApp&) {
  _sceneAssets.Release();
  if (_battleAssets) {
    _app->GetBattleManager().TeardownBattle();
    _battleAssets->Teardown();
  }
  _app->GetBundledAtlasManager().Teardown();
}

}  // namespace
