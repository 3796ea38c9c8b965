#pragma once

#include "engine/objects/Object.h"

class TextureWidget;

// Scrolls the picture of the texture widget on the same object, by this many widths and heights per second.
class UITextureScroller final : public Component {
 public:
  static void Describe(Type<UITextureScroller>& type);

  float X = 0, Y = 0;

  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  Ref<TextureWidget> texture;
};
