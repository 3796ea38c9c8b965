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
};
