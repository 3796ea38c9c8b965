#include "game/ui/kit/tooltips/InspectTooltipHub.h"

#include "engine/base/Clock.h"
#include "engine/input/Input.h"
#include "engine/toolkit/Label.h"
#include "game/cellar/Statistics.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"

static const Json::Registered<InspectTooltipHub> registered;

namespace {

bool IsTouching() {
  const auto clicks = [](const Finger& button) { return button.id == Finger::Mouse && button.began; };
  return !Input::Fingers().empty() || std::ranges::any_of(Input::MouseButtons(), clicks);
}

}  // namespace

void InspectTooltipHub::Describe(Type<InspectTooltipHub>& type) {
  type.Base<FingerCard>();
  type.Field("InspectName", &InspectTooltipHub::InspectName);
  type.Field("Container", &InspectTooltipHub::Container);
  type.Operation("Inspect", &InspectTooltipHub::Inspect);
  type.Operation("Block", &InspectTooltipHub::Block);
  type.Operation("Mute", &InspectTooltipHub::Mute);
  type.Operation("Hide", &InspectTooltipHub::Hide);
}

void InspectTooltipHub::Setup(const std::string& inspectName, const std::string& id,
                              const std::string& previousMenuName, Action<> inspectAction,
                              Action<> blockAction, Action<> muteAction) {
  InspectName->SetText(inspectName);
  _profileID = id;
  _menuName = previousMenuName;
  _inspectAction = std::move(inspectAction);
  _blockAction = std::move(blockAction);
  _muteAction = std::move(muteAction);
  _shownInFrame = Clock::FrameNumber();
  Place();
  Owner().SetActive(true);
}

void InspectTooltipHub::Place() {
  const Vec2 finger = FingerPosition(), topLeft = TopLeftLimit(), bottomRight = BottomRightLimit();
  const float x = finger.x > 0 ? Within(finger.x, topLeft.x, std::min(finger.x - SideStep(), bottomRight.x))
                               : Within(finger.x, std::max(finger.x + SideStep(), topLeft.x), bottomRight.x);
  Container->Owner().SetPosition({x, Within(finger.y, bottomRight.y, topLeft.y), 0});
}

bool InspectTooltipHub::Covers(Vec2 point) const {
  const Object& border = clickBorder->Owner();
  const Vec2 size =
      (Vec2(clickBorder->Width(), clickBorder->Height()) + borderMargin) * Vec2(border.WorldScale());
  const Vec2 low = Vec2(border.Position()) - size * 0.5f;
  return Rect{low.x, low.y, size.x, size.y}.Contains(point);
}

void InspectTooltipHub::OnSwitchedOn() {
  App().GetUIManager().GetInputDispatcher().RegisterReceiver(this);
}

void InspectTooltipHub::OnSwitchedOff() {
  if (const Ref<OstrelApp> app = OstrelApp::Instance())
    app->GetUIManager().GetInputDispatcher().UnregisterReceiver(this);
}

// In its first frame, the tap that opened the card is still listed, and that was outside of the card.
void InspectTooltipHub::OnFrame() {
  if (Clock::FrameNumber() == _shownInFrame) return;
  if (Input::Wheel() != 0 || (IsTouching() && !Covers(FingerPosition()))) Hide();
}

void InspectTooltipHub::Inspect() {
  if (_inspectAction)
    Statistics::Current().TrackInspectProfile(InspectName->Text(), _profileID, _menuName, "inspect");
  RunAndHide(_inspectAction);
}

void InspectTooltipHub::RunAndHide(const Action<>& action) {
  action();
  if (!Gone()) Hide();
}
