#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/Listening.h"
#include "json/OrderedMap.h"

class BattleModel;
class BattleStage;
class TacticalPerformer;
struct CombatBeginEncounterData;

// Shows what happens around the moves of a battle: the flight into the arena, the arrival of each wave and
// its boss, and the end. Meanwhile the simulation waits for CombatFinishedTransitionEvent. The BattleStage
// adds an ArenaPerformer to the selected layout, and destroys it after the battle.
class ArenaPerformer final : public Component {
 public:
  struct WaveNumber {
    int32_t wave = 0;  // from 0
    int32_t waves = 0;
  };
  static constexpr EventName<WaveNumber> ShowWaveCounterEvent{"ShowWaveCounterEventName"};
  static constexpr EventName<> HideWaveCounterEvent{"HideWaveCounterEventName"};  // a wave is over
  static void Describe(Type<ArenaPerformer>& type) { type.Base<Component>(); }

  void Setup(BattleModel& battleModel, BattleStage& stage);
  void ReplayCameraIntroOnly();  // unless another sequence is playing

 private:
  using Positions = Json::OrderedMap<int32_t>;
  using Cast = std::vector<Ref<TacticalPerformer>>;

  // --- the sequences. A new one stops the one before.
  void Play(Routine sequence);
  Routine PlayArenaIntro(CombatBeginEncounterData encounter);
  Routine PlayEncounterTransition(CombatBeginEncounterData encounter);
  Routine PlayArenaOutro(bool victory);

  // --- their steps
  Routine PlayCutscene(std::string cutscene);
  Routine ShowArena(bool fadeIn);
  Routine PlayCameraIntro();
  Routine PlayTextIntro();
  Routine BringOnWave(CombatBeginEncounterData encounter);
  Routine AnnounceWave(WaveNumber number);
  Routine IntroduceBoss(int32_t encounterIndex);
  Routine TakeBows(bool victory);
  Routine WaitForChoreosToComplete();
  Cast SpawnCharacters(const Positions& positions);
  void ClearDeadPerformers();
  Cast Standing(int32_t faction) const;
  void Perform(const std::string& choreographyID, const Cast& cast, bool useCinematicCameras = false);

  Ref<BattleModel> _battleModel;
  Ref<BattleStage> _stage;
  RoutineHandle _cinematic;
  Listening _heard;  // until the battle is canceled
};
