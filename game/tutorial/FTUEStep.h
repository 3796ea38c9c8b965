#pragma once

#include <any>

#include "engine/base/Action.h"
#include "json/Enum.h"
#include "json/Value.h"

class OstrelApp;

JSON_ENUM(FTUEAction, Empty, Cutscene, Popup, EnterBattle, SwitchToState, Highlight, ImportantPopup,
          ImportantFTUEPopup, NodeActivated);

// One step of the tutorial's file "FTUE": it answers a trigger while the player's flags allow it, does one
// thing, and marks its own flags.
//
//   {"Trigger": "Skyholm", "RequiredSeenFlag": "A;B", "NotSeenFlag": "C", "TempSeenFlag": "D",
//    "Action": "Highlight", "Highlight": "Campaign", "Description": "ftue_campaign", "Children": [...]}
//
// Its children have their turn once the step itself counts as done. A kind of step is brought by the feature
// that it teaches, with one static object in its .cpp:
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

  // A step whose action is missing or unknown does nothing.
  static std::unique_ptr<FTUEStep> Create(const Json::Value& json);

  const std::string& SeenFlag() const { return _seenFlag; }          // kept by the server
  const std::string& TempSeenFlag() const { return _tempSeenFlag; }  // until the game is closed
  const Flags& NotSeenFlag() const { return _notSeenFlag; }
  const Flags& RequiredSeenFlag() const { return _requiredSeenFlag; }
  const Steps& GetChildSteps() const { return _steps; }
  virtual bool IsTriggered(const std::string& trigger, const std::any& param) const;

  void Load(const Json::Value& json);
  // Reports once, maybe before it returns, when the next step may begin.
  void PerformStep(OstrelApp& app, const std::any& param, Action<> onCompletion);

  // What is left of a flag that the server has not confirmed.
  static constexpr const char* ResendFlagKey = "ResendFlagForFTUE";

 protected:
  virtual void OnLoad(const Json::Value&) {}
  virtual void OnPerformStep(OstrelApp&, const std::any&) { OnFinished(); }
  virtual void OnFinished() { std::exchange(_onCompletion, nullptr)(); }
  // Then its flag is kept only once the player has followed, which the step tells by MarkAsSeen: whoever
  // closes the game before that meets it again.
  virtual bool AsksPlayer() const { return false; }
  void MarkAsSeen(OstrelApp& app) const;

  // "" raises nothing. The tutorial hears of it in a later frame.
  static void RaiseTrigger(OstrelApp& app, const std::string& trigger);

 private:
  static std::map<FTUEAction, std::unique_ptr<FTUEStep> (*)()>& Kinds();

  std::string _trigger, _seenFlag, _tempSeenFlag;
  Flags _notSeenFlag, _requiredSeenFlag;
  bool _markAsSeen = true;
  Steps _steps;
  Action<> _onCompletion;
};
