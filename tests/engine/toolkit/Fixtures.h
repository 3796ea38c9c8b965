#pragma once

#include "engine/content/Resources.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/Layout.h"
#include "engine/toolkit/Panel.h"
#include "engine/toolkit/UICamera.h"
#include "json/Parser.h"
#include "tests/engine/Fixtures.h"

// The root of all screens, in a picture of 1280 x 720. One unit is one pixel; the origin is in the middle.
class ToolkitTest : public WorldTest {
 protected:
  ToolkitTest() {
    Touch::Reset();
    Graphics::SetSize(1280, 720);
    root = Layout::Show("Prefabs/UIRoot");
    screen = root->FindChild("Camera");
  }
  ~ToolkitTest() override { Touch::Reset(); }

  // Adds a copy of a layout to the screen.
  Ref<Object> Show(const std::string& layout) {
    const std::unique_ptr<Object> made = Layout::Read(Json::Parser::Parse(layout), "Test");
    const Ref<Object> shown = Object::Copy(*made, screen);
    shown->ResetLocalPlace();
    shown->SetLayerOfTree(Layers::UI);
    return shown;
  }

  static Vec2 Pixel(float x, float y) { return {640 + x, 360 + y}; }
  static void Send(InputEvent::Kind kind, float x, float y, int32_t finger = Finger::Mouse) {
    Input::Add({kind, finger, Pixel(x, y)});
  }
  static void Tap(float x, float y) {
    Input::Tap(Pixel(x, y));
    Frames(2);
  }

  Ref<Object> root, screen;
};
