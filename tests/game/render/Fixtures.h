#pragma once

#include "engine/content/Resources.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Quality.h"
#include "engine/objects/Layout.h"
#include "json/Parser.h"
#include "tests/engine/Fixtures.h"

inline Ref<Object> ShowLayout(const std::string& layout) {
  const Template read(Layout::Read(Json::Parser::Parse(layout), "test"));
  return Object::Copy(read.Root());
}

// A small picture of a white ground, seen by a camera from above at an angle. Tests write scenes as layouts,
// and read pixels by their position in the world.
class SceneTest : public WorldTest {
 protected:
  SceneTest() {
    opened = Graphics::Open({});
    Graphics::SetSize(160, 120);
    Quality::Set({.samples = 0});
    camera =
        ShowLayout(R"({"tag": "MainCamera", "position": [0, 8, -8], "rotation": [45, 0, 0], "components": [
        {"class": "Camera", "orthographic": true, "orthographicSize": 3, "clear": "Color", "background": "#FFFFFF"}]})")
            ->Get<Camera>();
  }
  ~SceneTest() override {
    Quality::Set({});
    Graphics::SetSize(1280, 720);
  }
  void SetUp() override { ASSERT_TRUE(opened); }
  void TearDown() override { EXPECT_EQ(problems, std::vector<std::string>()); }

  static Image Picture() { return Graphics::Read(0, 0, 0, Graphics::Width(), Graphics::Height()); }
  Color At(Vec3 world) const {
    const Vec3 pixel = camera->WorldToScreen(world);
    return Picture().At(FloorToInt(pixel.x), FloorToInt(pixel.y));
  }
  float BrightnessAt(Vec3 world) const {
    const Color color = At(world);
    return (color.r + color.g + color.b) / 3;
  }
  template <class F>
  static int32_t CountPixels(F counts) {
    const Image picture = Picture();
    int32_t count = 0;
    for (int32_t y = 0; y < picture.height; ++y) {
      for (int32_t x = 0; x < picture.width; ++x) count += counts(picture.At(x, y));
    }
    return count;
  }

  bool opened = false;
  Ref<Camera> camera;
};
