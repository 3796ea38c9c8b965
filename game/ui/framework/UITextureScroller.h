#pragma once

#include "engine/objects/Object.h"

class TextureWidget;

// Lets the picture of the texture widget on the same object run, so many times its width and height a second.
class UITextureScroller final : public Component {
 public:
  static void Describe(Type<UITextureScroller>& type);

  float X = 0, Y = 0;

  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  Ref<TextureWidget> texture;
};
