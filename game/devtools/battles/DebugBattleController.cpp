#include "game/devtools/battles/DebugBattleController.h"

#include <numeric>

#include "engine/base/Clock.h"
#include "engine/content/FileSet.h"
#include "engine/content/Resources.h"
#include "engine/objects/Object.h"
#include "game/battle/OutpostManager.h"
#include "game/battle/TurnBasedCombatReadyState.h"
#include "game/cellar/Listening.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/combat/sim/BattleModel.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/devtools/LastingTool.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/Profile.h"
#include "json/Parser.h"
#include "json/Text.h"

static const Json::Registered<DebugBattleController> registered;

namespace {

constexpr const char* attackers = "AttackerCharacterData";

std::string AttackerId(size_t place) {
  return "debugCharacter" + std::to_string(place);
}

// Battles are not shown while this object exists.
struct Unseen {
  Unseen() { BattleModel::IsBatchRunning = true; }
  ~Unseen() { BattleModel::IsBatchRunning = false; }
  Unseen(const Unseen&) = delete;
};

int32_t AverageOf(const Json::Value& team, const char* member) {
  int64_t sum = 0;
  for (const Json::Value character : team.Elements()) sum += character[member].AsInt();
  return team.Size() > 0 ? static_cast<int32_t>(sum / team.Size()) : 0;
}

bool IsInHub() {
  const Ref<IGameState> state = App().GetGameStateManager().GetCurrentState();
  return state && state->Name() == SkyholmState::StateKey && SkyholmState::Current();
}

}  // namespace

DebugBattleController& DebugBattleController::Get() {
  return LastingTool::Get<DebugBattleController>();
}

// --- the run

void DebugBattleController::StartTestBattle(Action<> readyCB) {
  if (IsRunning()) return;
  _teamsFile = Json::Parser::ParseFile(Resources::Package() + SuperTeamFilePath);
  const Json::Value defendersFile =
      DefenderTeamFilePath.empty() ? Json::Value()
                                   : Json::Parser::ParseFile(Resources::Package() + DefenderTeamFilePath);
  LoadDefendersFromFile(defendersFile);
  MeasureTeam(_teamsFile[attackers]);
  _battleTimesElapsed.clear();
  _results.clear();
  _problem.clear();
  _currentBattleIndex = _victories = 0;
  _isStopped = false;
  _run = Start(Run(std::move(readyCB)));
}

void DebugBattleController::MeasureTeam(const Json::Value& team) {
  _teamAvgRank = AverageOf(team, "Rank");
  _teamAvgLvl = AverageOf(team, "Level");
  _teamAvgGear = AverageOf(team, "GearLevel");
  for (size_t i = 0; i < _characterProtoID.size(); ++i)
    _characterProtoID[i] = team[static_cast<int32_t>(i)]["ProtoID"].Text();
}

Routine DebugBattleController::Run(Action<> readyCB) {
  while (!IsInHub() && !_isStopped) co_await NextFrame();  // the player's own battle comes first
  const Unseen unseen;
  Listening heard;
  heard.On(App().GetEventManager(), OutpostManager::BattleFinishedEventName,
           {this, &DebugBattleController::OnBattleFinished});
  AddOutputFileHeader();
  while (_currentBattleIndex < PlayXtime && !_isStopped && _problem.empty()) co_await Fight();
  heard.End();
  try {
    if (_currentBattleIndex > 0) PrintData();
  } catch (const std::exception& problem) {
    _problem = problem.what();
  }
  readyCB();
}

Routine DebugBattleController::Fight() {
  const int32_t index = _currentBattleIndex;
  try {
    BeginBattle();
  } catch (const std::exception& problem) {
    _problem = problem.what();
    co_return;
  }
  while (_currentBattleIndex == index) {
    if (!App().HasGottenThroughLoad()) {  // nothing reports how that battle ends
      _problem = "The game has started again";
      co_return;
    }
    co_await NextFrame();
  }
  while (!IsInHub()) co_await NextFrame();
}

void DebugBattleController::BeginBattle() {
  const std::shared_ptr<BattleInstance> battle = CreateFakeBattle(
      _teamsFile[attackers], CharacterControllerType::AICharacterControllerV2,
      CharacterControllerType::AICharacterControllerV2, ScriptedBattle, App().GetProfile().Services().design);
  _lastTime = Clock::SinceStart();
  TurnBasedCombatReadyState::Begin(App(), battle);
}

void DebugBattleController::OnBattleFinished(const std::shared_ptr<BattleResultData>& result) {
  if (!result) return;
  RecordData(*result);
  // Other code handles the end of the battle after this, and cleans up.
  const Action<> next(this, [this] { ++_currentBattleIndex; });
  App().CoroutineRunner().Start(OstrelApp::DoAfterFrames(2, next));
}

// --- the battle

void DebugBattleController::LoadDefendersFromFile(const Json::Value& file) {
  _defenders.clear();
  _defenderIds.clear();
  for (const Json::Value defender : file[attackers].Elements()) {
    _defenders.push_back(defender);
    _defenderIds.push_back(defender["ID"].Text());
  }
}

std::shared_ptr<BattleInstance> DebugBattleController::CreateFakeBattle(
    const Json::Value& attackingCharacters, CharacterControllerType attackerController,
    CharacterControllerType defenderController, const std::string& scriptedBattle, const DesignData& design) {
  const auto scripted = BattleInstance::CreateFakeBattleFromScriptedBattle(
      attackingCharacters, attackerController, defenderController, scriptedBattle, design);
  if (_defenders.empty()) return scripted;

  for (const Json::Value attacker : attackingCharacters.Elements()) {
    const std::string id = attacker["ID"].Text();
    if (std::ranges::count(_defenderIds, id) == 0) continue;
    LoggingManager::LogError("Duplicate Attacker and Defender IDs (" + id +
                             ") -- Change defender IDs to be unique!");
  }
  Json::Builder data = scripted->Save();
  data["DefenderCharacterData"] =
      Json::Builder::Build(_defenders, [](const Json::Value& one) { return one; });
  data["DefenderSuperteam"]["Heroes"] =
      Json::Builder::Build(_defenderIds, [](const std::string& id) { return id; });
  const auto battle = std::make_shared<BattleInstance>(data, design, attackerController, defenderController);
  EncounterLayoutData wave;
  for (int32_t slot = 4; const std::string& id : _defenderIds)
    wave.Defenders.emplace_back(id).SlotID = slot++;
  battle->Encounters = {wave};
  battle->IsFakeBattle = true;
  return battle;
}

// --- time

float DebugBattleController::GetTotalTimeElapsed() const {
  return std::accumulate(_battleTimesElapsed.begin(), _battleTimesElapsed.end(), 0.0f);
}

float DebugBattleController::GetAverageBattleLength() const {
  const float sum = GetTotalTimeElapsed();
  return sum > 0 ? sum / static_cast<float>(_battleTimesElapsed.size()) : 0;
}

float DebugBattleController::GetEstimatedTimeRemaining(int32_t currentBattleIndex,
                                                       int32_t totalBattles) const {
  return static_cast<float>(std::max(totalBattles - currentBattleIndex, 0)) * GetAverageBattleLength();
}

// --- the table

std::string DebugBattleController::GenerateResultFilePath() const {
  return Resources::Package() + "/../battleSim_" + (_defenders.empty() ? ScriptedBattle : "pvpTeam") + ".csv";
}

void DebugBattleController::AddOutputFileHeader() {
  std::string enemies;
  for (const Json::Value& defender : _defenders) {
    const auto value = [&](const char* member) {
      return defender[member].IsNull() ? std::string() : std::to_string(defender[member].AsInt());
    };
    enemies += enemies.empty() ? "" : " : ";
    enemies += defender["ProtoID"].Text() + " (L:" + value("Level") + " R:" + value("Rank") +
               " G:" + value("GearLevel") + ")";
  }
  _results += _defenders.empty() ? "Results for " : "Results for battle vs PvP Team: ";
  _results += _defenders.empty() ? ScriptedBattle : enemies;
  _results +=
      "\nWin,CombatRating,NumberOfDeath,PowerScore,TeamAvgRank,TeamAvgLvl,TeamAvgGear,"
      "Hero1Proto,Hero1Health,Hero2Proto,Hero2Health,Hero3Proto,Hero3Health,Hero4Proto,Hero4Health,"
      "defenderKilled,defenderCount,timeElapsed\n";
}

void DebugBattleController::RecordData(const BattleResultData& result) {
  const auto lastTimeElapsed = static_cast<float>(Clock::SinceStart() - _lastTime);
  _battleTimesElapsed.push_back(lastTimeElapsed);
  _victories += result.Conquered;

  std::vector<std::string> row;
  const auto add = [&](int64_t value) { row.push_back(std::to_string(value)); };
  add(result.Conquered);
  add(result.Conquered ? result.CombatRating() : 0);
  add(result.NumberOfDeath);
  add(result.AttackerPowerScore);
  add(_teamAvgRank);
  add(_teamAvgLvl);
  add(_teamAvgGear);
  for (size_t i = 0; i < _characterProtoID.size(); ++i) {
    row.push_back(_characterProtoID[i]);
    const auto status = result.AttackerCharacterStatus.find(AttackerId(i));
    add(status == result.AttackerCharacterStatus.end() ? 0 : status->second.Health());  // for a smaller team
  }
  add(std::ranges::count_if(result.DefenderCharacterStatus,
                            [](const auto& one) { return one.second.IsDead(); }));
  add(std::ssize(result.DefenderCharacterStatus));
  row.push_back(Json::FormatFloat(lastTimeElapsed));
  for (const std::string& value : row) _results += value + ",";
  _results.back() = '\n';
}

// Begins with the mark that tells spreadsheets the encoding.
void DebugBattleController::PrintData() const {
  const std::string path = GenerateResultFilePath();
  if (!WriteFile(path, "\xEF\xBB\xBF" + _results)) throw std::runtime_error(path + " cannot be written");
  LoggingManager::Log("Battle simulation: " + path);
}
