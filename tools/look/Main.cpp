#include <iostream>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Image.h"
#include "engine/objects/Layout.h"
#include "engine/objects/World.h"
#include "json/Parser.h"
#include "tools/look/Strips.h"

static int LookAtMoves(const std::vector<std::string>& arguments) {
  Log::SetPrinted(false);
  Log::Listen([](const std::string& text, const std::string&, LogKind kind) {
    if (kind != LogKind::Log) std::cerr << text << "\n";
  });
  try {
    Strips(arguments).Take();
    return 0;
  } catch (const std::exception& problem) {
    std::cerr << "look: " << problem.what() << "\n" << Strips::usage;
    return 1;
  }
}

// Screens and their pieces have no camera of their own, so the camera of the widgets shows them.
static Ref<Object> PlaceFor(const Object& layout) {
  if (layout.GetInTree<Camera>(true)) return nullptr;
  const Ref<Camera> camera = Layout::Show("Prefabs/UIRoot")->GetInTree<Camera>();
  camera->clear = CameraClear::Color;
  camera->background = *Color::Parse("#222B47");
  return &camera->Owner();
}

// Takes a picture of a layout or scene without a window, or strips of moves (Strips.h). The file may be
// anywhere; everything that it uses comes from the package.
int main(int count, char** arguments) {
  if (count < 3) {
    std::cerr << "look FILE PICTURE.png [SECONDS] [WIDTH HEIGHT]\n" << Strips::usage;
    return 2;
  }
  if (std::string_view(arguments[1]) == "--moves") return LookAtMoves({arguments + 2, arguments + count});
  const std::string file = arguments[1];
  const float seconds = count > 3 ? std::stof(arguments[3]) : 1;
  Graphics::Settings settings;
  if (count > 5) {
    settings.width = std::stoi(arguments[4]);
    settings.height = std::stoi(arguments[5]);
  }
  const std::optional<std::string> text = ReadFile(file);
  if (!text || !Graphics::Open(settings)) {
    std::cerr << (text ? "" : file + " cannot be read\n");
    return 1;
  }
  try {
    const Template layout(Layout::Read(Json::Parser::Parse(*text), file));
    const Ref<Object> shown = Object::Copy(layout.Root(), PlaceFor(layout.Root()));
    for (float time = 0; time < seconds; time += 1 / 30.0f) {
      World::Frame(1 / 30.0f);
    }
  } catch (const std::exception& problem) {
    std::cerr << file << ": " << problem.what() << "\n";
    return 1;
  }
  const Image picture = Graphics::Read(0, 0, 0, Graphics::Width(), Graphics::Height());
  World::Reset();
  return picture.SavePng(arguments[2], false) ? 0 : 1;
}
