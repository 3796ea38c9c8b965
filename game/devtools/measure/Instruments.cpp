#include "game/devtools/measure/Instruments.h"

#include "engine/objects/World.h"
#include "engine/web/WebRequest.h"
#include "game/devtools/RenderingInstrumentation.h"
#include "game/devtools/measure/FillrateTool.h"
#include "game/devtools/measure/OverdrawCalculator.h"

void BatteryInstrument::Run(RecordMode mode) {
  AddMeasurement(RenderingInstrumentation::GetDeviceBatteryLevel(), mode);
}

void BrightnessInstrument::Run(RecordMode mode) {
  AddMeasurement(RenderingInstrumentation::GetDeviceBrightnessLevel(), mode);
}

void CPUInstrument::Run(RecordMode mode) {
  AddMeasurement(RenderingInstrumentation::GetProcessorInfoUsagePercent(), mode);
}

void GPUInstrument::Run(RecordMode mode) {
  AddMeasurement(RenderingInstrumentation::GetGPUUsagePercent(), mode);
}

void MemoryInstrument::Run(RecordMode mode) {
  AddMeasurement(RenderingInstrumentation::GetTotalAllocatedMemory(), mode);
}

void NetworkInstrument::Run(RecordMode mode) {
  AddMeasurement(static_cast<float>(WebRequest::Traffic()), mode);
}

// --- from pictures

FillrateInstrument::~FillrateInstrument() {
  Object::Destroy(_ownTool);
}

void FillrateInstrument::Run(RecordMode mode) {
  _recordMode = mode;
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  if (!FillrateTool::SharedInstance)
    FillrateTool::SharedInstance = _ownTool = &camera->Owner().Add<FillrateTool>();
  FillrateTool::SharedInstance->AddObserver({this, &FillrateInstrument::OnFillrateChanged});
}

void FillrateInstrument::OnFillrateChanged(float coverage) {
  AddMeasurement(coverage, _recordMode);
  // Another instrument may just have ended it.
  if (const Ref<FillrateTool> tool = FillrateTool::SharedInstance)
    tool->RemoveObserver({this, &FillrateInstrument::OnFillrateChanged});
  Object::Destroy(_ownTool);
}

OverdrawInstrument::~OverdrawInstrument() {
  if (_calculator) Object::Destroy(&_calculator->Owner());
}

void OverdrawInstrument::Run(RecordMode mode) {
  if (World::FindFirst<OverdrawCalculator>()) return;
  _recordMode = mode;
  _calculator = &Object::Create("Overdraw Calculator")->Add<OverdrawCalculator>();
  _calculator->AddObserver({this, &OverdrawInstrument::OnOverdrawChanged});
}

void OverdrawInstrument::OnOverdrawChanged(float overdraw) {
  AddMeasurement(overdraw, _recordMode);
  Object::Destroy(&_calculator->Owner());
}
