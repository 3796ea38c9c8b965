#pragma once

#include "engine/objects/Object.h"
#include "game/ui/kit/floating/IFloater.h"

class FloatersUIController;
enum class CombatTextBehavior : int32_t;

// A number or a word that pops out of a fighter, and the way in which it moves.
struct CombatText {
  std::string text;  // a text id, or the text itself
  CombatTextBehavior behavior;
  float offset = 0;  // upward, in units of the screen
  float scale = 1;
  float animationSpeed = 1;
};

// Shows one of these texts, and destroys itself afterwards.
class FloatingCombatTextController final : public Component, public IFloater {
 public:
  static void Describe(Type<FloatingCombatTextController>& type);

  Ref<Object> tempTrackObject;  // its place in the world; while that is behind the camera, the text is hidden

  void Follow(Object& anchor);
  void Setup(const CombatText& text, Color mainColor, Color subColor, Action<> finished);
  void MakeRoom();  // moves aside for a newer text; only once

  Ref<Label> FloatingLabel() const override { return label; }
  void OnAnimationEnd() override { Object::Destroy(&Owner()); }
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  Ref<Label> label;
  Ref<Object> container;  // what moves

  Ref<FloatersUIController> _floaters;
  int32_t _floaterID = 0;
  bool _hasMadeRoom = false;
  Action<> _finished;
};
