#pragma once

#include "game/shell/BaseApp.h"

class OstrelApp;

// The last phase: the scene is loaded and its state begins. It never finishes; the next change of scene
// removes it.
class PhaseScenePlay final : public Phase {
 public:
  static constexpr EventName<> ScenePlayEventName{"ScenePlaying"};
  static constexpr EventName<> SceneStopEventName = BaseApp::SceneStopEventName;

  void Setup(BaseApp& hostApp) override;
  void Teardown(BaseApp& hostApp) override;
  PhaseResponse Update(BaseApp& hostApp) override;

 private:
  void Uncover(OstrelApp& app) const;
  void ClampParticles(BaseApp& app) const;

  int32_t _frames = 0;
};
