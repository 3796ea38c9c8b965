#pragma once

#include "engine/drawing/Renderer.h"

// Draws a line around its object's meshes while a camera sees them. Parts tagged "DontOutline" are left out.
class OutlineSlot final : public Component, public DrawWatcher {
 public:
  static void Describe(Type<OutlineSlot>& type);

  Color outlineColor;

  const std::vector<Ref<Renderer>>& Renderers() const { return _renderers; }

  void OnCreated() override;
  void OnSwitchedOn() override;
  void OnSwitchedOff() override;
  void OnSeen() override;
  void OnUnseen() override { OnSwitchedOff(); }

 private:
  std::vector<Ref<Renderer>> _renderers;
};
