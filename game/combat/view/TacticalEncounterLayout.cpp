#include "game/combat/view/TacticalEncounterLayout.h"

#include "engine/objects/References.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/combat/view/TacticalPerformerSpawner.h"
#include "game/combat/view/TacticalPerformerUI.h"
#include "game/combat/view/camera/TacticalCameraNode.h"

namespace {

const Json::Registered<TacticalEncounterLayout> registered;

void Show(const std::vector<Ref<Object>>& props, bool shown) {
  for (const Ref<Object>& prop : props) {
    if (prop) prop->SetActive(shown);
  }
}

}  // namespace

void TacticalEncounterLayout::TacticalEncounterNode::Describe(Type<TacticalEncounterNode>& type) {
  JSON_FIELDS(TacticalEncounterNode, teamIndex, transform, spawner, spawnerUI);
}

void TacticalEncounterLayout::TacticalEncounterCameraNode::Describe(Type<TacticalEncounterCameraNode>& type) {
  JSON_FIELDS(TacticalEncounterCameraNode, cameraNode, aspectRatio, isDefault);
}

void TacticalEncounterLayout::Describe(Type<TacticalEncounterLayout>& type) {
  type.Base<Component>();
  JSON_FIELDS(TacticalEncounterLayout, introCameraPosition, introCameraDuration, introCameraFoV,
              IntroPositionTweenCurve, IntroRotationTweenCurve, IntroFOVTweenCurve, tacticalCameraNodes,
              tacticalNodes, ExclusiveProps, DisabledProps);
}

void TacticalEncounterLayout::SetIsEnabled(bool enabled) {
  Owner().SetActive(enabled);
  Show(ExclusiveProps, enabled);
  if (enabled) Show(DisabledProps, false);
}

std::string TacticalEncounterLayout::ToString() const {
  return "[TacticalEncounterLayout: Name=" + Name() +
         ", NumEncounterNodes=" + std::to_string(NumEncounterNodes()) +
         ", IsEnabled=" + (IsEnabled() ? "True" : "False") + "]";
}

// --- the nodes

int32_t TacticalEncounterLayout::GetNodeIndexByTeamAndIndex(int32_t teamIndex, int32_t index) const {
  for (int32_t node = 0; node < NumEncounterNodes(); ++node) {
    if (tacticalNodes[node].teamIndex == teamIndex && index-- == 0) return node;
  }
  return -1;
}

Ref<TacticalPerformerSpawner> TacticalEncounterLayout::GetNodeSpawner(int32_t index) const {
  return index >= 0 && index < NumEncounterNodes() ? tacticalNodes[index].spawner : nullptr;
}

Ref<TacticalPerformerUI> TacticalEncounterLayout::GetNodeSpawnerUI(int32_t index) const {
  return index >= 0 && index < NumEncounterNodes() ? tacticalNodes[index].spawnerUI : nullptr;
}

const TacticalEncounterLayout::TacticalEncounterNode* TacticalEncounterLayout::TryGetNodeForCombatantID(
    std::string_view combatantID) const {
  const auto found = std::ranges::find_if(tacticalNodes, [&](const TacticalEncounterNode& node) {
    return node.spawner && node.spawner->Performer() && node.spawner->CombatantID() == combatantID;
  });
  return found == tacticalNodes.end() ? nullptr : &*found;
}

std::vector<Ref<TacticalPerformer>> TacticalEncounterLayout::Performers(int32_t teamIndex) const {
  std::vector<Ref<TacticalPerformer>> performers;
  for (const TacticalEncounterNode& node : tacticalNodes) {
    if (node.teamIndex == teamIndex && node.spawner && node.spawner->Performer())
      performers.push_back(node.spawner->Performer());
  }
  return performers;
}

// --- points and directions

Vec3 TacticalEncounterLayout::CenterOf(std::optional<int32_t> teamIndex) const {
  Vec3 sum(0);
  float count = 0;
  for (const TacticalEncounterNode& node : tacticalNodes) {
    if (!node.transform || node.teamIndex != teamIndex.value_or(node.teamIndex)) continue;
    sum += node.transform->Position();
    ++count;
  }
  return count > 0 ? sum / count : sum;
}

Vec3 TacticalEncounterLayout::GetTeamFacing(int32_t teamIndex) const {
  return Normalize(GetTeamCenter(OtherTeam(teamIndex)) - GetTeamCenter(teamIndex));
}

Vec3 TacticalEncounterLayout::GetAttackPoint(int32_t sourceNodeIndex, int32_t targetNodeIndex,
                                             float distanceFromTarget) const {
  if (tacticalNodes.empty()) return Vec3(0);
  const Vec3 target = GetNodePosition(targetNodeIndex);
  return target + Normalize(GetNodePosition(sourceNodeIndex) - target) * distanceFromTarget;
}

Ref<TacticalCameraNode> TacticalEncounterLayout::GetCameraNode() const {
  const AspectRatio::Ratio shape = AspectRatio::OfWindow();
  Ref<TacticalCameraNode> usual;
  for (const TacticalEncounterCameraNode& entry : tacticalCameraNodes) {
    if (entry.aspectRatio == shape) return entry.cameraNode;
    if (entry.isDefault) usual = entry.cameraNode;
  }
  return usual;
}
