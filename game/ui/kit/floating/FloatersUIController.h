#pragma once

#include "game/ui/framework/UIElement.h"

// Keeps flat elements over points of the 3D scene: names and locks of rooms, bars over fighters. The scene
// has one of these. Its users search for it, and do without it if there is none.
class FloatersUIController final : public UIElement {
 public:
  JSON_MEMBER_ENUM(FloaterType, None, Combatant, HealthBars, FloatingText, Other);
  static constexpr const char* UIKey = "floaters";
  static constexpr int32_t noHandle = -1;
  static void Describe(Type<FloatersUIController>& type);

  void OnEnter(int32_t direction, const std::any& param) override;

  void EnableLayer(int32_t layer);  // layers are numbers; the floaters of one are shown and hidden together

  // The floater becomes this screen's child and follows the object, until it is unbound with the returned
  // handle. A timed one is removed as soon as everything is hidden.
  int32_t BindFloaterToObject(const Ref<Object>& followed, const Ref<Object>& floater, int32_t layer,
                              bool isTimed);
  void UnbindFloater(int32_t handle);

  void HideAll();
  void ShowAll();

  void OnLateFrame() override;

  // --- used only by tests so far
  void DisableLayer(int32_t layer);
  bool IsLayerActive(int32_t layer) const { return _mask & Bit(layer); }
  void UnbindAllFloatersFromObject(const Ref<Object>& followed);
  void FadeAll(float alpha);

 private:
  struct TrackedObject {
    Ref<Object> followed, floater;
    uint32_t mask = 0;
    int32_t id = 0;
    bool isTimed = false;
  };
  static uint32_t Bit(int32_t layer) { return 1u << (layer & 31); }
  void ApplyMask();

  std::vector<TrackedObject> _floaters;
  uint32_t _mask = 0;
  int32_t _nextHandle = 0;
};
