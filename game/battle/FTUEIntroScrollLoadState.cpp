#include "game/battle/FTUEIntroScrollLoadState.h"

#include "game/battle/OutpostManager.h"
#include "game/battle/TurnBasedCombatReadyState.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/combat/view/BattleManager.h"
#include "game/combat/view/BattleStage.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "game/tutorial/BrimmelLogoController.h"
#include "game/tutorial/TextScrollManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/FadeToColorController.h"
#include "game/ui/kit/widgets/TextScrollUIController.h"

static const Json::Registered<FTUEIntroScrollLoadState> registered;

static constexpr Color black{0, 0, 0, 1};

void FTUEIntroScrollLoadState::InitializeState(std::shared_ptr<BattleInstance> battle,
                                               const std::optional<std::string>& textScrollId,
                                               const std::string& sceneName, float logoWaitTime) {
  _battle = std::move(battle);
  SetSceneID(sceneName.empty() ? "StaticIrskOvantheFTUEIntroScreen" : sceneName);
  _textScrollId = textScrollId.value_or("IntroTextScroll");
  _logoWaitTime = logoWaitTime > 0 ? logoWaitTime : 7;
  LoggingManager::Log("Initialize FTUE intro scroll load state with text scroll '" + _textScrollId +
                      "', scene '" + SceneID() + "', and logo wait time " + std::to_string(_logoWaitTime));
}

void FTUEIntroScrollLoadState::OnStateEntered(const std::any&) {
  App().GetUIManager().DismissAllFromLayer(UILayerEnums::ZozErevTopBarLayer);
  App().GetUIManager().DismissAllFromLayer(UILayerEnums::DefaultScreenLayer);
  App().GetFadeToColor()->FadeOut(black, 0, {});
  _textScrollComplete = _dataDownloadComplete = _downloads = false;
  App().CoroutineRunner().Start(PlayIntro(), this);
  App().GetEventManager().TriggerEvent(EnteredStateEventName);
}

Routine FTUEIntroScrollLoadState::PlayIntro() {
  App().GetFadeToColor()->FadeIn(black, 0, {});
  const auto isThere = std::make_shared<bool>(false), hasFaded = std::make_shared<bool>(false);
  const auto logo = std::make_shared<BrimmelLogoController::Param>();
  logo->waitDuration = _logoWaitTime;
  logo->withFadedBackground = false;
  logo->onInstantiated = [isThere] { *isThere = true; };
  logo->onFinished = [hasFaded] { *hasFaded = true; };
  const Ref<Object> screen =
      App().GetUIManager().AppendToLayer(UILayerEnums::DefaultPopupLayer, BrimmelLogoController::UIKey, logo);
  co_await NextFrame();
  while (screen && !*isThere) co_await NextFrame();
  StartDataDownload();
  co_await NextFrame();
  while (screen && !*hasFaded) co_await NextFrame();
  App().GetUIManager().RemoveFromLayer(UILayerEnums::DefaultPopupLayer, screen);

  if (_textScrollId.empty()) {
    _textScrollComplete = true;
  } else {
    App().GetTextScrollManager().PlayTextScrollWithoutFades(
        _textScrollId, {this, &FTUEIntroScrollLoadState::OnTextScrollComplete}, _dataDownloadComplete);
  }
}

void FTUEIntroScrollLoadState::StartDataDownload() {
  OutpostManager& battles = App().GetProfile().OutpostManager();
  battles.AddNewBattleInstance(_battle);
  battles.CurrentBattleInstance = _battle;
  _downloads = _battle != nullptr;
  _dataDownloadComplete = !_downloads;
  if (_downloads) App().GetBattleManager().Stage()->BattleAssetManager().Setup(_battle.get());
}

void FTUEIntroScrollLoadState::OnUpdate() {
  if (_downloads && !_dataDownloadComplete) {
    if (!App().GetBattleManager().Stage()->BattleAssetManager().AllBundlesDownloaded()) return;
    LoggingManager::Log("Data has finished downloading");
    _dataDownloadComplete = true;
    if (!_textScrollComplete)
      App().GetEventManager().QueueEvent(TextScrollUIController::SetScrollSkippableStateEventName, true);
  }
  if (_dataDownloadComplete && _textScrollComplete) SwitchToCombatState();
}

void FTUEIntroScrollLoadState::OnTextScrollComplete() {
  _textScrollComplete = true;
  LoggingManager::Log("Text scroll has finished");
  if (!_dataDownloadComplete) App().GetFadeToColor()->FadeOut(black, 0.3f, {});
}

void FTUEIntroScrollLoadState::SwitchToCombatState() {
  const auto ready =
      App().GetGameStateManager().GetState<TurnBasedCombatReadyState>(TurnBasedCombatReadyState::StateKey);
  ready->InitializeState(_battle);
  ready->OnStartBattleServerCallResponse();  // the server was not asked
  App().SwitchToState(TurnBasedCombatReadyState::StateKey, _battle->ID);
}

void FTUEIntroScrollLoadState::OnStateExited() {
  const Ref<BattleStage> stage = App().GetBattleManager().Stage();  // gone if the download has failed
  if (std::exchange(_downloads, false) && stage) stage->BattleAssetManager().Teardown();
  App().GetEventManager().TriggerEvent(ExitedStateEventName);
}
