#include "game/hub/SkyholmEdgeArrow.h"

#include "engine/base/Clock.h"
#include "engine/input/Input.h"
#include "engine/objects/References.h"
#include "game/cellar/OptionsManager.h"
#include "game/combat/view/camera/CombatCamera.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/hub/CombatCameraDollyStrategy.h"
#include "game/hub/SkyholmState.h"
#include "game/tutorial/FTUEManager.h"

static const Json::Registered<SkyholmEdgeArrow> registered;

static constexpr float moment = 1.5f;  // seconds until it disappears

void SkyholmEdgeArrow::Describe(Type<SkyholmEdgeArrow>& type) {
  type.Base<Component>();
  JSON_FIELDS(SkyholmEdgeArrow, arrow, end);
  type.Operation("Go", &SkyholmEdgeArrow::Go);
}

Ref<CombatCameraDollyStrategy> SkyholmEdgeArrow::View() {
  const Ref<SkyholmState> hub = SkyholmState::Current();
  const Ref<CombatCamera> camera = hub ? hub->SkyholmCamera() : nullptr;
  return camera ? As<CombatCameraDollyStrategy>(camera->CurrentStrategy()) : nullptr;
}

void SkyholmEdgeArrow::OnSwitchedOn() {
  _isKnown = App().GetOptionsManager().GetBoolSlow(KnownKey(), false);
}

void SkyholmEdgeArrow::OnFrame() {
  constexpr float inSight = 0.3f;
  const Ref<CombatCameraDollyStrategy> view = View();
  const bool isThere = view && std::abs(view->Place() - end) < inSight;
  if (isThere && view->IsDragged() && !std::exchange(_isKnown, true))
    App().GetOptionsManager().SetBoolSlow(KnownKey(), true);
  _untilGone = isThere ? _untilGone - Clock::FrameTime() : moment;
  const bool canDrag = Input::Scheme() != ControlScheme::Controller;
  arrow->SetActive(view && _untilGone > 0 && !(_isKnown && canDrag) &&
                   App().GetFTUEManager().IsFTUEComplete());
}

// From the other end, this goes only as far as the middle, where home is.
void SkyholmEdgeArrow::Go() {
  constexpr float home = 0.5f, farAway = 0.7f;
  _untilGone = moment;
  if (const Ref<CombatCameraDollyStrategy> view = View())
    view->DriftTo(std::abs(view->Place() - end) > farAway ? home : end);
}
