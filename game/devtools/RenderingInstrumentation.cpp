#include "game/devtools/RenderingInstrumentation.h"

#include <filesystem>

#include "engine/drawing/Graphics.h"
#include "game/cellar/LoggingManager.h"

std::string RenderingInstrumentation::ScreenshotSaveDir;

Routine RenderingInstrumentation::CaptureScreenshotAtEndOfFrame(Action<const Image&> captureCallback) {
  if (!Graphics::IsOpen()) co_return;
  const bool wasResting = !Graphics::DrawsFrames();
  if (wasResting) {
    Graphics::Open({});  // it is open already, and only wakes
    co_await NextFrame();  // texts are drawn once more when they have come to rest
    co_await NextFrame();
  }
  co_await EndOfFrame();
  captureCallback(Graphics::Read(0, 0, 0, Graphics::Width(), Graphics::Height()));
  if (wasResting) Graphics::Rest();
}

void RenderingInstrumentation::SaveTextureToCameraRoll(const Image& picture) {
  static int32_t screenshotNumber = 0;
  std::error_code problem;
  std::filesystem::create_directories(ScreenshotSaveDir, problem);
  if (!std::filesystem::is_directory(ScreenshotSaveDir, problem))
    return LoggingManager::Log("Unable to create screenshot directory: " + problem.message());
  picture.SavePng(ScreenshotSaveDir + "/" + std::to_string(screenshotNumber++) + ".png", false);
}
