#pragma once

#include <deque>

#include "game/cellar/DataLoader.h"
#include "game/cellar/Listening.h"
#include "game/tutorial/FTUEStep.h"

class ProfileData;

// The tutorial. Features offer it what happens, by name; the steps that answer, as far as the player's flags
// allow them, are performed one after the other.
class FTUEManager final : public Tracked {
 public:
  static constexpr EventName<std::string> TriggerFTUEEventName{"TriggerFTUEEvent"};

  void Setup(OstrelApp& app);
  void Teardown();
  void ReloadData(const DataLoader& load);
  bool IsLoaded() const { return _isLoaded; }

  // True only if this has started a chain: what joins a running one waits for its turn.
  bool TriggerEvent(const std::string& trigger, const std::any& param = {});
  // For a flag of which the server may not have heard. True if it has been sent again.
  bool TryResendMarkAsSeenFlag(const Action<const Json::Value&>& onSuccess,
                               const Action<const Json::Value&>& onFailure);

  // --- where the player is in it. All false while there is no player.
  bool IsFTUEComplete() const;
  bool IsInCorvanthFTUE() const;  // the fourth hero waits to be called
  bool IsInFTUEExtra() const;     // the hero of the story's mission
  bool IsInFTUEAlliance() const;
  bool IsInFTUERedAlerts() const;  // survival/SurvivalModeSkyholmRoom.cpp
  bool IsInPostFTUEStepsAfterFTUEEndFlag() const;
  bool IsStoreFTUEComplete() const;
  bool IsOn() const;                             // it points at something
  bool IsFTUEShowing() const { return IsOn(); }  // and means the player to follow

 private:
  void OnFTUEFileLoaded(const DataFile& file);
  void FilterStepsByTrigger(const FTUEStep::Steps& steps, const std::string& trigger, const std::any& param);
  void TriggerNextStep(const std::any& param);
  const ProfileData* Player() const;

  OstrelApp* _app = nullptr;  // between Setup and Teardown
  Listening _heard;
  FTUEStep::Steps _allSteps;
  std::deque<Ref<FTUEStep>> _activeSteps;  // the first is being performed
  bool _isLoaded = false;
};
