#pragma once

#include "engine/objects/Component.h"
#include "game/bot/ISmokeToolState.h"
#include "game/devtools/measure/HardwareStatsTool.h"

class ISmokeStrategy;
struct ProfilerData;

// The test bot. It plays the running game with a list of commands, one at a time, like a patient player. It
// does not check which screen is open: commands that change the screen name the new state. At the end, it
// writes "1" or "0" to a file, and its measurements to another. A strategy is its program.
class SmokeTool final : public Component {
 public:
  enum class ExecutionType { SingleShot, Continuous };
  enum class ErrorHandlingMode { Continue, Halt };  // with Continue, a run always succeeds
  enum class SmokeResult { Success, Failure };
  using Text = const std::string&;

  static void Describe(Type<SmokeTool>& type) { type.Base<Component>(); }

  // Adds a new bot to the object, and removes the old one.
  static SmokeTool& AddSmokeToolToObjectUsingStrategy(Object& host, ISmokeStrategy& strategy);

  static inline bool AlwaysHalts = false;  // overrides the programs

  // --- a program: begin, the commands in order, end. It starts in the next frame.
  void BeginCommanding(ExecutionType execType, ErrorHandlingMode errorMode);
  void EndAndExecute();
  // Not a command: adds something for ProfileHardware to measure, from the beginning of the program.
  void AddProfilingInstrument(std::unique_ptr<HardwareStatsTool::Instrument> instrument);

  // --- the commands (SmokeToolCommands.cpp)
  void WaitForSkyholmLoad();
  void GoToCampaignMap();
  void GoToSuperTeamScreen();
  void BuildRandomSuperteam();
  void BuildSuperteamForIDs(const std::vector<std::string>& characterProtoIDs, int32_t superTeam);
  void GoToBattle();
  void WaitForBattleToLoad();
  void WaitForBeamIn(float timeoutSecs);
  void SetBattleAutoMode(bool autoOn);
  void WaitForBattleToEnd();
  void ReplayBattle();
  void GoHome();
  void GoToHeroesScreen();
  void GoToHeroProfile();
  void GoToHeroProfileForId(Text characterId);
  void GoToStore();
  void PurchaseEnergy();
  void GoToRandomStoreTab();
  void GoToMissionsScreen();
  void GoToHeroChallenges();
  void GoToUpgradeEvents();
  void GoToLiveChallenge(Text cardName);
  void GoToPvP();
  void GoToChat();
  void SendChatMessage(Text message);
  void GoToChoreographyTool();
  void LoadScene(Text sceneID, Text encounterName);
  void LoadCharacter(Text characterProtoID, bool legendary);
  void ProfileMove(int32_t moveIndex);
  void WaitForSeconds(float seconds);
  void SaveScreenshot();
  void ProfileCharacter();
  void ProfileEnvironment(const std::set<std::string>& layers);
  void ProfileHardware();  // with the instruments that the program has added
  void TriggerObjectAtPath(Text path, Text triggerMessage, Text nextState);
  void TriggerButtonAtPath(Text path, Text nextState = "UnknownSmokeState");
  void TriggerObject(Text objectType, Text objectName, int32_t index, Text triggerMessage, Text nextState);
  void TriggerButton(Text buttonName, Text nextState, int32_t index);
  void TriggerButton(Text buttonName, int32_t index) {
    TriggerButton(buttonName, "UnknownSmokeState", index);
  }
  void ForceSmokeState(Text state);
  void DebugUnlockCharacters();
  void DebugMaxOutCharacters();
  void DebugGrantCurrency();
  void DebugGrantShards();
  void DebugGiveMaterials();
  void DebugGiveXPItems();
  void DebugLevelUpSkills();
  void DebugKillWave();

  // --- for the states: finds a state by its class; null if there is none
  Ref<ISmokeToolState> State(std::string_view typeName) const;
  template <class T>
  Ref<T> State() const {
    return As<T>(State(Json::ClassName(typeid(T))));
  }
  void SetState(Ref<ISmokeToolState> state) { _state = state; }
  void AddProfilerData(std::shared_ptr<ProfilerData> profilerData);
  void CaptureHardwareStats();

  void Stop();  // also ends endless programs; what was done so far counts as a success

  // --- progress
  std::optional<SmokeResult> Result() const { return _result; }  // empty until it has been written
  std::string Standing() const;                                  // the current command and state
  std::string Failures() const;  // how many commands have failed, and the first of them; "" if none
  int32_t StepsDone() const { return _stepsDone; }

  static void SetDataOutputDirectory(std::string path);  // an empty one is ignored
  static const std::string& DataOutputDirectory() { return _profilerDataDir; }
  static std::string ProfilerDataFilePath() { return _profilerDataDir + "/smokeprofile.csv"; }
  static std::string ResultsFilePath() { return _profilerDataDir + "/smoke_results.txt"; }

  void OnCreated() override;
  void OnFrame() override;

 private:
  using Status = ISmokeToolState::TransitionStatus;
  struct BotCommand {
    std::string description;
    std::function<Status(ISmokeToolState&)> run;
  };

  template <class... Takes, class... Given>
  void Add(std::string description, Status (ISmokeToolState::*operation)(Takes...), Given... given);

  template <class... States>
  void CreateStates();
  void CreateStates();
  Routine RunInstructions();
  Routine RunCommands();
  Status RunCommand();
  std::string Complaint() const;
  void End();
  void PersistProfilerData() const;
  void SignalSmokeEnd(SmokeResult result);

  static std::string _profilerDataDir;

  std::vector<std::unique_ptr<ISmokeToolState>> _states;
  Ref<ISmokeToolState> _state;
  std::vector<BotCommand> _commandsToPerform;
  size_t _currentCmdIndx = 0;
  ErrorHandlingMode _errorMode = ErrorHandlingMode::Continue;
  bool _readyToRun = false, _looping = true, _succeeds = true;
  int32_t _runCount = 0, _stepsDone = 0, _failures = 0;
  std::string _firstFailure;
  std::vector<std::shared_ptr<ProfilerData>> _profilerData;
  HardwareStatsTool _hwstats;
  std::optional<SmokeResult> _result;
};
