#include "game/cellar/AspectRatio.h"

#include "engine/device/Device.h"
#include "engine/drawing/Graphics.h"

AspectRatio::Ratio AspectRatio::GetAspectRatio() {
  static const Ratio ratio = GetClosestAspectRatio(Device::ScreenSize());
  return ratio;
}

AspectRatio::Ratio AspectRatio::OfWindow() {
  return GetClosestAspectRatio({Graphics::Width(), Graphics::Height()});
}

AspectRatio::Ratio AspectRatio::GetClosestAspectRatio(Vec2 screen) {
  constexpr std::tuple<Ratio, float, float> candidates[] = {
      {Ratio::r_3_2, 3, 2},     {Ratio::r_4_3, 4, 3},   {Ratio::r_16_9, 16, 9}, {Ratio::r_16_10, 16, 10},
      {Ratio::r_17_10, 17, 10}, {Ratio::r_18_9, 18, 9}, {Ratio::r_20_9, 20, 9},
  };
  Ratio closest = Ratio::r_unknown;
  float least = std::numeric_limits<float>::max();
  for (const auto& [ratio, width, height] : candidates) {
    const float distance = std::abs(width / height - screen.x / screen.y);
    if (!(distance <= least)) continue;
    closest = ratio;
    least = distance;
  }
  return closest == Ratio::r_18_9 ? Ratio::r_20_9 : closest;
}
