#include "game/bot/ChoreographyToolSmokeState.h"

#include "engine/device/Preferences.h"
#include "engine/objects/World.h"
#include "game/app/OstrelApp.h"
#include "game/devtools/choreography/ChoreographyToolManager.h"
#include "game/devtools/choreography/ChoreographyToolState.h"

using Status = ISmokeToolState::TransitionStatus;
using Tool = ChoreographyToolManager;

namespace {

// What to say while there is no tool that would listen: its scene may still be on its way.
std::optional<Status> Obstacle(const Ref<Tool>& tool) {
  if (tool) return tool->IsReloading() ? std::optional(Status::InProgress) : std::nullopt;
  return OstrelApp::Instance()->GetNextTransition() ? Status::InProgress : Status::Failed;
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

Status ChoreographyToolSmokeState::ProfileMove(int32_t) {
  Preferences::SetInt("ChoreographyEditorEnabled", 1);
  const Ref<Tool> tool = World::FindFirst<Tool>();
  if (const auto obstacle = Obstacle(tool)) return *obstacle;
  if (!std::exchange(_profiling, true) || tool->ChoreographyIsActive()) return Status::InProgress;
  _profiling = false;
  return Status::Complete;
}
