#pragma once

#include "game/cellar/Listening.h"
#include "game/ui/framework/UIElement.h"

class Label;
class Sprite;
class Tween;
class Widget;

// The name that floats over a room.
class SkyholmLabelUIHub final : public UIElement {
 public:
  static constexpr const char* UIKey = "skyholm.label";
  static void Describe(Type<SkyholmLabelUIHub>& type);

  struct SkyholmLabelParams {
    Ref<EventManager> events;
    std::string labelText;
  };

  Ref<::Label> Label;
  Ref<Sprite> Background;
  float TweenInDuration = 0.05f, TweenOutDuration = 0.4f, TweenOutDelay = 4;

  // How far something that floats over a visible room must move sideways to be entirely on the screen.
  static float WayIntoSight(const Object& floater, const Widget& ground);

  void TweenIn() { FadeTo(1, TweenInDuration); }
  void TweenOut(float additionaDelay);  // after a while, unless the player moves the camera before that

  void OnEnter(int32_t direction, const std::any& param) override;
  void OnLateFrame() override;

 private:
  void FadeTo(float alpha, float duration);
  void FadeOut() { FadeTo(0, TweenOutDuration); }
  void Stay();

  Listening _heard;
  Ref<Tween> _wait;
};
