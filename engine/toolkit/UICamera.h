#pragma once

#include "engine/drawing/Camera.h"
#include "engine/toolkit/Touch.h"

// Lets touches hit what a camera shows: with Widgets, the highest panel and widget; with World, the nearest
// collider. Of several cameras, the one that draws last comes first.
JSON_ENUM(TouchKind, Widgets, World);

class UICamera final : public Component {
 public:
  static void Describe(Type<UICamera>& type);

  TouchKind meets = TouchKind::Widgets;
  Ref<Object> focusMark;  // a template: its widget takes the place and size of what a gamepad has selected

  static Ref<UICamera> Main();          // that of the screens; null if there is none
  static std::vector<UICamera*> All();  // that are on, the last to draw first

  Ref<Camera> View() const { return Owner().Get<Camera>(); }
  // What a touch would hit there, and where.
  struct Met {
    Ref<Object> object;
    Vec3 point = Vec3(0);
    Ref<UICamera> camera;
  };
  Met Meet(Vec2 pixel) const;
  // Uses the first camera that hits something. If none does, it has no object, and the first one's point.
  static Met MeetAny(Vec2 pixel);

  void OnSwitchedOn() override;
  void OnSwitchedOff() override;

 private:
  Met MeetWidgets(Vec2 pixel, const Camera& view) const;
};
