#pragma once

#include "engine/drawing/Camera.h"
#include "engine/toolkit/Touch.h"

// Lets touches through a camera meet what it shows. With Widgets the highest panel and widget counts, with
// World the nearest collider. Of several cameras the one that draws last is asked first.
JSON_ENUM(TouchKind, Widgets, World);

class UICamera final : public Component {
 public:
  static void Describe(Type<UICamera>& type);

  TouchKind meets = TouchKind::Widgets;
  Ref<Object> focusMark;  // a template: its widget takes the place and size of what a gamepad has selected

  static Ref<UICamera> Main();          // that of the screens; null when there is none
  static std::vector<UICamera*> All();  // that are on, the last to draw first

  Ref<Camera> View() const { return Owner().Get<Camera>(); }
  // What a touch there would meet, and where.
  struct Met {
    Ref<Object> object;
    Vec3 point = Vec3(0);
    Ref<UICamera> camera;
  };
  Met Meet(Vec2 pixel) const;
  // Through the first camera that meets something; else no object, and the point of the first camera.
  static Met MeetAny(Vec2 pixel);

  void OnSwitchedOn() override;
  void OnSwitchedOff() override;

 private:
  Met MeetWidgets(Vec2 pixel, const Camera& view) const;
};
