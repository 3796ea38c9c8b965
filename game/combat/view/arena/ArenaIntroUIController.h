#pragma once

#include "game/ui/framework/UIElement.h"

class Label;
class Widget;

// The banner that names the arena, or a boss. It slides in, waits, fades out and closes itself.
class ArenaIntroUIController final : public UIElement {
 public:
  static constexpr const char* UIKey = "combat.arenaIntro";

  struct TextDefinition {
    std::string title, detail;
    Action<> onDone;
  };
  static void Describe(Type<ArenaIntroUIController>& type);

  static void Show(TextDefinition text);
  static void Announce(TextDefinition text);  // on the layer of the pop-ups

  Ref<Label> titleLabel, detailLabel;
  Ref<Widget> bgBar;
  float bgBarGoalOpacity = 1;
  float bgBarDuration = 1.5f, titleDuration = 1.5f, detailDuration = 1.5f;
  float pauseDuration = 2, fadeOutDuration = 1;

  void OnEnter(int32_t direction, const std::any& param) override;
  void OnBack() override {}

 private:
  Routine Play(TextDefinition text);
  void SlideIn(Widget& widget, float from, float duration) const;
};
