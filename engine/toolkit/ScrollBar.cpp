#include "engine/toolkit/ScrollBar.h"

#include "engine/toolkit/Touch.h"

static const Json::Registered<ScrollBar> registered;

void ScrollBar::Describe(Type<ScrollBar>& type) {
  type.Base<Slider>();
  type.Field("barSize", &ScrollBar::_barSize);
}

void ScrollBar::SetBarSize(float size) {
  size = std::clamp(size, 0.08f, 1.0f);  // leaves something to take hold of
  if (std::exchange(_barSize, size) != size) Redraw();
}

void ScrollBar::Redraw() {
  if (!foreground) return;
  const bool fromEnd = Direction() == BarDirection::RightToLeft || Direction() == BarDirection::TopToBottom;
  const float free = 1 - _barSize;
  const float begin = free * (fromEnd ? 1 - Value() : Value());
  foreground->SetDrawRegion(Horizontal() ? Vec4(begin, 0, begin + _barSize, 1)
                                         : Vec4(0, begin, 1, begin + _barSize));
  const Ref<Widget> groove = Owner().Get<Widget>();
  for (const Ref<Widget>& part : {groove, Ref<Widget>(foreground)}) {
    if (part) part->SetAlpha(_barSize >= 1 ? 0.0f : 1.0f);
  }
}

void ScrollBar::OnPress(bool down) {
  if (!Enabled()) return;
  if (!down) return onDragFinished.Run();
  const float middle = Value() * (1 - _barSize) + _barSize * 0.5f;
  _grip = ValueAt(Touch::Now().position) - middle;
  if (std::abs(_grip) > _barSize * 0.5f) _grip = 0;
  OnDrag(Vec2(0));
}

void ScrollBar::OnDrag(Vec2) {
  if (!Enabled() || _barSize >= 1) return;
  SetValue((ValueAt(Touch::Now().position) - _grip - _barSize * 0.5f) / (1 - _barSize));
}
