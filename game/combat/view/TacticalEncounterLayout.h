#pragma once

#include "engine/base/Curve.h"
#include "engine/objects/Object.h"
#include "game/cellar/AspectRatio.h"

class TacticalCameraNode;
class TacticalPerformer;
class TacticalPerformerSpawner;
class TacticalPerformerUI;

// One way to set up a battle in an arena: where the combatants stand (attackers on nodes 0 to 3, defenders on
// 4 to 7), where the camera starts and rests, and which props are shown.
class TacticalEncounterLayout final : public Component {
 public:
  struct TacticalEncounterNode {
    int32_t teamIndex = 0;
    Ref<Object> transform;
    Ref<TacticalPerformerSpawner> spawner;  // a child of the layout
    Ref<TacticalPerformerUI> spawnerUI;     // may be missing
    static void Describe(Type<TacticalEncounterNode>& type);
  };
  struct TacticalEncounterCameraNode {
    Ref<TacticalCameraNode> cameraNode;
    AspectRatio::Ratio aspectRatio = AspectRatio::Ratio::r_unset;
    bool isDefault = false;
    static void Describe(Type<TacticalEncounterCameraNode>& type);
  };
  static void Describe(Type<TacticalEncounterLayout>& type);

  Ref<Object> introCameraPosition;
  float introCameraDuration = 0, introCameraFoV = 45;
  Curve IntroPositionTweenCurve, IntroRotationTweenCurve, IntroFOVTweenCurve;
  std::vector<TacticalEncounterCameraNode> tacticalCameraNodes;
  std::vector<TacticalEncounterNode> tacticalNodes;
  std::vector<Ref<Object>> ExclusiveProps;  // shown only with this layout
  std::vector<Ref<Object>> DisabledProps;   // hidden while this layout is used

  const std::string& Name() const { return Owner().Name(); }
  bool IsEnabled() const { return Owner().ActiveSelf(); }
  void SetIsEnabled(bool enabled);
  std::string ToString() const;

  // --- the nodes
  int32_t NumEncounterNodes() const { return static_cast<int32_t>(tacticalNodes.size()); }
  int32_t GetNodeIndexByTeamAndIndex(int32_t teamIndex, int32_t index) const;  // -1 for none
  Ref<TacticalPerformerSpawner> GetNodeSpawner(int32_t index) const;           // null for no such node
  Ref<TacticalPerformerUI> GetNodeSpawnerUI(int32_t index) const;
  Vec3 GetNodePosition(int32_t index) const { return tacticalNodes.at(index).transform->Position(); }
  int32_t GetNodeTeamIndex(int32_t index) const { return tacticalNodes.at(index).teamIndex; }
  const TacticalEncounterNode* TryGetNodeForCombatantID(std::string_view combatantID) const;
  std::vector<Ref<TacticalPerformer>> Performers(int32_t teamIndex) const;

  // --- points and directions; zero if there are no nodes
  static int32_t OtherTeam(int32_t teamIndex) { return (teamIndex + 1) % 2; }
  Vec3 GetTeamCenter(int32_t teamIndex) const { return CenterOf(teamIndex); }
  Vec3 GetBattleCenter() const { return CenterOf(std::nullopt); }
  Vec3 GetTeamFacing(int32_t teamIndex) const;
  Vec3 GetAttackPoint(int32_t sourceNodeIndex, int32_t targetNodeIndex, float distanceFromTarget) const;

  // The node for the screen's present aspect ratio, or else the last default one; null if there is neither.
  Ref<TacticalCameraNode> GetCameraNode() const;

 private:
  Vec3 CenterOf(std::optional<int32_t> teamIndex) const;
};
