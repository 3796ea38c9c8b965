#pragma once

#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/UIRoot.h"
#include "game/ui/kit/widgets/UIButton.h"

// What a player sees of the user interface, and does to it.
struct Screen {
  static Object& Root() { return UIRoot::Find()->Owner(); }

  static bool Shows(const std::string& text) {
    return std::ranges::any_of(Root().GetAllInTree<Label>(),
                               [&](const Ref<Label>& label) { return label->Text() == text; });
  }
  static Ref<UIButton> ButtonThatSays(const std::string& text) {
    for (const Ref<Label>& label : Root().GetAllInTree<Label>()) {
      const Ref<UIButton> button = label->Owner().GetInParents<UIButton>();
      if (label->Text() == text && button) return button;
    }
    return nullptr;
  }
  // With a finger, in the next frames: it meets whatever lies on top there.
  static void TapOn(const Object& object) {
    const Vec3 middle = object.ToWorld(object.Get<Widget>()->LocalCenter());
    Input::Tap(Vec2(Root().GetInTree<Camera>()->WorldToScreen(middle)));
  }

  // The objects of that name that are switched on, in the world too. "Row3/Claim" is a Claim anywhere below a
  // Row3; a copy goes by the name of its original.
  static std::vector<Ref<Object>> Named(std::string_view name);
  static Vec2 PixelOf(const Object& object);          // where a finger would aim
  static std::string Obstacle(const Object& object);  // why a finger there would miss it; "" if it would not

  static std::vector<std::string> Texts();  // all that can be seen, without markup
  // What nobody should get to see, a line each: a text that is missing or an id, is cut off, has shrunk below
  // 18, spills over its ground or the screen or lies on another; a missing picture; a button off the screen.
  static std::vector<std::string> Flaws();
};
