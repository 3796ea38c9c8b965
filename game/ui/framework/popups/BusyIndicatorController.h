#pragma once

#include "engine/objects/Object.h"

class Texture;
class TextureWidget;
class Widget;

// A card that spins while the player waits. It gets a new face whenever only its edge is visible.
class BusyIndicatorController final : public Component {
 public:
  static void Describe(Type<BusyIndicatorController>& type);

  void OnFirstFrame() override { ApplyNextFace(); }
  void OnFrame() override;

 private:
  void ApplyNextFace();

  Ref<TextureWidget> SideA;
  Ref<Widget> SpinContainer;
  std::vector<Ref<Texture>> TextureList;
  float SpinSpeed = 2;  // seconds per turn
  float TurnoverPadding = 0.01f;

  size_t _currentTextureIndex = 0;
  double _lastFlip = 0;
};
