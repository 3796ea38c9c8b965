#pragma once

#include <deque>

#include "game/cellar/DataLoader.h"
#include "game/cellar/Listening.h"
#include "game/tutorial/FTUEStep.h"

class ProfileData;

// The tutorial. Features trigger events by name. If the player's flags allow it, the steps for that event are
// then performed one after the other.
class FTUEManager final : public Tracked {
 public:
  static constexpr EventName<std::string> TriggerFTUEEventName{"TriggerFTUEEvent"};

  void Setup(OstrelApp& app);
  void Teardown();
  void ReloadData(const DataLoader& load);
  bool IsLoaded() const { return _isLoaded; }

  // Returns true only if this has started the first step. If other steps are still active, new ones wait.
  bool TriggerEvent(const std::string& trigger, const std::any& param = {});
  // Sends a flag again that the server may not have received. True if there was one.
  bool TryResendMarkAsSeenFlag(const Action<const Json::Value&>& onSuccess,
                               const Action<const Json::Value&>& onFailure);

  // --- the player's progress. All false while there is no player.
  bool IsFTUEComplete() const;
  bool IsInCorvanthFTUE() const;  // the fourth hero has not been unlocked yet
  bool IsInFTUEExtra() const;     // about the hero of the story's mission
  bool IsInFTUEAlliance() const;
  bool IsInFTUERedAlerts() const;  // survival/SurvivalModeSkyholmRoom.cpp
  bool IsInPostFTUEStepsAfterFTUEEndFlag() const;
  bool IsStoreFTUEComplete() const;
  bool IsOn() const;                             // it is highlighting something
  bool IsFTUEShowing() const { return IsOn(); }  // and waits for the player to tap on it

 private:
  void OnFTUEFileLoaded(const DataFile& file);
  void FilterStepsByTrigger(const FTUEStep::Steps& steps, const std::string& trigger, const std::any& param);
  void TriggerNextStep(const std::any& param);
  const ProfileData* Player() const;

  OstrelApp* _app = nullptr;  // between Setup and Teardown
  Listening _heard;
  FTUEStep::Steps _allSteps;
  std::deque<Ref<FTUEStep>> _activeSteps;  // the first is the current one
  bool _isLoaded = false;
};
