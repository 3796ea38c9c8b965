#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/Listening.h"
#include "json/OrderedMap.h"

class BattleModel;
class BattleStage;
class TacticalPerformer;
struct CombatBeginEncounterData;

// Stages what lies around the moves of a battle: the flight into the arena, the coming of each wave and its
// boss, and the end. The simulation waits meanwhile, until CombatFinishedTransitionEvent. The battle's stage
// adds one to the selected layout, and destroys it when the battle is over.
class ArenaPerformer final : public Component {
 public:
  struct WaveNumber {
    int32_t wave = 0;  // from 0
    int32_t waves = 0;
  };
  static constexpr EventName<WaveNumber> ShowWaveCounterEvent{"ShowWaveCounterEventName"};
  static constexpr EventName<> HideWaveCounterEvent{"HideWaveCounterEventName"};
  static void Describe(Type<ArenaPerformer>& type) { type.Base<Component>(); }

  void Setup(BattleModel& battleModel, BattleStage& stage);
  void ReplayCameraIntroOnly();  // unless something else is being staged

 private:
  using Positions = Json::OrderedMap<int32_t>;
  using Cast = std::vector<Ref<TacticalPerformer>>;

  // --- the sequences; one takes the place of another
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
