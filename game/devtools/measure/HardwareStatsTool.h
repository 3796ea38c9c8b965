#pragma once

#include "engine/objects/Routine.h"
#include "game/devtools/measure/Observed.h"
#include "game/devtools/measure/TimeValuePair.h"
#include "json/Type.h"

// Measures the device while the game runs, with any number of instruments, and records what happens during
// that time.
class HardwareStatsTool final : public Tracked {
 public:
  enum class RecordMode { RecordIfChanged, ForceRecord };

  // Measures one thing, which may take several frames.
  class Instrument : public Tracked, public Observed<float> {
   public:
    using RecordMode = HardwareStatsTool::RecordMode;

    virtual void Run(RecordMode mode) = 0;
    std::string Name() const { return Json::ClassName(typeid(*this)); }

    const std::vector<TimeValuePair<float>>& Measurements() const { return _measurements; }
    bool HasMeasurements() const { return !_measurements.empty(); }
    float LastMeasurement() const { return _measurements.back().Value(); }

   protected:
    void AddMeasurement(float measurement, RecordMode mode);

   private:
    std::vector<TimeValuePair<float>> _measurements;
  };

  void AddInstrument(std::unique_ptr<Instrument> instrument);
  void RecordAppEvent(std::string eventName) { _events.emplace_back(std::move(eventName)); }
  void RunInstrumentsOnce() { RunInstruments(RecordMode::ForceRecord); }
  // Repeats this for as long as the runner exists. Values that have not changed are not recorded again.
  void StartInstruments(Component& runner, float updateIntervalSecs);

  const std::vector<std::unique_ptr<Instrument>>& Instruments() const { return _instruments; }
  const std::vector<TimeValuePair<std::string>>& RecordedEvents() const { return _events; }

 private:
  void RunInstruments(RecordMode mode);
  Routine RunInstrumentsCR(float updateIntervalSecs);

  std::vector<std::unique_ptr<Instrument>> _instruments;
  std::vector<TimeValuePair<std::string>> _events;
};
