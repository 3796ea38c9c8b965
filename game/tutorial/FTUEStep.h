#pragma once

#include <any>

#include "engine/base/Action.h"
#include "json/Enum.h"
#include "json/Value.h"

class OstrelApp;

JSON_ENUM(FTUEAction, Empty, Cutscene, Popup, EnterBattle, SwitchToState, Highlight, ImportantPopup,
          ImportantFTUEPopup, NodeActivated);

// One step of the tutorial, from the file "FTUE". It reacts to a trigger if the player's flags allow it, does
// one thing, and sets its own flags.
//
//   {"Trigger": "Skyholm", "RequiredSeenFlag": "A;B", "NotSeenFlag": "C", "TempSeenFlag": "D",
//    "Action": "Highlight", "Highlight": "Campaign", "Description": "ftue_campaign", "Children": [...]}
//
// Its children can only be triggered after the step itself is done. Each feature registers the kinds of steps
// that explain it, with a static object in its .cpp:
//
//   const FTUEStep::Kind<EnterBattleFTUEStep> kind(FTUEAction::EnterBattle);
class FTUEStep : public Tracked {
 public:
  using Flags = std::vector<std::string>;
  using Steps = std::vector<std::unique_ptr<FTUEStep>>;

  template <class T>
  struct Kind {
    explicit Kind(FTUEAction action) {
      Kinds()[action] = []() -> std::unique_ptr<FTUEStep> { return std::make_unique<T>(); };
    }
  };

  // Steps with a missing or unknown action do nothing.
  static std::unique_ptr<FTUEStep> Create(const Json::Value& json);

  const std::string& SeenFlag() const { return _seenFlag; }          // stored by the server
  const std::string& TempSeenFlag() const { return _tempSeenFlag; }  // until the game is closed
  const Flags& NotSeenFlag() const { return _notSeenFlag; }
  const Flags& RequiredSeenFlag() const { return _requiredSeenFlag; }
  const Steps& GetChildSteps() const { return _steps; }
  virtual bool IsTriggered(const std::string& trigger, const std::any& param) const;

  void Load(const Json::Value& json);
  // Calls back once, when the next step may begin. This may happen before the function returns.
  void PerformStep(OstrelApp& app, const std::any& param, Action<> onCompletion);

  // The preference for a flag that the server has not confirmed yet.
  static constexpr const char* ResendFlagKey = "ResendFlagForFTUE";
  static constexpr const char* ResendPlayerKey = "ResendFlagForFTUE_Player";  // whose flag it is

 protected:
  virtual void OnLoad(const Json::Value&) {}
  virtual void OnPerformStep(OstrelApp&, const std::any&) { OnFinished(); }
  virtual void OnFinished() { std::exchange(_onCompletion, nullptr)(); }
  // If true, the step must call MarkAsSeen once the player has done what it asks for. A player who closes the
  // game before that gets the step again.
  virtual bool AsksPlayer() const { return false; }
  void MarkAsSeen(OstrelApp& app) const;

  // Does nothing for "". The tutorial reacts in a later frame.
  static void RaiseTrigger(OstrelApp& app, const std::string& trigger);

 private:
  static std::map<FTUEAction, std::unique_ptr<FTUEStep> (*)()>& Kinds();

  std::string _trigger, _seenFlag, _tempSeenFlag;
  Flags _notSeenFlag, _requiredSeenFlag;
  bool _markAsSeen = true;
  Steps _steps;
  Action<> _onCompletion;
};
