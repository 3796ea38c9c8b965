#include "engine/toolkit/Slider.h"

#include "engine/toolkit/Touch.h"

static const Json::Registered<Slider> registered;

void Slider::Describe(Type<Slider>& type) {
  type.Base<ProgressBar>();
  type.Field("onDragFinished", &Slider::onDragFinished);
  type.Operation("OnPress", &Slider::OnPress);
  type.Operation("OnDrag", &Slider::OnDrag);
  type.Operation("OnScroll", &Slider::OnScroll);
}

void Slider::OnFirstFrame() {
  Redraw();
  RunHandlers();
}

void Slider::OnPress(bool down) {
  if (!Enabled()) return;
  if (down) {
    SetValue(ValueAt(Touch::Now().position));
  } else {
    onDragFinished.Run();
  }
}

void Slider::OnDrag(Vec2) {
  if (Enabled()) SetValue(ValueAt(Touch::Now().position));
}

void Slider::OnScroll(float amount) {
  if (Enabled()) Step(amount);
}

void Slider::Step(float steps) {
  SetValue(Value() + steps / static_cast<float>(NumberOfSteps() > 1 ? NumberOfSteps() - 1 : 20));
  onDragFinished.Run();
}
