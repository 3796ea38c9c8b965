#include "game/bot/ISmokeToolState.h"

#include "engine/base/Clock.h"
#include "engine/objects/World.h"
#include "game/battle/results/PlayerLevelUpPopupHub.h"
#include "game/bot/ProfilerData.h"
#include "game/bot/SmokeTool.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/devtools/RenderingInstrumentation.h"
#include "game/devtools/measure/Profiling.h"
#include "game/profile/Profile.h"
#include "game/render/motion/CharacterAnimationController.h"
#include "game/tutorial/cutscenes/CutsceneUIController.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/widgets/UITopBarHub.h"

using Status = ISmokeToolState::TransitionStatus;

namespace {

// Does not wait for the server's answer.
Status Cheat(const char* action, const Json::Value& body = Json::Value::Object()) {
  App().GetProfile().SendProfileTransaction("DebugController", action, body, {}, WhenRefused::Note());
  return Status::Complete;
}

}  // namespace

std::string ISmokeToolState::Name() const {
  return Json::ClassName(typeid(*this));
}

// --- obstacles

Status ISmokeToolState::SkipCutscene() {
  const auto cutscene = World::FindFirst<CutsceneUIController>();
  if (!cutscene) return Status::Complete;
  cutscene->OnNextClicked();
  return Status::InProgress;
}

bool ISmokeToolState::TestAndDismissPopup() {
  if (!App().GetPopupManager().IsDisplayingPopup()) return false;
  App().GetEventManager().TriggerEvent(PopupManager::DISMISS_CURRENT_POPUP_EVENT, "");
  return true;
}

bool ISmokeToolState::DismissLevelUpScreen() {
  const Ref<PlayerLevelUpPopupHub> levelUp = World::FindFirst<PlayerLevelUpPopupHub>();
  if (levelUp) levelUp->OnBack();
  return levelUp != nullptr;
}

// --- possible everywhere

bool ISmokeToolState::MakeCurrent(Text state) {
  const Ref<ISmokeToolState> next = _smokeTool.State(state);
  if (next) _smokeTool.SetState(next);
  if (!next) LoggingManager::Log("Smoke Tool: State does not exist: \"" + state + "\"");
  return next != nullptr;
}

Status ISmokeToolState::GoToHome() {
  if (TestAndDismissPopup()) return Status::InProgress;
  const Ref<UITopBarHub> topBar = World::FindFirst<UITopBarHub>();
  if (!topBar) return Status::Failed;
  topBar->OnHomeButtonClicked();
  MakeCurrent("SkyholmSmokeState");
  return Status::Complete;
}

Status ISmokeToolState::WaitForSeconds(float seconds) {
  if (!_startTime) _startTime = Clock::SinceStart();
  if (Clock::SinceStart() - *_startTime < seconds) return Status::InProgress;
  _startTime.reset();
  return Status::Complete;
}

Status ISmokeToolState::ForceSmokeState(Text nextState) {
  return MakeCurrent(nextState) ? Status::Complete : Status::Failed;
}

Status ISmokeToolState::TriggerObjectByPath(Text path, Text triggerMessage, Text nextState) {
  const Ref<Object> object = Object::Find(path);
  if (!object) {
    LoggingManager::Log("Object at path not found: " + path);
    return Status::Failed;
  }
  object->Send(triggerMessage, {}, true);
  return ForceSmokeState(nextState);
}

Status ISmokeToolState::TriggerObject(Text objectType, Text objectName, int32_t index, Text triggerMessage,
                                      Text nextState) {
  if (DismissLevelUpScreen()) return Status::InProgress;  // may appear at any time
  const Json::TypeInfo* type = Json::TypeInfo::Find(objectType);
  if (!type || !type->Is(Json::TypeInfo::Of<Component>())) {
    LoggingManager::Log("Smoke Tool: Object Type does not exist: \"" + objectType + "\"");
    return Status::Failed;
  }
  std::vector<Ref<Object>> found;
  for (const Ref<Component>& component : World::FindAll<Component>()) {
    if (component->Owner().Name() == objectName && component->Owner().Get(objectType) == component)
      found.emplace_back(&component->Owner());
  }
  if (index < 0 || index >= std::ssize(found)) {
    LoggingManager::Log("Object of type: \"" + objectType + "\" named: \"" + objectName +
                        "\" at index: " + std::to_string(index) + " not found");
    return Status::Failed;
  }
  found[found.size() - 1 - index]->Send(triggerMessage, {}, true);
  return ForceSmokeState(nextState);
}

Status ISmokeToolState::CaptureScreenshot() {
  App().CoroutineRunner().Start(RenderingInstrumentation::CaptureScreenshotAtEndOfFrame(
      Action<const Image&>(&RenderingInstrumentation::SaveTextureToCameraRoll)));
  return Status::Complete;
}

Status ISmokeToolState::ProfileCharacter() {
  Ref<Component> figure = World::FindFirst<CharacterAnimationController>();
  if (!figure) figure = World::FindFirst<Animator>();
  const auto profile = figure ? Profiling::ProfileCharacter(figure->Owner()) : std::nullopt;
  if (!profile) return Status::Failed;
  _smokeTool.AddProfilerData(
      std::make_shared<CharacterSmokeProfilerData>(CharacterSmokeProfilerData::From(*profile)));
  return Status::Complete;
}

Status ISmokeToolState::ProfileEnvironment(const std::set<std::string>& layers) {
  _smokeTool.AddProfilerData(std::make_shared<EnvironmentSmokeProfilerData>(
      EnvironmentSmokeProfilerData::From(Profiling::ProfileEnvironment(layers))));
  return Status::Complete;
}

Status ISmokeToolState::ProfileHardwareStats() {
  _smokeTool.CaptureHardwareStats();
  return Status::Complete;
}

// --- gifts

Status ISmokeToolState::DebugGrantCurrency() {
  return Cheat("GiveCurrency");
}

Status ISmokeToolState::DebugUnlockCharacters() {
  const Json::Value characters = Json::Value::Array();
  for (const std::string& id : App().GetCharacterAttributeIndex().GetOwnableCharacterProtoIDs())
    characters.Append(id);
  return Cheat("UnlockCharacters", Json::Value::Object({{"Characters", characters}}));
}

Status ISmokeToolState::DebugMaxOutCharacters() {
  return Cheat("MaxCharacters");
}

Status ISmokeToolState::DebugGrantShards() {
  return Cheat("GiveCharacterShards", Json::Value::Object({{"amount", 1100}}));
}

Status ISmokeToolState::DebugGiveMaterials() {
  return Cheat("GiveMaterials");
}

Status ISmokeToolState::DebugGiveXPItems() {
  return Cheat("GiveXPItems");
}

Status ISmokeToolState::DebugLevelUpSkills() {
  return Cheat("LevelUpSkills");
}
