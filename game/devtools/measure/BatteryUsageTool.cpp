#include "game/devtools/measure/BatteryUsageTool.h"

#include "engine/base/Clock.h"
#include "engine/base/Math.h"
#include "game/devtools/RenderingInstrumentation.h"

static const Json::Registered<BatteryUsageTool> registered;

namespace {

using Reading = BatteryUsageTool::TimeBatteryPair;

// Empty if both readings have the same time.
std::optional<float> PercentPerMinute(const Reading& from, const Reading& to) {
  if (from.TimeStamp == to.TimeStamp) return std::nullopt;
  return (to.BatteryLevel - from.BatteryLevel) * 100 / ((to.TimeStamp - from.TimeStamp) / 60);
}

float EstimateEnd(const Reading& from, const Reading& to) {
  const float slope = PercentPerMinute(from, to).value_or(0);
  if (slope >= 0) return BatteryUsageTool::INVALID_TIME;
  return from.TimeStamp + from.BatteryLevel * -100 / slope * 60;
}

}  // namespace

void BatteryUsageTool::OnFrame() {
  const auto now = static_cast<float>(Clock::SinceStart());
  if (!_batteryLog.empty() && now - _batteryLog.back().TimeStamp < updateIntervalSecs) return;
  AddReading({now, RenderingInstrumentation::GetDeviceBatteryLevel()});
}

void BatteryUsageTool::AddReading(TimeBatteryPair reading) {
  _batteryLog.push_back(reading);
  NotifyObservers(reading.BatteryLevel);
}

float BatteryUsageTool::EstimateTotalBatteryDurationImmediate() const {
  return HasTimeEstimate() ? EstimateEnd(*(_batteryLog.end() - 2), _batteryLog.back()) : INVALID_TIME;
}

float BatteryUsageTool::EstimateTotalBatteryDurationCompleteSession() const {
  return HasTimeEstimate() ? EstimateEnd(_batteryLog.front(), _batteryLog.back()) : INVALID_TIME;
}

float BatteryUsageTool::GetBatteryLifeConsumedSoFar() const {
  return HasTimeEstimate() ? _batteryLog.front().BatteryLevel - _batteryLog.back().BatteryLevel : 0;
}

BatteryUsageTool::BatteryDischargeRate BatteryUsageTool::EstimateDischargeRate() const {
  if (!HasTimeEstimate()) return BatteryDischargeRate::Calculating;
  const std::optional<float> slope = PercentPerMinute(*(_batteryLog.end() - 2), _batteryLog.back());
  if (!slope) return BatteryDischargeRate::Unknown;
  const float degrees = Degrees(std::atan(*slope));  // the angle of a line with this slope
  if (degrees >= 0) return BatteryDischargeRate::Charging;
  if (degrees >= -6.84f) return BatteryDischargeRate::Low;
  return degrees >= -12.68f ? BatteryDischargeRate::Medium : BatteryDischargeRate::High;
}
