#include "game/ui/kit/widgets/PulsingGlowSprite.h"

#include "engine/base/Clock.h"
#include "engine/toolkit/Widget.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"

static const Json::Registered<PulsingGlowSprite> registered;

void PulsingGlowSprite::OnFirstFrame() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  const GlobalConfigManager& config = app->GetGlobalConfig();
  _middle = 1.5f * config.buttonGlowPulseMin;
  _swing = 0.5f * config.buttonGlowPulseMin;
  _speed = config.buttonGlowPulseSpeed;
  _target = Owner().Get<Widget>();
}

void PulsingGlowSprite::OnFrame() {
  if (!_target) return;
  _pulseTime += Clock::FrameTime();
  _target->SetTint({1, 1, 1, Clamp01(_middle + std::sin(_pulseTime * _speed) * _swing)});
}
