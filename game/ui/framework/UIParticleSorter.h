#pragma once

#include "engine/objects/Object.h"

class Renderer;
class Widget;

// Draws the particles of its object, and of everything below it, in front of a widget, level with it or
// behind it. The widget may be anywhere in the tree.
class UIParticleSorter final : public Component {
 public:
  JSON_MEMBER_ENUM(Position, InFront, SameLayer, Behind);
  static void Describe(Type<UIParticleSorter>& type);

  Ref<Widget> targetToSortOn;
  Position position = Position::InFront;
  bool continuous = false;  // otherwise it sorts once, when first drawn, and switches itself off

  void ForceParticleSort();  // the widget must have been drawn
  void ForceParticleSort(int32_t baseRenderQueue);
  void SetParticleSort(int32_t renderQueue);

  void OnFirstFrame() override { FindRenderers(); }
  void OnLateFrame() override;

 private:
  void FindRenderers();
  int32_t QueueBeside(int32_t baseRenderQueue) const;

  std::vector<Ref<Renderer>> particleRenderers;  // all there are, unless the layout names some
  int32_t _currentRenderQueue = -1;
};
