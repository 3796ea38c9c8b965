#include "game/bot/SmokeToolScreenController.h"

#include "engine/device/Culture.h"
#include "engine/device/Device.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ScrollView.h"
#include "game/assets/AssetManager.h"
#include "game/bot/ISmokeStrategy.h"
#include "game/bot/SmokeTool.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/devtools/DeveloperTool.h"
#include "game/devtools/RenderingInstrumentation.h"
#include "game/hub/SkyholmState.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/flow/Screens.h"
#include "game/ui/kit/widgets/TabRow.h"
#include "game/ui/kit/widgets/UIButton.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

namespace {

struct SmokeToolMenu final : DeveloperTool {
  void Start(OstrelApp&) override {
    SmokeToolScreenController::AllowShow();
    SmokeToolScreenController::Show();
  }
};

const Json::Registered<SmokeToolScreenController> registered;
const Json::Registered<SmokeToolMenu> registeredTool;

}  // namespace

void SmokeToolScreenController::Program::Describe(Type<Program>& type) {
  JSON_FIELDS(Program, strategy, text);
}

void SmokeToolScreenController::Group::Describe(Type<Group>& type) {
  JSON_FIELDS(Group, text, programs);
}

void SmokeToolScreenController::Describe(Type<SmokeToolScreenController>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(SmokeToolScreenController, groups, tabs, rows, view, rowTemplate, botLabel, memoryLabel);
  type.Operation("OnStopClick", &SmokeToolScreenController::OnStopClick);
  type.Operation("OnGCCollect", &SmokeToolScreenController::OnGCCollect);
}

void SmokeToolScreenController::Show() {
  if (!_mayShow || !SkyholmState::Current() || App().GetUIManager().QueueIsBusy()) return;
  Screens::Open(UIKey, UILayerEnums::DefaultScreenLayer);
}

// --- opening and closing

void SmokeToolScreenController::OnEnter(int32_t, const std::any&) {
  UITopBarHub::Show(*this,
                    {.name = "The test bot", .onBack = {this, &SmokeToolScreenController::OnCloseClick}});
  const auto count = static_cast<int32_t>(groups.size());
  for (int32_t i = 0; i < count; ++i)
    tabs->buttons.at(i)->Owner().GetInTree<Label>()->SetText(groups[i].text);
  tabs->Setup(count, {this, &SmokeToolScreenController::ShowGroup});
  ShowGroup(0);
}

void SmokeToolScreenController::OnCloseClick() {
  Screens::Leave(UIKey);
}

// --- contents

Ref<SmokeTool> SmokeToolScreenController::Bot() {
  const Ref<Object> host = OstrelApp::Host();
  return host ? host->Get<SmokeTool>() : nullptr;
}

void SmokeToolScreenController::OnFrame() {
  const Ref<SmokeTool> bot = Bot();
  const auto result = bot ? bot->Result() : std::nullopt;
  botLabel->SetText(!bot      ? "The bot is idle. Tap one of these to play it, starting at home."
                    : !result ? "It is at " + bot->Standing() + ". Tap here to stop it."
                    : *result == SmokeTool::SmokeResult::Success
                        ? "It has ended. What it measured: " + SmokeTool::ProfilerDataFilePath() +
                              ". Its pictures: " + RenderingInstrumentation::ScreenshotFolder()
                        : "It failed at " + bot->Standing());
  memoryLabel->SetText(Culture::Format(Device::AllocatedMemory() / (1024 * 1024)) + " MB");
}

void SmokeToolScreenController::ShowGroup(int32_t index) {
  tabs->Select(index);
  FrameworkHelpers::ClearChildrenUnderRootObject(rows->Owner());
  for (const Program& program : groups.at(index).programs) {
    const Ref<Object> row = Object::Copy(*rowTemplate, &rows->Owner());
    row->SetActive(true);
    row->SetName(program.strategy);
    row->FindChild("Title")->Get<Label>()->SetText(program.text);
    row->FindChild("Note")->Get<Label>()->SetText(program.strategy);
    row->Get<UIButton>()->onClick.Set({this, [this, name = program.strategy] { ProfileWithStrategy(name); }});
  }
  rows->Reposition();
  view->ShowStart();
}

// --- taps

void SmokeToolScreenController::ProfileWithStrategy(const std::string& strategy) {
  const std::unique_ptr<ISmokeStrategy> program = Json::Create<ISmokeStrategy>(strategy);
  const Ref<Object> host = OstrelApp::Host();
  if (!program || !host) return;
  SmokeTool::AddSmokeToolToObjectUsingStrategy(*host, *program);
  SkyholmState::ReturnToSkyholmUI();
}

void SmokeToolScreenController::OnStopClick() {
  if (const Ref<SmokeTool> bot = Bot(); bot && !bot->Result()) bot->Stop();
}

void SmokeToolScreenController::OnGCCollect() {
  App().GetAssetManager().UnloadAssets();
}
