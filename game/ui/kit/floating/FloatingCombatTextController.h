#pragma once

#include "engine/objects/Object.h"
#include "game/ui/kit/floating/IFloater.h"

class FloatersUIController;
enum class CombatTextBehavior : int32_t;

// A number or a word that pops out of somebody, and how it does so.
struct CombatText {
  std::string text;  // a text id, or ready to show
  CombatTextBehavior behavior;
  float offset = 0;  // upward, in units of the screen
  float scale = 1;
  float animationSpeed = 1;
};

// Shows one of them, and takes itself away afterwards.
class FloatingCombatTextController final : public Component, public IFloater {
 public:
  static void Describe(Type<FloatingCombatTextController>& type);

  Ref<Object> tempTrackObject;  // where in the world it stays; while that is behind the camera, it hides

  void Follow(Object& anchor);
  void Setup(const CombatText& text, Color mainColor, Color subColor, Action<> finished);
  void MakeRoom();  // for a newer text in its place; once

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
