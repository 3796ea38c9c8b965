#include "tests/game/app/BootFixture.h"

#include <fstream>

#include "tests/game/ui/Screen.h"

namespace {

const char* PictureFolder() {
  return std::getenv("OSTREL_PICTURES");
}

// Lists the screens and pop-ups in a picture, one per line. ./test checks that each of them has a picture.
void Record(const std::string& picture, const std::string& size) {
  std::string lines;
  for (const Ref<UIElement>& screen : Screen::Root().GetAllInTree<UIElement>()) {
    if (!screen->PanelId.empty()) lines += screen->PanelId + " " + size + " " + picture + "\n";
  }
  std::ofstream(PictureFolder() + std::string("/screens.txt"), std::ios::app) << lines;
}

}  // namespace

ServedBootTest::ServedBootTest(const std::string& player, const std::string& changes)
    : server(PlayerFile(player, changes), "", aThursday) {
  ServeAt(server.Port());
  if (PictureFolder() && Graphics::Open({})) Graphics::Rest();
}

ServedBootTest::~ServedBootTest() {
  Graphics::SetSize(1280, 720);
}

void ServedBootTest::Resize(int32_t width, int32_t height) {
  Graphics::SetSize(width, height);
  for (int32_t frames = 0; frames < 3; ++frames) Step(0);
}

void ServedBootTest::Look(const std::string& name) {
  const int32_t widthBefore = Graphics::Width(), heightBefore = Graphics::Height();
  for (const auto& [width, height] : {std::pair(1280, 720), {1024, 768}, {1600, 720}}) {
    Resize(width, height);
    for (const std::string& flaw : Screen::Flaws())
      ADD_FAILURE() << name << " at " << width << "x" << height << ": " << flaw;
    KeepPicture(name, width, height);
  }
  Resize(widthBefore, heightBefore);
}

void ServedBootTest::KeepPicture(const std::string& name, int32_t width, int32_t height) {
  if (!PictureFolder()) return;
  const int32_t widthBefore = Graphics::Width(), heightBefore = Graphics::Height();
  Resize(width, height);
  ASSERT_TRUE(Graphics::Open({}));
  for (int32_t frames = 0; frames < 2; ++frames) Step(0);
  const std::string shape = std::to_string(width) + "x" + std::to_string(height),
                    file = name + "-" + shape + ".png";
  std::filesystem::create_directories(PictureFolder());
  Record(file, shape);
  EXPECT_TRUE(Graphics::Read(0, 0, 0, width, height).SavePng(PictureFolder() + ("/" + file), false));
  Graphics::Rest();
  Resize(widthBefore, heightBefore);
}
