#include "game/tutorial/FTUEManager.h"

#include "engine/device/Preferences.h"
#include "game/cellar/Files.h"
#include "game/common/Managed.h"
#include "game/data/config/AllianceConfigManager.h"
#include "game/data/config/ConfigFile.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/profile/Profile.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/framework/UIManager.h"

static const Managed<FTUEManager> managed({.setUp = &FTUEManager::Setup,
                                           .loadData = &FTUEManager::ReloadData,
                                           .isLoaded = &FTUEManager::IsLoaded,
                                           .tearDown = &FTUEManager::Teardown});

FTUEManager& OstrelApp::GetFTUEManager() const {
  return managed.Of(*this);
}

void FTUEManager::Setup(OstrelApp& app) {
  _app = &app;
  _heard.On(app.GetEventManager(), TriggerFTUEEventName,
            {this, [this](const std::string& trigger) { TriggerEvent(trigger); }});
}

void FTUEManager::Teardown() {
  _activeSteps.clear();
  _allSteps.clear();
  _heard.End();
  _app = nullptr;
}

void FTUEManager::ReloadData(const DataLoader& load) {
  load(Files::ftueFile, {this, &FTUEManager::OnFTUEFileLoaded});
}

// If the file cannot be read, the start of the game waits forever.
void FTUEManager::OnFTUEFileLoaded(const DataFile& file) {
  const Json::Value root = file.asset ? ReadDataFile(file, "Unable to load FTUE file: ") : Json::Value();
  if (root.IsNull()) return;
  _activeSteps.clear();
  _allSteps.clear();
  for (const Json::Value step : root.Elements()) _allSteps.push_back(FTUEStep::Create(step));
  _isLoaded = true;
}

// --- triggers

const ProfileData* FTUEManager::Player() const {
  return _app && _app->GetProfile().IsLoaded() ? &_app->GetProfile().ProfileData() : nullptr;
}

bool FTUEManager::TriggerEvent(const std::string& trigger, const std::any& param) {
  if (!Player() || !_app->GetGlobalConfig().enableFTUE) return false;
  const bool wasIdle = _activeSteps.empty();
  FilterStepsByTrigger(_allSteps, trigger, param);
  if (!wasIdle || _activeSteps.empty()) return false;
  TriggerNextStep(param);
  return true;
}

void FTUEManager::FilterStepsByTrigger(const FTUEStep::Steps& steps, const std::string& trigger,
                                       const std::any& param) {
  const ProfileData& player = *Player();
  const auto hasSeen = [&](const std::string& flag) { return !flag.empty() && player.HasSeen(flag); };
  for (const std::unique_ptr<FTUEStep>& step : steps) {
    if (hasSeen(step->SeenFlag()) || hasSeen(step->TempSeenFlag())) {
      FilterStepsByTrigger(step->GetChildSteps(), trigger, {});
    } else if (step->IsTriggered(trigger, param) && player.HasSeenAll(step->RequiredSeenFlag()) &&
               !player.HasSeenAny(step->NotSeenFlag()) &&
               std::ranges::count(_activeSteps, Ref<FTUEStep>(step.get())) == 0) {
      _activeSteps.emplace_back(step.get());
    }
  }
}

void FTUEManager::TriggerNextStep(const std::any& param) {
  if (_activeSteps.empty() || !_app) return;
  const auto goOn = [this, param] {
    if (!_activeSteps.empty()) _activeSteps.pop_front();
    TriggerNextStep(param);
  };
  _activeSteps.front()->PerformStep(*_app, param, {this, goOn});
}

bool FTUEManager::TryResendMarkAsSeenFlag(const Action<const Json::Value&>& onSuccess,
                                          const Action<const Json::Value&>& onFailure) {
  const std::string flag = Preferences::GetString(FTUEStep::ResendFlagKey);
  const std::string& player = _app->GetProfile().GetID();
  // Another player may have used this device. A new one would miss the story's beginning.
  if (flag.empty() || Preferences::GetString(FTUEStep::ResendPlayerKey, player) != player) return false;
  const auto confirmed = [onSuccess](const Json::Value& result) {
    Preferences::SetString(FTUEStep::ResendFlagKey, "");
    onSuccess(result);
  };
  return _app->GetProfile().ProfileData().TryMarkAsSeen(flag, confirmed, onFailure);
}

// --- the player's progress

bool FTUEManager::IsFTUEComplete() const {
  return Player() && Player()->HasSeen(FTUESeenFlags::FTUEEnd);
}

bool FTUEManager::IsInCorvanthFTUE() const {
  return IsFTUEComplete() && !Player()->HasSeen(FTUESeenFlags::UnlockFourthCharacter);
}

// True only while it highlights the next step. It does not stop players who do something else.
bool FTUEManager::IsInFTUEExtra() const {
  return IsOn() && Player()->HasSeen(FTUESeenFlags::FTUEExtraZelbruntStarted) &&
         !Player()->HasSeen(FTUESeenFlags::FTUEExtraZelbruntSwapEnd);
}

bool FTUEManager::IsInFTUEAlliance() const {
  return Player() && _app->GetGlobalConfig().enableFTUE &&
         Player()->Level >= _app->GetAllianceConfigManager().allianceCreationMinimumLevelReq &&
         !Player()->HasSeen(FTUESeenFlags::FTUEExtraAllianceSocial);
}

bool FTUEManager::IsInPostFTUEStepsAfterFTUEEndFlag() const {
  return IsInCorvanthFTUE() || IsInFTUEExtra() || IsInFTUEAlliance() || IsInFTUERedAlerts();
}

bool FTUEManager::IsStoreFTUEComplete() const {
  return Player() && Player()->HasSeen(FTUESeenFlags::FTUEStore);
}

bool FTUEManager::IsOn() const {
  return Player() && _app->GetUIManager().GetHighlighted();
}
