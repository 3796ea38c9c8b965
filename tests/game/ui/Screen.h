#pragma once

#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/UIRoot.h"
#include "game/ui/kit/widgets/UIButton.h"

// Lets tests see and use the user interface like a player.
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
  // Taps on it in the next frames. If something else lies on top, that gets the tap.
  static void TapOn(const Object& object) {
    const Vec3 middle = object.ToWorld(object.Get<Widget>()->LocalCenter());
    Input::Tap(Vec2(Root().GetInTree<Camera>()->WorldToScreen(middle)));
  }

  // All active objects with this name, including those in the world. "Row3/Claim" finds every Claim that is
  // anywhere below a Row3. A copy has the name of its original.
  static std::vector<Ref<Object>> Named(std::string_view name);
  static Vec2 PixelOf(const Object& object);          // where a player would tap
  static std::string Obstacle(const Object& object);  // why a tap there would miss it; "" if it would not

  static std::vector<std::string> Texts();  // all visible texts, without markup
  // Visible flaws, one per line: a text that is missing, an id, cut off, smaller than 18, or that runs over
  // its background, the screen's edge or another text; a missing picture; a button off the screen.
  static std::vector<std::string> Flaws();
};
