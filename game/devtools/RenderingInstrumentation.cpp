#include "game/devtools/RenderingInstrumentation.h"

#include <chrono>
#include <ctime>
#include <filesystem>

#include "engine/device/Device.h"
#include "engine/drawing/Graphics.h"
#include "game/cellar/LoggingManager.h"

namespace {

using Wall = std::chrono::steady_clock;  // the game's own clock may run faster

const Wall::time_point programStart = Wall::now();

}  // namespace

std::string RenderingInstrumentation::ScreenshotSaveDir;
int32_t RenderingInstrumentation::Waking::_count = 0;
bool RenderingInstrumentation::Waking::_wasResting = false;

RenderingInstrumentation::Waking::Waking() {
  if (_count++ > 0) return;
  _wasResting = !Graphics::DrawsFrames();
  const Vec2 size = Device::ScreenSize();
  if (_wasResting) Graphics::Open({.width = RoundToInt(size.x), .height = RoundToInt(size.y)});
}

RenderingInstrumentation::Waking::~Waking() {
  if (--_count == 0 && _wasResting) Graphics::Rest();
}

Routine RenderingInstrumentation::CaptureScreenshotAtEndOfFrame(Action<const Image&> captureCallback) {
  const bool wasResting = !Graphics::DrawsFrames();
  const Waking waking;
  if (wasResting) {
    co_await NextFrame();  // texts are drawn again once they stop moving
    co_await NextFrame();
  }
  co_await EndOfFrame();
  captureCallback(Graphics::Read(0, 0, 0, Graphics::Width(), Graphics::Height()));
}

std::string RenderingInstrumentation::ScreenshotFolder() {
  return ScreenshotSaveDir.empty() ? Device::DataFolder() + "/screenshots" : ScreenshotSaveDir;
}

void RenderingInstrumentation::SaveTextureToCameraRoll(const Image& picture) {
  static int32_t screenshotNumber = 0;
  const std::string folder = ScreenshotFolder();
  std::error_code problem;
  std::filesystem::create_directories(folder, problem);
  if (!std::filesystem::is_directory(folder, problem))
    return LoggingManager::Log("Unable to create screenshot directory: " + problem.message());
  if (picture.SavePng(folder + "/" + std::to_string(screenshotNumber) + ".png", false))
    ++screenshotNumber;
}

// --- what the game costs the device

float RenderingInstrumentation::GetDeviceBatteryLevel() {
  return Device::BatteryLevel();
}

float RenderingInstrumentation::GetProcessorInfoUsagePercent() {
  static Wall::time_point timeBefore = programStart;
  static std::clock_t workBefore = 0;
  const Wall::time_point time = Wall::now();
  const std::clock_t work = std::clock();
  const double seconds = std::chrono::duration<double>(time - std::exchange(timeBefore, time)).count();
  const double worked = static_cast<double>(work - std::exchange(workBefore, work)) / CLOCKS_PER_SEC;
  return seconds < 0.001 ? 0 : static_cast<float>(worked / seconds / Device::Cores() * 100);
}

float RenderingInstrumentation::GetTotalAllocatedMemory() {
  return static_cast<float>(Device::AllocatedMemory());
}
