#include "game/devtools/measure/HardwareStatsTool.h"

#include "engine/objects/Component.h"

void HardwareStatsTool::Instrument::AddMeasurement(float measurement, RecordMode mode) {
  if (mode == RecordMode::RecordIfChanged && HasMeasurements() && LastMeasurement() == measurement) return;
  _measurements.emplace_back(measurement);
  NotifyObservers(measurement);
}

void HardwareStatsTool::AddInstrument(std::unique_ptr<Instrument> instrument) {
  _instruments.push_back(std::move(instrument));
}

void HardwareStatsTool::RunInstruments(RecordMode mode) {
  for (const std::unique_ptr<Instrument>& instrument : _instruments) instrument->Run(mode);
}

void HardwareStatsTool::StartInstruments(Component& runner, float updateIntervalSecs) {
  runner.Start(RunInstrumentsCR(updateIntervalSecs), this);
}

Routine HardwareStatsTool::RunInstrumentsCR(float updateIntervalSecs) {
  while (true) {
    RunInstruments(RecordMode::RecordIfChanged);
    co_await Seconds(updateIntervalSecs);
  }
}
