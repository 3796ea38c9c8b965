#include <filesystem>
#include <iostream>

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/content/FileSet.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/Layout.h"
#include "engine/objects/World.h"
#include "json/Parser.h"

namespace {

constexpr int32_t width = 768, height = 432;

// For machines that cannot draw without a window. They can build the game nevertheless.
Image PlainPicture() {
  Image picture(1, 1);
  picture.Set(0, 0, {0.23f, 0.27f, 0.44f, 1});
  return picture;
}

Image TakePicture(const std::string& content, const std::string& file) {
  if (!Graphics::IsOpen()) return PlainPicture();
  World::Reset();
  Random::SetSeed(1);
  const Template view(Layout::Read(Json::Parser::ParseFile(content + "/" + file), file));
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
  const std::string content = arguments[1], package = arguments[2], pictures = package + "/Resources/Views/";
  Resources::SetPackage(package);
  std::filesystem::create_directories(pictures);
  if (!Graphics::Open({.width = width, .height = height}))
    Log::Warning("The pictures of the places are left plain, until a build can draw.");
  int result = 0;
  for (const std::string& name : Folder(content + "/views").Names()) {
    try {
      const std::string picture = pictures + std::filesystem::path(name).stem().string() + ".png";
      if (!WriteFile(picture, TakePicture(content, "views/" + name).ToPng())) result = 1;
    } catch (const std::exception& problem) {
      std::cerr << "content/views/" << name << ": " << problem.what() << "\n";
      result = 1;
    }
  }
  return result;
}
