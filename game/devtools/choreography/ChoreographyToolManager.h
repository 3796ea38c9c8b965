#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/Listening.h"

class BattleModel;
class BattleStage;
class ChoreographyCamera;
class ChoreographySequencer;
class ChoreographyTimeline;
class ChoreographyToolState;
class OstrelApp;
class TacticalPerformer;

// Puts up to four figures on each side of an arena. One of them can play any choreography, with any others as
// its targets. Nobody fights, so damage is not shown. The device remembers the figures in each place.
class ChoreographyToolManager final : public Component {
 public:
  static constexpr int32_t TeamSize = 4;
  static constexpr int32_t PerformerCount = 2 * TeamSize;  // the attackers first
  using Slots = std::array<std::string, TeamSize>;         // character ids; "" for an empty place
  using Legends = std::array<bool, TeamSize>;              // whether each is at the highest rank

  struct ChoreographyToolPlayData {
    std::shared_ptr<ChoreographyTimeline>
        timelineInstance;  // the copy that plays; the original stays unchanged
    Ref<ChoreographyTimeline> timelinePrefab;
    std::shared_ptr<ChoreographyCamera> cameraInstance;  // null if there is no cinematic camera
    Ref<ChoreographyCamera> cameraPrefab;
  };
  static constexpr EventName<> CloseToolEvent{"CloseChoreographyToolEvent"};
  static constexpr EventName<ChoreographyToolPlayData> ChoreographyToolPlayEvent{"ChoreographyToolPlayEvent"};
  static constexpr const char* ChoreographyToolAllowCinematicCameras =
      "ChoreographyToolAllowCinematicCameras";

  ChoreographyToolManager();
  ~ChoreographyToolManager() override;
  static void Describe(Type<ChoreographyToolManager>& type) { type.Base<Component>(); }

  void Setup();

  // --- the place. Changes take effect with the next Reload.
  const std::string& SceneID() const { return _sceneID; }
  void SetSceneID(const std::string& id);
  bool SceneChanged() const { return _sceneChanged; }
  static std::string EncounterName();  // one of the scene's layouts
  static void SetEncounterName(const std::string& name);
  void Reload() const;

  // --- the figures. Changes take effect with the next ReloadCharacters.
  Slots& AttackerProtoIDs() { return _attackerProtoIDs; }
  Slots& DefenderProtoIDs() { return _defenderProtoIDs; }
  Legends& AttackerIsLegendary() { return _attackerIsLegendary; }
  Legends& DefenderIsLegendary() { return _defenderIsLegendary; }
  void SetAttackerID(int32_t index, const std::string& id);
  void SetDefenderID(int32_t index, const std::string& id);
  void SetLegendary(int32_t index, bool legendary);  // counts through both sides
  void ReloadCharacters();
  bool IsReloading() const { return _isReloading; }

  // --- who acts, and on whom
  std::string GetCombatantID(int32_t teamIndex, int32_t slotIndex) const;
  std::string GetCombatantIDByIndex(int32_t index) const;
  Ref<TacticalPerformer> Performer(int32_t index) const;  // null if the figure is not there yet
  int32_t ActiveAttackerID() const { return _activeAttackerID; }
  void SetActiveAttackerID(int32_t index);
  std::array<bool, PerformerCount>& ActiveTargetIDs() { return _activeTargetIDs; }
  void SetTargetActive(int32_t index, bool active);
  void SetTargetVisibility(int32_t index, bool isVisible);
  void PlayChoreography(ChoreographyTimeline& choreography);
  bool ChoreographyIsActive() const { return _choreographyIsActive; }

  void EndBattle();

  void OnFrame() override;
  void OnDestroyed() override;

 private:
  // One side: its slots, and the keys under which the device stores them.
  struct Side {
    Slots& protoIDs;
    Legends& legendary;
    std::string key;
    std::array<std::string, TeamSize> configured;
  };

  BattleModel& Model() const;
  BattleStage& Stage() const;
  std::array<Side, 2> Sides();
  static void LoadSlots(const Side& side);
  Routine ReloadWhenReady();
  void ConstructBattle();
  void SpawnPerformers();

  Ref<OstrelApp> _app;  // between Setup and Teardown
  std::string _sceneID;
  bool _sceneChanged = false;
  Slots _attackerProtoIDs{"runa"}, _defenderProtoIDs{"husk"};
  Legends _attackerIsLegendary{}, _defenderIsLegendary{};
  int32_t _activeAttackerID = 0;
  std::array<bool, PerformerCount> _activeTargetIDs{false, false, false, false, true};
  bool _choreographyIsActive = false, _isReloading = false;
  std::unique_ptr<ChoreographySequencer> _sequencer;
  Ref<ChoreographyToolState> _state;
  ChoreographyToolPlayData _playing;
  Listening _heard;
};
