#pragma once

#include "game/devtools/measure/HardwareStatsTool.h"

class FillrateTool;
class OverdrawCalculator;

// --- values that can be read at once. -1 if this device does not provide them.

class BatteryInstrument final : public HardwareStatsTool::Instrument {  // 1 is full
 public:
  void Run(RecordMode mode) override;
};

class BrightnessInstrument final : public HardwareStatsTool::Instrument {
 public:
  void Run(RecordMode mode) override;
};

class CPUInstrument final : public HardwareStatsTool::Instrument {  // percent of all cores, since it last ran
 public:
  void Run(RecordMode mode) override;
};

class GPUInstrument final : public HardwareStatsTool::Instrument {
 public:
  void Run(RecordMode mode) override;
};

class MemoryInstrument final : public HardwareStatsTool::Instrument {  // bytes
 public:
  void Run(RecordMode mode) override;
};

class NetworkInstrument final : public HardwareStatsTool::Instrument {  // bytes since the start, both ways
 public:
  void Run(RecordMode mode) override;
};

// --- values that are measured in pictures, in percent. The player can see this for a second or two.

class FillrateInstrument final : public HardwareStatsTool::Instrument {
 public:
  ~FillrateInstrument() override;  // stops a measurement under way
  void Run(RecordMode mode) override;

 private:
  void OnFillrateChanged(float coverage);

  RecordMode _recordMode = RecordMode::ForceRecord;
  Ref<FillrateTool> _ownTool;
};

// All of these share one calculator. While it is working, further runs measure nothing.
class OverdrawInstrument final : public HardwareStatsTool::Instrument {
 public:
  ~OverdrawInstrument() override;  // stops a measurement under way
  void Run(RecordMode mode) override;

 private:
  void OnOverdrawChanged(float overdraw);

  RecordMode _recordMode = RecordMode::ForceRecord;
  Ref<OverdrawCalculator> _calculator;
};
