#include "engine/toolkit/ProgressBar.h"

#include "engine/toolkit/Picture.h"
#include "engine/toolkit/UICamera.h"

static const Json::Registered<ProgressBar> registered;

Ref<ProgressBar> ProgressBar::current;

void ProgressBar::Describe(Type<ProgressBar>& type) {
  type.Base<Component>();
  type.Field("value", &ProgressBar::_value);
  type.Field("numberOfSteps", &ProgressBar::_steps);
  type.Field("fillDirection", &ProgressBar::_direction);
  type.Field("foreground", &ProgressBar::foreground);
  type.Field("background", &ProgressBar::background);
  type.Field("thumb", &ProgressBar::thumb);
  type.Field("onChange", &ProgressBar::onChange);
}

void ProgressBar::OnCreated() {
  _value = Clamp01(_value);
  Redraw();
}

// Moves the thumb when anchors have changed the length of the bar.
void ProgressBar::OnLateFrame() {
  if (!thumb || !Track()) return;
  Track()->UpdateAnchors();
  if (Track()->Changes() != _trackChanges) Redraw();
}

float ProgressBar::InSteps(float value) const {
  if (_steps <= 1) return value;
  const auto gaps = static_cast<float>(_steps - 1);
  return static_cast<float>(RoundHalfToEven(value * gaps)) / gaps;
}

void ProgressBar::SetValue(float value) {
  value = value > 0 ? Clamp01(value) : 0;  // NaN counts as 0
  if (value == _value) return;
  const float before = Value();
  _value = value;
  if (Value() == before) return;
  Redraw();
  RunHandlers();
}

void ProgressBar::RunHandlers() {
  const Ref<ProgressBar> before = std::exchange(current, this);
  onChange.Run();
  current = before;
}

void ProgressBar::SetNumberOfSteps(int32_t steps) {
  _steps = steps;
  Redraw();
}

void ProgressBar::SetDirection(BarDirection direction) {
  _direction = direction;
  Redraw();
}

bool ProgressBar::Horizontal() const {
  return _direction == BarDirection::LeftToRight || _direction == BarDirection::RightToLeft;
}

void ProgressBar::Redraw() {
  const float value = Value();
  const bool fromEnd = _direction == BarDirection::RightToLeft || _direction == BarDirection::TopToBottom;
  const float begin = fromEnd ? 1 - value : 0, end = fromEnd ? 1 : value;
  const Ref<Picture> picture = As<Picture>(foreground);
  if (picture && picture->Style() == PictureType::Filled) {
    picture->SetFillsInverted(fromEnd);
    picture->SetFillAmount(value);
  } else if (foreground) {
    foreground->SetDrawRegion(Horizontal() ? Vec4(begin, 0, end, 1) : Vec4(0, begin, 1, end));
  }
  const Ref<Widget> track = Track();
  if (!thumb || !track) return;
  _trackChanges = track->Changes();
  const Rect rect = track->LocalRect();
  const float at = fromEnd ? begin : end;
  const Vec3 place(rect.x + rect.w * (Horizontal() ? at : 0.5f), rect.y + rect.h * (Horizontal() ? 0.5f : at),
                   0);
  const Vec3 local =
      thumb->Parent() ? track->Owner().Carry(place, *thumb->Parent()) : track->Owner().ToWorld(place);
  thumb->SetLocalPosition({local.x, local.y, thumb->LocalPosition().z});
}

float ProgressBar::ValueAt(Vec2 pixel) const {
  const Ref<Widget> track = Track();
  const Ref<UICamera> camera = Touch::EventCamera();
  if (!track || !camera) return _value;
  // Measures between the ends of the bar on the screen.
  const Rect rect = track->LocalRect();
  const auto end = [&](float at) {
    const Vec3 local(rect.x + rect.w * (Horizontal() ? at : 0.5f),
                     rect.y + rect.h * (Horizontal() ? 0.5f : at), 0);
    return Vec2(camera->View()->WorldToScreen(track->Owner().ToWorld(local)));
  };
  const Vec2 from = end(0), way = end(1) - from;
  const float length = glm::dot(way, way);
  if (length <= 0) return _value;
  const float value = Clamp01(glm::dot(pixel - from, way) / length);
  return _direction == BarDirection::RightToLeft || _direction == BarDirection::TopToBottom ? 1 - value
                                                                                            : value;
}
