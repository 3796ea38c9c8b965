#pragma once

#include "game/devtools/measure/HardwareStatsTool.h"

class FillrateTool;
class OverdrawCalculator;

// --- what can be read at once. -1 is what this device does not tell.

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

// --- what is read from pictures, in percent: the player sees how, for a second or two

class FillrateInstrument final : public HardwareStatsTool::Instrument {
 public:
  ~FillrateInstrument() override;  // ends what it has begun
  void Run(RecordMode mode) override;

 private:
  void OnFillrateChanged(float coverage);

  RecordMode _recordMode = RecordMode::ForceRecord;
  Ref<FillrateTool> _ownTool;
};

// All of them share one calculator: while it is at work, a further run reads nothing.
class OverdrawInstrument final : public HardwareStatsTool::Instrument {
 public:
  ~OverdrawInstrument() override;  // ends what it has begun
  void Run(RecordMode mode) override;

 private:
  void OnOverdrawChanged(float overdraw);

  RecordMode _recordMode = RecordMode::ForceRecord;
  Ref<OverdrawCalculator> _calculator;
};
