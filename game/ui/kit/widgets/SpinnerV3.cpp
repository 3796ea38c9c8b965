#include "game/ui/kit/widgets/SpinnerV3.h"

#include "engine/base/Clock.h"
#include "engine/toolkit/Widget.h"

static const Json::Registered<SpinnerV3> registered;
static const Json::Registered<SpinnerDot> registeredDot;

namespace {

Quat Clockwise(float degrees) {
  return AngleAxis(degrees, Vec3(0, 0, -1));
}

}  // namespace

void SpinnerV3::Describe(Type<SpinnerV3>& type) {
  type.Base<Component>();
  type.Field("dotTemplate", &SpinnerV3::dotTemplate);
  type.Field("numDots", &SpinnerV3::numDots);
  type.Field("spinSpeed", &SpinnerV3::spinSpeed);
  type.Field("dotAnimTime", &SpinnerV3::dotAnimTime);
  type.Field("totalAnimationTime", &SpinnerV3::totalAnimationTime);
  type.Field("dotHoldTime", &SpinnerV3::dotHoldTime);
  type.Field("pixelSpread", &SpinnerV3::pixelSpread);
  type.Field("Colors", &SpinnerV3::Colors);
}

void SpinnerV3::OnCreated() {
  for (int32_t i = 1; i < numDots; ++i) Object::Copy(dotTemplate->Owner(), &Owner())->SetLocalScale(Vec3(0));
  Owner().SetLocalPosition(Vec3(0));
  _dotScripts = Owner().GetAllInTree<SpinnerDot>();
  for (size_t i = 0; i < _dotScripts.size(); ++i) {
    SpinnerDot& dot = *_dotScripts[i];
    dot.spinner = this;
    dot.offset = static_cast<float>(i) * totalAnimationTime / static_cast<float>(std::max(1, numDots) * 3);
    const Quat turn = Clockwise(static_cast<float>(i) * 360 / static_cast<float>(_dotScripts.size()));
    dot.Owner().SetLocalPosition(turn * Vec3(0, pixelSpread, 0));
    dot.Owner().SetLocalRotation(turn);
  }
}

void SpinnerV3::OnFrame() {
  Owner().SetLocalRotation(Normalize(Clockwise(Clock::FrameTime() * spinSpeed) * Owner().LocalRotation()));
}

void SpinnerV3::CollectSceneObjects(std::vector<Ref<Object>>& list) const {
  for (size_t i = 0; i + 1 < _dotScripts.size(); ++i) list.emplace_back(&_dotScripts[i]->Owner());
}

// --- a dot

void SpinnerDot::OnFirstFrame() {
  _widget = Owner().Get<Widget>();
  AdvanceColor();
  Show(0);
}

void SpinnerDot::OnFrame() {
  _timer += Clock::FrameTime();
  const float part = spinner->dotAnimTime > 0 ? Clamp01(_timer / spinner->dotAnimTime) : 1;
  switch (_state) {
    case DotState::Wait:
      Passes(offset, DotState::ScaleUp);
      break;
    case DotState::ScaleUp:
      Show(part);
      Passes(spinner->dotAnimTime, DotState::Pause);
      break;
    case DotState::Pause:
      Passes(spinner->dotHoldTime, DotState::ScaleDown);
      break;
    case DotState::ScaleDown:
      Show(1 - part);
      if (Passes(spinner->dotAnimTime, DotState::ScaleUp)) AdvanceColor();
      break;
  }
}

// Time that is left over from one state counts for the next.
bool SpinnerDot::Passes(float seconds, DotState next) {
  if (_timer <= seconds) return false;
  _timer -= seconds;
  _state = next;
  return true;
}

void SpinnerDot::AdvanceColor() {
  const std::vector<Color>& colors = spinner->Colors;
  if (colors.empty()) return;
  _colorIndex = (_colorIndex + 1) % colors.size();
  _fullAlpha = colors[_colorIndex].a;
  _widget->SetTint(colors[_colorIndex]);
  _widget->SetAlpha(0);
}

void SpinnerDot::Show(float part) {
  Owner().SetLocalScale(Vec3(part));
  _widget->SetAlpha(part * _fullAlpha);
}
