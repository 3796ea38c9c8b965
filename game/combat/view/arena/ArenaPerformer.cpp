#include "game/combat/view/arena/ArenaPerformer.h"

#include "engine/base/Clock.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/World.h"
#include "game/cellar/LocalizationManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/ArenaManager.h"
#include "game/combat/view/BattleManager.h"
#include "game/combat/view/BattleStage.h"
#include "game/combat/view/TacticalEncounterLayout.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/combat/view/TacticalPerformerSpawner.h"
#include "game/combat/view/TacticalPerformerUI.h"
#include "game/combat/view/arena/ArenaIntroUIController.h"
#include "game/combat/view/arena/WaveCounterUIController.h"
#include "game/combat/view/camera/CombatCamera.h"
#include "game/combat/view/camera/TacticalCameraNode.h"
#include "game/combat/view/choreography/CommonChoreographies.h"
#include "game/combat/view/choreography/IChoreographySequencer.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ArenaPrototype.h"
#include "game/tutorial/cutscenes/CutsceneManager.h"
#include "game/ui/framework/popups/FadeToColorController.h"

namespace {

const Json::Registered<ArenaPerformer> registered;

constexpr float longestTitle = 8;  // seconds; the title's screen may be closed before it calls back

float Along(const Curve& curve, float progress) {
  return curve.Empty() ? progress : curve.At(progress);
}

}  // namespace

void ArenaPerformer::Setup(BattleModel& battleModel, BattleStage& stage) {
  _battleModel = &battleModel;
  _stage = &stage;
  const auto begin = [this](const CombatBeginEncounterData& encounter) {
    Play(encounter.EncounterIndex == 0 ? PlayArenaIntro(encounter) : PlayEncounterTransition(encounter));
  };
  const auto finish = [this](const SimArenaFinishData& result) { Play(PlayArenaOutro(result.IsConquered)); };
  const auto cancel = [this] { _heard.End(); };
  _heard.On(battleModel.Events(), BattleWords::CombatBeginEncounterEvent, {this, begin});
  _heard.On(battleModel.Events(), ArenaManager::SimArenaFinishEvent, {this, finish});
  _heard.On(battleModel.Events(), BattleWords::CombatCancelEventName, {this, cancel});
}

// --- the sequences. If a step throws, the sequence goes on with the next one.

void ArenaPerformer::Play(Routine sequence) {
  _cinematic.Stop();
  _cinematic = Start(std::move(sequence), _battleModel.Get());
}

Routine ArenaPerformer::PlayArenaIntro(CombatBeginEncounterData encounter) {
  co_await PlayCutscene(_stage->EncounterTreatment().CutsceneFor(0, false, false));
  SpawnCharacters(encounter.AttackingCharacterPositions);
  co_await ShowArena(true);
  co_await BringOnWave(encounter);
  _battleModel->Events().QueueEvent(BattleWords::CombatFinishedTransitionEvent);
}

Routine ArenaPerformer::PlayEncounterTransition(CombatBeginEncounterData encounter) {
  _battleModel->Events().QueueEvent(HideWaveCounterEvent);
  ClearDeadPerformers();
  co_await PlayCutscene(_stage->EncounterTreatment().CutsceneFor(encounter.EncounterIndex, false, false));
  co_await BringOnWave(encounter);
  _battleModel->Events().QueueEvent(BattleWords::CombatFinishedTransitionEvent);
}

Routine ArenaPerformer::PlayArenaOutro(bool victory) {
  co_await WaitForChoreosToComplete();
  _battleModel->Events().QueueEvent(HideWaveCounterEvent);
  co_await TakeBows(victory);
  co_await PlayCutscene(_stage->EncounterTreatment().CutsceneFor(0, true, victory));
  _battleModel->Events().QueueEvent(BattleWords::AllCombatPerformanceEndedEventName, victory);
  _battleModel->Events().QueueEvent(BattleWords::CombatFinishedTransitionEvent);
}

void ArenaPerformer::ReplayCameraIntroOnly() {
  if (!_cinematic.Running()) Play(ShowArena(false));
}

// --- the entrance

// Hides the performers, because those who speak in the cutscene would be seen twice.
Routine ArenaPerformer::PlayCutscene(std::string cutscene) {
  if (cutscene.empty()) co_return;
  const auto show = [this](bool visible) {
    for (const int32_t faction : {BattleWords::AttackerFactionID, BattleWords::DefenderFactionID}) {
      for (const Ref<TacticalPerformer>& fighter : _stage->SelectedLayout()->Performers(faction))
        fighter->AttemptVisibilityChange(visible);
    }
  };
  show(false);
  co_await App().GetCutsceneManager().PlayAndWait(std::move(cutscene), false, true, 0);
  co_await App().GetCutsceneManager().WaitUntilSpeakersLeave();
  show(true);
}

Routine ArenaPerformer::ShowArena(bool fadeIn) {
  const RoutineHandle title = Start(PlayTextIntro(), _battleModel.Get());
  const Ref<FadeToColorController> fader = fadeIn ? App().GetFadeToColor() : nullptr;
  if (fader) fader->FadeIn(Color{0, 0, 0, 1}, FadeToColorController::STANDARD_FADE_DURATION, nullptr);
  co_await PlayCameraIntro();
  co_await title;
}

Routine ArenaPerformer::PlayCameraIntro() {
  const Ref<CombatCamera> camera = World::FindFirst<CombatCamera>();
  if (!camera || !camera->SwitchMode(CombatCamera::Key::Tactical)) co_return;
  const Ref<TacticalEncounterLayout> layout = _stage->SelectedLayout();
  const Ref<Object> from = layout->introCameraPosition;
  if (!from || !layout->GetCameraNode()) co_return;

  for (float time = 0;; time += Clock::FrameTime()) {
    const Ref<TacticalCameraNode> to = layout->GetCameraNode();  // the node changes with the window's shape
    const float progress = time < layout->introCameraDuration ? time / layout->introCameraDuration : 1;
    const float way = Along(layout->IntroPositionTweenCurve, progress);
    const Quat turned =
        Slerp(from->Rotation(), to->Owner().Rotation(), Along(layout->IntroRotationTweenCurve, progress));
    camera->SetTargetPose({Lerp(from->Position(), to->Owner().Position(), way), turned * Vec3(0, 0, 1),
                           turned * Vec3(0, 1, 0)});
    camera->SetTargetFoV(
        Lerp(layout->introCameraFoV, to->FoVForWindow(), Along(layout->IntroFOVTweenCurve, progress)));
    if (progress >= 1) co_return;
    co_await NextFrame();
  }
}

Routine ArenaPerformer::PlayTextIntro() {
  const auto arena = ArenaPrototype::OfBattle(_battleModel->Design().protoDB,
                                              _battleModel->CurrentBattleInstance()->ScriptedBattle);
  if (!arena || (arena->WorldName.empty() && arena->RegionName.empty())) co_return;

  const LocalizationManager& texts = App().GetLocalizationManager();
  const auto done = std::make_shared<bool>(false);
  ArenaIntroUIController::Show(
      {texts.T(arena->WorldName), texts.T(arena->RegionName), [done] { *done = true; }});
  for (float waited = 0; !*done && waited < longestTitle; waited += Clock::FrameTime()) co_await NextFrame();
}

// --- the waves

Routine ArenaPerformer::BringOnWave(CombatBeginEncounterData encounter) {
  const RoutineHandle announcement =
      Start(AnnounceWave({encounter.EncounterIndex, encounter.TotalEncounters}), _battleModel.Get());
  Cast newcomers = SpawnCharacters(encounter.DefendingCharacterPositions);
  for (const Ref<TacticalPerformer>& defender : newcomers) defender->SetVisibility(false);
  std::erase_if(newcomers, [](const auto& defender) { return defender->IsDead(); });
  Perform(CommonChoreographies::BeamInDefender, newcomers);
  co_await WaitForChoreosToComplete();
  // The choreography has made them visible, unless it is missing.
  for (const Ref<TacticalPerformer>& defender : newcomers) defender->AttemptVisibilityChange(true);

  co_await announcement;
  co_await IntroduceBoss(encounter.EncounterIndex);
  _battleModel->Events().QueueEvent(ShowWaveCounterEvent,
                                    {encounter.EncounterIndex, encounter.TotalEncounters});
}

Routine ArenaPerformer::AnnounceWave(WaveNumber number) {
  const auto done = std::make_shared<bool>(false);
  WaveCounterUIController::Show({number.wave, number.waves, [done] { *done = true; }, number.wave == 0});
  for (float waited = 0; !*done && waited < longestTitle; waited += Clock::FrameTime()) co_await NextFrame();
}

ArenaPerformer::Cast ArenaPerformer::SpawnCharacters(const Positions& positions) {
  const TacticalEncounterLayout& layout = *_stage->SelectedLayout();
  Cast spawned;
  for (const auto& [id, position] : positions) {
    const Ref<TacticalPerformerSpawner> spawner = layout.GetNodeSpawner(position);
    if (spawner) spawner->SpawnCombatantByID(id, position);
    if (!spawner || !spawner->IsPerformerReady()) {
      LoggingManager::LogWarning(id + " cannot stand on node " + std::to_string(position));
      continue;
    }
    spawned.push_back(spawner->Performer());
    if (const auto bars = layout.GetNodeSpawnerUI(position)) bars->UpdateHealthBar(spawned.back()->Owner());
  }
  return spawned;
}

// All who are left of the last wave have fallen or given up. Fallen attackers stay.
void ArenaPerformer::ClearDeadPerformers() {
  for (const auto& node : _stage->SelectedLayout()->tacticalNodes) {
    if (node.teamIndex == BattleWords::DefenderFactionID && node.spawner) node.spawner->DespawnCombatant();
  }
}

Routine ArenaPerformer::IntroduceBoss(int32_t encounterIndex) {
  const EncounterTreatmentManager& treatment = _stage->EncounterTreatment();
  if (treatment.hasBossAnnouncement(encounterIndex)) treatment.getBossAnnouncement(encounterIndex)();
  const Cast defenders = Standing(BattleWords::DefenderFactionID);
  if (!treatment.UseIntroCamera || !treatment.hasIntroCamera(encounterIndex) || defenders.empty()) co_return;

  const auto named =
      std::ranges::find(defenders, treatment.BossName(encounterIndex), [&](const auto& defender) {
        return _battleModel->FindCurrentCombatant(defender->Config().CombatantID)->Name();
      });
  Perform(treatment.getIntroCamera(encounterIndex), {named == defenders.end() ? defenders.front() : *named},
          true);
  co_await WaitForChoreosToComplete();
  // With Fast, the boss's title would stay on, as if it named the hero who is seen next.
  if (const Ref<ArenaIntroUIController> title = World::FindFirst<ArenaIntroUIController>()) title->Close();
}

// --- the end

Routine ArenaPerformer::TakeBows(bool victory) {
  if (_battleModel->RecallTrigger && !victory) {
    Perform(CommonChoreographies::BeamOutAttacker, Standing(BattleWords::AttackerFactionID));
  } else {
    Perform(CommonChoreographies::Victory,
            Standing(victory ? BattleWords::AttackerFactionID : BattleWords::DefenderFactionID));
  }
  co_await WaitForChoreosToComplete();
}

// --- choreographies

ArenaPerformer::Cast ArenaPerformer::Standing(int32_t faction) const {
  Cast standing = _stage->SelectedLayout()->Performers(faction);
  std::erase_if(standing, [](const auto& performer) { return performer->IsDead(); });
  return standing;
}

void ArenaPerformer::Perform(const std::string& choreographyID, const Cast& cast, bool useCinematicCameras) {
  auto* sequencer = dynamic_cast<IChoreographySequencer*>(App().GetBattleManager().View());
  if (!sequencer || cast.empty()) return;
  sequencer->BeginBulkExecuteChoreography();
  for (const Ref<TacticalPerformer>& performer : cast)
    sequencer->AddBulkExecuteChoreography(choreographyID, performer->Config().CombatantID, {},
                                          useCinematicCameras);
  sequencer->EndBulkExecuteChoreography(true);
}

Routine ArenaPerformer::WaitForChoreosToComplete() {
  while (App().GetBattleManager().ActiveChoreos() > 0) co_await NextFrame();
}
