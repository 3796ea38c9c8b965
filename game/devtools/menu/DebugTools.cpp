// Tools, and ways to cause trouble.
#include "engine/objects/World.h"
#include "engine/toolkit/TextInput.h"
#include "game/bot/ISmokeStrategy.h"
#include "game/bot/SmokeTool.h"
#include "game/common/OstrelApp.h"
#include "game/devtools/DeveloperTool.h"
#include "game/devtools/LastingTool.h"
#include "game/devtools/menu/Choices.h"
#include "game/devtools/menu/DebugScreenController.h"
#include "game/hub/SkyholmState.h"
#include "game/hub/screen/SkyholmUIController.h"
#include "game/system/rating/RateMeUIHub.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "json/DerivedTypes.h"

namespace {

// Keeps the tools, because some continue to work after Start.
struct OpenedTools final : Component {
  static void Describe(Type<OpenedTools>& type) { type.Base<Component>(); }
  std::vector<std::unique_ptr<DeveloperTool>> tools;
};

const Json::Registered<OpenedTools> registered;

}  // namespace

void DebugScreenController::DescribeTools(Type<DebugScreenController>& type) {
  using Menu = DebugScreenController;
  JSON_FIELDS(DebugScreenController, targetID, toolSelector, smokeSelector);
  type.Operation("OnKillTopmostPopup", &Menu::OnKillTopmostPopup);
  type.Operation("OnNativeRate", &Menu::OnNativeRate);
  type.Operation("OnSendEvent", &Menu::OnSendEvent);
  type.Operation("OnRestart", &Menu::OnRestart);
  type.Operation("ThrowException", &Menu::ThrowException);
}

// --- tools, and the programs of the test bot

template <class Base>
static std::vector<std::string> NamesOf() {
  std::vector<std::string> names;
  for (const Json::TypeInfo* type : Json::DerivedTypes(Json::TypeInfo::Of<Base>()))
    names.push_back(type->Name());
  return names;
}

void DebugScreenController::FillTools() {
  std::vector<std::string> tools = NamesOf<DeveloperTool>();
  std::erase(tools, "DebugMenu");
  toolSelector->Fill(tools, {this, &DebugScreenController::OpenTool});
  smokeSelector->Fill(NamesOf<ISmokeStrategy>(), {this, &DebugScreenController::OnStartSmokeProfile});
}

void DebugScreenController::OpenTool(const std::string& name) {
  OnCloseClick();
  auto& tools = LastingTool::Get<OpenedTools>().tools;
  tools.push_back(Json::Create<DeveloperTool>(name));
  tools.back()->Start(App());
}

// The bot begins in the hub, so this closes any screen over it. Elsewhere, the bot waits for the hub.
void DebugScreenController::OnStartSmokeProfile(const std::string& program) {
  OnCloseClick();
  ProfileWithStrategy(*Json::Create<ISmokeStrategy>(program));
  if (SkyholmState::Current() && !World::FindFirst<SkyholmUIController>()) SkyholmState::ReturnToSkyholmUI();
}

void DebugScreenController::ProfileWithStrategy(ISmokeStrategy& strategy) {
  SmokeTool::AddSmokeToolToObjectUsingStrategy(*OstrelApp::Host(), strategy);
}

// --- the rest

void DebugScreenController::OnKillTopmostPopup() {
  App().GetEventManager().TriggerEvent(PopupManager::DISMISS_CURRENT_POPUP_EVENT, "");
}

void DebugScreenController::OnNativeRate() {
  if (RateMeUIHub::Show()) return OnCloseClick();
  Say("The player is not to be asked now");
}

void DebugScreenController::OnSendEvent() {
  const std::string name = targetID->Value();
  if (name.empty()) return Say("Which event? Write its name below");
  EventManager& events = App().GetEventManager();
  events.testFireEventName = name;
  events.testFireEventValue.clear();
  events.testFireEvent = true;
  Say("The event " + name + " has been raised");
}

void DebugScreenController::OnRestart() {
  App().Relaunch();
}

void DebugScreenController::ThrowException() {
  App().CoroutineRunner().Start(ThrowExceptionCR());
  Say("An exception follows in five seconds");
}

Routine DebugScreenController::ThrowExceptionCR() {
  co_await Seconds(5);
  throw std::runtime_error("OMG EXCEPTION OH NOES");
}
