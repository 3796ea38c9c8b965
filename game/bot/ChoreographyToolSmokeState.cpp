#include "game/bot/ChoreographyToolSmokeState.h"

#include "engine/device/Preferences.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/objects/World.h"
#include "game/assets/AssetManager.h"
#include "game/bot/ProfilerData.h"
#include "game/bot/SmokeTool.h"
#include "game/combat/rules/MoveModel.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/BattleManager.h"
#include "game/combat/view/choreography/ChoreographyTimeline.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/devtools/choreography/ChoreographyToolManager.h"
#include "game/devtools/choreography/ChoreographyToolState.h"
#include "game/devtools/measure/OverdrawCalculator.h"

using Status = ISmokeToolState::TransitionStatus;
using Tool = ChoreographyToolManager;

namespace {

// The answer to a command if the tool is not ready. If its scene is still loading, the bot has to wait.
std::optional<Status> Obstacle(const Ref<Tool>& tool) {
  if (tool) return tool->IsReloading() ? std::optional(Status::InProgress) : std::nullopt;
  return App().GetNextTransition() ? Status::InProgress : Status::Failed;
}

int32_t CountParticleSystems() {
  return static_cast<int32_t>(World::FindAll<ParticleSystem>().size());
}

}  // namespace

ChoreographyToolSmokeState::ChoreographyToolSmokeState(SmokeTool& smokeTool)
    : ISmokeToolState(smokeTool),
      _currentSceneID(
          Preferences::GetString("choreoTool_attacker_scene", ChoreographyToolState::DefaultScene)) {}

Status ChoreographyToolSmokeState::LoadScene(Text newSceneID, Text encounterName) {
  const Ref<Tool> tool = World::FindFirst<Tool>();
  if (const auto obstacle = Obstacle(tool)) return *obstacle;
  if (_currentSceneID == newSceneID) return Status::Complete;
  Tool::SetEncounterName(encounterName);
  _currentSceneID = newSceneID;
  tool->SetSceneID(newSceneID);
  tool->Reload();
  return Status::Complete;
}

Status ChoreographyToolSmokeState::LoadCharacter(Text characterProtoID, bool legendary) {
  const Ref<Tool> tool = World::FindFirst<Tool>();
  if (const auto obstacle = Obstacle(tool)) return *obstacle;
  for (int32_t slot = 0; slot < Tool::TeamSize; ++slot) {
    tool->SetAttackerID(slot, slot == 0 ? characterProtoID : "");
    tool->SetDefenderID(slot, slot == 0 ? characterProtoID : "");
  }
  tool->AttackerIsLegendary().fill(legendary);
  tool->DefenderIsLegendary().fill(legendary);
  tool->ReloadCharacters();
  return Status::Complete;
}

// --- a move

Status ChoreographyToolSmokeState::ProfileMove(int32_t moveIndex) {
  Preferences::SetInt("ChoreographyEditorEnabled", 1);
  const Ref<Tool> tool = World::FindFirst<Tool>();
  if (const auto obstacle = Obstacle(tool)) return *obstacle;
  if (!std::exchange(_profiling, true)) {
    PlayMove(moveIndex);
    return Status::InProgress;
  }
  if (tool->ChoreographyIsActive() || _calculator) return Status::InProgress;
  _profiling = false;
  return Status::Complete;
}

void ChoreographyToolSmokeState::PlayMove(int32_t moveIndex) {
  const OstrelApp& app = *OstrelApp::Instance();
  const CombatantInstance* actor = app.GetBattleManager().BattleModel()->GetCombatantInstance(
      World::FindFirst<Tool>()->GetCombatantIDByIndex(0));
  if (!actor) return;
  for (const auto& move : actor->MoveList()) {
    const MoveModel& data = *move->MoveData();
    if (data.ExecutionType != MoveExecutionType::Selected || data.ChoreographyId.empty()) continue;
    if (moveIndex-- > 0) continue;
    app.GetAssetManager().LoadAssetAsync<Asset>(data.ChoreographyId,
                                                {this, &ChoreographyToolSmokeState::OnMoveLoaded});
    return;
  }
}

void ChoreographyToolSmokeState::OnMoveLoaded(const AssetHandle<Asset>& move) {
  _move = move;
  const Ref<Tool> tool = World::FindFirst<Tool>();
  const Ref<ChoreographyTimeline> timeline = As<ChoreographyTimeline>(_move.Asset());
  if (!tool || !timeline) return;
  _choreoName = timeline->Name();
  tool->SetActiveAttackerID(0);
  tool->SetTargetActive(Tool::TeamSize, true);
  tool->PlayChoreography(*timeline);
  if (tool->ChoreographyIsActive()) SetupOverdrawTool();
}

void ChoreographyToolSmokeState::SetupOverdrawTool() {
  if (!_calculator) {
    _calculator = &Object::Create("Overdraw Calculator")->Add<OverdrawCalculator>();
    _calculator->Compute = OverdrawCalculator::ComputeFrequency::FrameBased;
    _calculator->AddObserver({this, &ChoreographyToolSmokeState::OnOverdrawChanged});
  }
  _maxOverdraw = -1;
  _maxParticleSystems = 0;
  _startingParticleSystems = CountParticleSystems();
}

void ChoreographyToolSmokeState::OnOverdrawChanged(float overdraw) {
  _maxOverdraw = std::max(_maxOverdraw, overdraw);
  _maxParticleSystems = std::max(_maxParticleSystems, CountParticleSystems() - _startingParticleSystems);
  const Ref<Tool> tool = World::FindFirst<Tool>();
  if (tool && tool->ChoreographyIsActive()) return;
  const auto record = std::make_shared<ChoreographySmokeProfilerData>();
  record->name = _choreoName;
  record->overdraw = _maxOverdraw;
  record->peakParticleSystems = _maxParticleSystems;
  _smokeTool.AddProfilerData(record);
  Object::Destroy(&_calculator->Owner());
}
