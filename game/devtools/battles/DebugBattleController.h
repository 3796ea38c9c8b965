#pragma once

#include "engine/objects/Component.h"
#include "json/Value.h"

class BattleInstance;
class BattleResultData;
struct DesignData;
enum class CharacterControllerType : int32_t;

// For balancing battles: fights one battle many times in a row without showing it, with a team from a file,
// and writes a table next to the package. The enemies are the battle's own, or another team from a file. One
// run at a time. This component belongs to the application's object.
class DebugBattleController final : public Component {
 public:
  static constexpr std::string_view TeamFolder = "/Resources/Data/BattleSimTeams/";
  static void Describe(Type<DebugBattleController>& type) { type.Base<Component>(); }
  static DebugBattleController& Get();

  // --- what to fight. The files are JSON, with a list of characters in "AttackerCharacterData". The
  // attackers are called debugCharacter0 to debugCharacter3.
  std::string ScriptedBattle = "battle_1_8";
  // In the package.
  std::string SuperTeamFilePath = "/Resources/Data/BattleSimTeams/debug_battle_data_team.txt";
  std::string DefenderTeamFilePath;  // "" for the battle's own enemies
  int32_t PlayXtime = 50;

  // Reads the files, which throws if one is unreadable, and starts. The callback runs at the end.
  void StartTestBattle(Action<> readyCB);
  void Stop() { _isStopped = true; }  // after the current battle
  bool IsRunning() const { return _run.Running(); }

  // --- progress
  int32_t CurrentBattleIndex() const { return _currentBattleIndex; }
  int32_t Victories() const { return _victories; }
  float GetAverageBattleLength() const;  // in seconds
  float GetTotalTimeElapsed() const;
  float GetEstimatedTimeRemaining(int32_t currentBattleIndex, int32_t totalBattles) const;
  const std::string& Problem() const { return _problem; }  // why the last run ended early

  // --- the table
  std::string GenerateResultFilePath() const;
  const std::string& Results() const { return _results; }

  std::shared_ptr<BattleInstance> CreateFakeBattle(const Json::Value& attackingCharacters,
                                                   CharacterControllerType attackerController,
                                                   CharacterControllerType defenderController,
                                                   const std::string& scriptedBattle,
                                                   const DesignData& design);

 private:
  void LoadDefendersFromFile(const Json::Value& file);
  void MeasureTeam(const Json::Value& team);
  Routine Run(Action<> readyCB);
  Routine Fight();
  void BeginBattle();
  void AddOutputFileHeader();
  void OnBattleFinished(const std::shared_ptr<BattleResultData>& result);
  void RecordData(const BattleResultData& result);
  void PrintData() const;

  Json::Value _teamsFile;
  std::vector<Json::Value> _defenders;
  std::vector<std::string> _defenderIds;

  RoutineHandle _run;
  bool _isStopped = false;
  int32_t _currentBattleIndex = 0, _victories = 0;
  double _lastTime = 0;  // when the battle began
  std::vector<float> _battleTimesElapsed;

  int32_t _teamAvgRank = 0, _teamAvgLvl = 0, _teamAvgGear = 0;
  std::array<std::string, 4> _characterProtoID;
  std::string _results, _problem;
};
