#pragma once

#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "tests/engine/Fixtures.h"

// A small picture without a window, and a camera that looks at the x-y plane. One unit is one pixel, and the
// origin is in the middle.
class PictureTest : public WorldTest {
 protected:
  static constexpr int32_t Width = 64, Height = 32;

  PictureTest() {
    Graphics::Settings settings;
    settings.samples = 0;
    opened = Graphics::Open(settings);
    Graphics::SetSize(Width, Height);
    const Ref<Object> object = Object::Create("Camera");
    object->SetPosition({0, 0, -10});
    camera = &object->Add<Camera>();
    camera->orthographic = true;
    camera->orthographicSize = Height / 2;
    camera->clear = CameraClear::Color;
    camera->background = {0, 0, 0, 1};
  }
  ~PictureTest() override { Graphics::SetSize(1280, 720); }

  void SetUp() override { ASSERT_TRUE(opened); }

  // The color at this point of the x-y plane in the last frame.
  static std::string At(float x, float y) {
    const Image picture = Graphics::Read(0, 0, 0, Width, Height);
    return picture.At(FloorToInt(x) + Width / 2, FloorToInt(y) + Height / 2).Text();
  }

  bool opened = false;
  Ref<Camera> camera;
};
