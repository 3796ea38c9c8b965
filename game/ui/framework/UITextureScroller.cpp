#include "game/ui/framework/UITextureScroller.h"

#include "engine/base/Clock.h"
#include "engine/toolkit/TextureWidget.h"

static const Json::Registered<UITextureScroller> registered;

void UITextureScroller::Describe(Type<UITextureScroller>& type) {
  type.Base<Component>();
  type.Field("X", &UITextureScroller::X);
  type.Field("Y", &UITextureScroller::Y);
}

void UITextureScroller::OnFirstFrame() {
  texture = Owner().Get<TextureWidget>();
}

void UITextureScroller::OnFrame() {
  if (!texture) return;
  const auto wrapped = [](float value) { return value - std::floor(value); };
  Rect shown = texture->TextureRect();
  shown.x = wrapped(shown.x + Clock::FrameTime() * X);
  shown.y = wrapped(shown.y + Clock::FrameTime() * Y);
  texture->SetTextureRect(shown);
}
