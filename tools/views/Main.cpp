#include <filesystem>
#include <iostream>

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/Layout.h"
#include "engine/objects/World.h"
#include "json/Parser.h"
#include "tools/pack/Packing.h"

// content/views/<name>.json is a layout of a place with a camera in it. What that camera sees becomes the
// texture <name>, so the picture of a place is never out of date.
namespace {

constexpr int32_t width = 768, height = 432;

// All that a place can be made of.
std::vector<std::string> SceneryFiles(const Packing& packing) {
  std::vector<std::string> files;
  for (const char* folder : {"props", "resources/Prefabs/Places", "resources/Materials", "resources/Shaders"})
    std::ranges::move(packing.Files(folder), std::back_inserter(files));
  return files;
}

// A machine that cannot draw without a window still gets its game.
Image PlainPicture() {
  Log::Warning("The pictures of the places are left plain.");
  Image picture(1, 1);
  picture.Set(0, 0, {0.23f, 0.27f, 0.44f, 1});
  return picture;
}

Image TakePicture(const Packing& packing, const std::string& file) {
  if (!Graphics::Open({.width = width, .height = height})) return PlainPicture();
  Resources::SetPackage(packing.Package());
  World::Reset();
  Random::SetSeed(1);
  const Template view(Layout::Read(packing.Parse(file), file));
  Object::Copy(view.Root());
  World::Frame(0);
  Image picture = Graphics::Read(0, 0, 0, width, height);
  World::Reset();
  for (size_t alpha = 3; alpha < picture.bytes.size(); alpha += 4) picture.bytes[alpha] = 255;
  return picture;
}

}  // namespace

// views CONTENT PACKAGE
int main(int count, char** arguments) {
  if (count != 3) {
    std::cerr << "views CONTENT PACKAGE: takes the pictures of places, when pack asks for them\n";
    return 2;
  }
  Packing packing(arguments[1], arguments[2], "/.views.json");
  for (const std::string& file : packing.Files("views")) {
    std::vector<std::string> sources = SceneryFiles(packing);
    sources.insert(sources.begin(), file);
    const std::string target = "Resources/Views/" + std::filesystem::path(file).stem().string() + ".png";
    packing.Make(target, sources, [&] {
      return Packing::Outputs{{target, TakePicture(packing, file).ToPng()}};
    });
  }
  return packing.Finish() ? 0 : 1;
}
