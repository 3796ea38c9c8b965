#include "game/devtools/choreography/ChoreographyToolManager.h"

#include "engine/device/Preferences.h"
#include "engine/objects/World.h"
#include "game/battle/HeadlessBattleView.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/OptionsManager.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/combat/sim/BattleModel.h"
#include "game/combat/view/BattleManager.h"
#include "game/combat/view/BattleStage.h"
#include "game/combat/view/EncounterNodes.h"
#include "game/combat/view/TacticalPerformer.h"
#include "game/combat/view/TacticalPerformerSpawner.h"
#include "game/combat/view/camera/ChoreographyCamera.h"
#include "game/combat/view/camera/CombatCamera.h"
#include "game/combat/view/camera/CombatCameraTacticalStrategy.h"
#include "game/combat/view/camera/TacticalCameraNode.h"
#include "game/combat/view/choreography/ChoreographyTimeline.h"
#include "game/combat/view/choreography/PerformancePlayerView.h"
#include "game/combat/view/choreography/SubstituteViews.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/devtools/choreography/ChoreographyToolState.h"

namespace {

const Json::Registered<ChoreographyToolManager> registered;

constexpr const char* encounterKey = "choreoTool_attacker_scene_encounter";
constexpr const char* actorKey = "choreoTool_attacker_id";

std::string KeyOfTarget(int32_t index) {
  return "choreoTool_target_" + std::to_string(index);
}

std::shared_ptr<CharacterInstance> BuildCharacter(const std::string& id, const std::string& protoId,
                                                  bool legendary, const DesignData& design) {
  const HeroStatsData& stats = design.progression.HeroStatsData();
  const int32_t rank = legendary && stats.HasDataForHeroProtoID(protoId) ? stats.GetMaxRank(protoId) : 1;
  return std::make_shared<CharacterInstance>(
      design, Json::Value::Object({{"ID", id},
                                   {"ProtoID", protoId},
                                   {"Stamina", 0},
                                   {"XP", 0},
                                   {"LastUpdated", 0},
                                   {"Rank", rank},
                                   {"Mastery", 1},
                                   {"StaminaMod", 1},
                                   {"StrengthMod", 1},
                                   {"AgilityMod", 1},
                                   {"TrainedAbilities", Json::Value::Array()}}));
}

// The camera is already set up if another layout of this arena was shown before.
void AimCamera(const Ref<TacticalEncounterLayout>& layout) {
  const Ref<CombatCamera> camera = World::FindFirst<CombatCamera>();
  if (!camera) return;
  if (!camera->IsSetup()) camera->Setup();
  camera->SwitchMode(CombatCamera::Key::Tactical);
  if (const Ref<TacticalCameraNode> node = layout ? layout->GetCameraNode() : nullptr)
    CombatCameraTacticalStrategy::AlignCameraToNode(*camera, *node);
}

}  // namespace

ChoreographyToolManager::ChoreographyToolManager() = default;
ChoreographyToolManager::~ChoreographyToolManager() = default;

BattleModel& ChoreographyToolManager::Model() const {
  return *_app->GetBattleManager().BattleModel();
}

BattleStage& ChoreographyToolManager::Stage() const {
  return *_app->GetBattleManager().Stage();
}

// --- what the device remembers

void ChoreographyToolManager::Setup() {
  _app = OstrelApp::Instance();
  _state = As<ChoreographyToolState>(_app->GetGameStateManager().GetCurrentState());
  _sceneID = _state ? _state->SceneID() : ChoreographyToolState::DefaultScene;
  _sequencer = std::make_unique<ChoreographySequencer>(*_app, Model());
  const auto end = [this] { _choreographyIsActive = false; };
  const auto close = [this] { Object::Destroy(&Owner()); };
  _heard.On(_app->GetEventManager(), BattleWords::SequenceCompleteEventName, {this, end});
  _heard.On(_app->GetEventManager(), CloseToolEvent, {this, close});

  for (const Side& side : Sides()) LoadSlots(side);
  _sceneChanged = false;
  _activeAttackerID = Preferences::GetInt(actorKey, _activeAttackerID);
  for (int32_t i = 0; i < PerformerCount; ++i)
    _activeTargetIDs[i] = Preferences::GetInt(KeyOfTarget(i), _activeTargetIDs[i]) == 1;
  ReloadCharacters();
}

std::array<ChoreographyToolManager::Side, 2> ChoreographyToolManager::Sides() {
  const GlobalConfigManager& config = _app->GetGlobalConfig();
  return {{{_attackerProtoIDs,
            _attackerIsLegendary,
            "choreoTool_attacker_",
            {config.arenaDebugAttacker1, config.arenaDebugAttacker2, config.arenaDebugAttacker3,
             config.arenaDebugAttacker4}},
           {_defenderProtoIDs,
            _defenderIsLegendary,
            "choreoTool_defender_",
            {config.arenaDebugDefender1, config.arenaDebugDefender2, config.arenaDebugDefender3,
             config.arenaDebugDefender4}}}};
}

// A configured figure always gets its slot. "empty" leaves the slot to the figure that was chosen last.
void ChoreographyToolManager::LoadSlots(const Side& side) {
  for (int32_t i = 0; i < TeamSize; ++i) {
    const std::string slot = std::to_string(i);
    std::string& id = side.protoIDs[i];
    id = side.configured[i] == "empty" ? Preferences::GetString(side.key + slot, id) : side.configured[i];
    side.legendary[i] = Preferences::GetInt(side.key + "legendary_" + slot, side.legendary[i]) == 1;
  }
}

void ChoreographyToolManager::SetAttackerID(int32_t index, const std::string& id) {
  _attackerProtoIDs.at(index) = id;
  Preferences::SetString("choreoTool_attacker_" + std::to_string(index), id);
}

void ChoreographyToolManager::SetDefenderID(int32_t index, const std::string& id) {
  _defenderProtoIDs.at(index) = id;
  Preferences::SetString("choreoTool_defender_" + std::to_string(index), id);
}

void ChoreographyToolManager::SetLegendary(int32_t index, bool legendary) {
  const Side side = Sides().at(index / TeamSize);
  const int32_t slot = index % TeamSize;
  side.legendary[slot] = legendary;
  Preferences::SetInt(side.key + "legendary_" + std::to_string(slot), legendary);
}

void ChoreographyToolManager::SetActiveAttackerID(int32_t index) {
  _activeAttackerID = index;
  Preferences::SetInt(actorKey, index);
}

void ChoreographyToolManager::SetTargetActive(int32_t index, bool active) {
  _activeTargetIDs.at(index) = active;
  Preferences::SetInt(KeyOfTarget(index), active);
}

// --- the place

void ChoreographyToolManager::SetSceneID(const std::string& id) {
  if (_sceneID == id) return;
  _sceneChanged = true;
  _sceneID = id;
  if (_state) _state->SetSceneID(id);
}

std::string ChoreographyToolManager::EncounterName() {
  return Preferences::GetString(encounterKey, "Encounter1");
}

void ChoreographyToolManager::SetEncounterName(const std::string& name) {
  Preferences::SetString(encounterKey, name);
}

void ChoreographyToolManager::Reload() const {
  if (_state) _state->Reload();
}

// --- the figures

std::string ChoreographyToolManager::GetCombatantID(int32_t teamIndex, int32_t slotIndex) const {
  const std::string place = std::to_string(teamIndex) + "." + std::to_string(slotIndex);
  if (teamIndex == BattleWords::AttackerFactionID) return place + "-" + _attackerProtoIDs.at(slotIndex);
  if (teamIndex == BattleWords::DefenderFactionID) return place + "-" + _defenderProtoIDs.at(slotIndex);
  return place;
}

std::string ChoreographyToolManager::GetCombatantIDByIndex(int32_t index) const {
  return GetCombatantID(index / TeamSize, index % TeamSize);
}

Ref<TacticalPerformer> ChoreographyToolManager::Performer(int32_t index) const {
  const Ref<TacticalPerformer> performer =
      Stage().GetPerformerByIdInCurrentLayout(GetCombatantIDByIndex(index));
  return performer && performer->IsLoaded() ? performer : nullptr;
}

void ChoreographyToolManager::ReloadCharacters() {
  if (std::exchange(_isReloading, true)) return;
  if (const Ref<EncounterNodes> nodes = Stage().EncounterNodes()) {
    for (const Ref<TacticalEncounterLayout>& layout : nodes->GetAllLayouts()) {
      for (int32_t node = 0; node < layout->NumEncounterNodes(); ++node) {
        const Ref<TacticalPerformerSpawner> spawner = layout->GetNodeSpawner(node);
        if (spawner && spawner->IsPerformerReady()) spawner->DespawnCombatant();
      }
    }
  }
  _app->CoroutineRunner().Start(ReloadWhenReady(), this);
}

Routine ChoreographyToolManager::ReloadWhenReady() {
  co_await NextFrame();
  Guarded([&] { ConstructBattle(); }, [] { return "the choreography tool's stage"; });
  const BattleAssetManager& assets = Stage().BattleAssetManager();
  while (assets.Active() && !assets.AllCharactersReady()) co_await NextFrame();
  Guarded([&] { SpawnPerformers(); }, [] { return "the choreography tool's figures"; });
  _isReloading = false;
  if (const Ref<CombatCamera> camera = World::FindFirst<CombatCamera>()) camera->ForceUpdate();
}

// A battle in which no turn ever begins. Its moves and figures are real, but nobody makes decisions.
void ChoreographyToolManager::ConstructBattle() {
  EndBattle();
  BattleModel& model = Model();
  BattleAssetManager& assets = Stage().BattleAssetManager();
  assets.Setup(nullptr);
  BattleInstance battle;
  battle.Encounters = {EncounterLayoutData()};
  battle.Room = EncounterName();
  const std::array<Side, 2> sides = Sides();
  for (int32_t team = 0; team < 2; ++team) {
    const bool defends = team == BattleWords::DefenderFactionID;
    BattleInstance::Characters& characters =
        defends ? battle.DefenderCharacterData : battle.AttackerCharacters;
    SuperteamInstance& superteam = defends ? battle.DefenderSuperteamData : battle.AttackerSuperteam;
    for (int32_t slot = 0; slot < TeamSize; ++slot) {
      if (sides[team].protoIDs[slot].empty()) continue;
      characters.push_back(BuildCharacter(GetCombatantID(team, slot), sides[team].protoIDs[slot],
                                          sides[team].legendary[slot], model.Design()));
      assets.AddCharacterAssetsToList(*characters.back(), false, defends);
      superteam.AddCharacter(characters.back()->ID(), -1);
    }
  }

  if (const Ref<EncounterNodes> nodes = World::FindFirst<EncounterNodes>()) {
    nodes->Setup(&battle);
    AimCamera(nodes->SelectedLayout());
  }
  _app->GetBattleManager().StartNewBattle<HeadlessBattleView, ChoreographyToolSimHandle>(battle, {}, {});
  model.PushDefenders(model.CurrentBattleInstance()->DefenderCharacterData);
}

void ChoreographyToolManager::SpawnPerformers() {
  const Ref<TacticalEncounterLayout> layout = Stage().SelectedLayout();
  if (!layout) return;
  for (int32_t index = 0; index < PerformerCount; ++index) {
    const int32_t team = index / TeamSize, slot = index % TeamSize;
    const int32_t node = layout->GetNodeIndexByTeamAndIndex(team, slot);
    const Ref<TacticalPerformerSpawner> spawner = layout->GetNodeSpawner(node);
    if (spawner && !Sides()[team].protoIDs[slot].empty())
      spawner->SpawnCombatantByID(GetCombatantID(team, slot), node);
  }
}

void ChoreographyToolManager::EndBattle() {
  BattleAssetManager& assets = Stage().BattleAssetManager();
  if (assets.Active()) assets.Teardown();
}

void ChoreographyToolManager::SetTargetVisibility(int32_t index, bool isVisible) {
  if (const Ref<TacticalPerformer> performer = Performer(index)) performer->SetVisibility(isVisible);
}

// --- playing

void ChoreographyToolManager::PlayChoreography(ChoreographyTimeline& choreography) {
  const std::string source = GetCombatantIDByIndex(_activeAttackerID);
  if (!Performer(_activeAttackerID))
    return LoggingManager::LogWarning("Trying to execute move from bad source performerID " + source);
  std::vector<std::string> targets;
  for (int32_t i = 0; i < PerformerCount; ++i) {
    if (_activeTargetIDs[i] && Performer(i)) targets.push_back(GetCombatantIDByIndex(i));
  }
  if (targets.empty()) return LoggingManager::LogWarning("Trying to execute move with no valid targets");

  ChoreographyToolPlayData play{std::make_shared<ChoreographyTimeline>(), &choreography, nullptr, nullptr};
  play.timelineInstance->DeepCopyFrom(choreography);
  if (!choreography.cameraAnimation.empty()) play.cameraPrefab = choreography.cameraAnimation[0].cameraPrefab;
  if (play.cameraPrefab) {
    play.cameraInstance = std::make_shared<ChoreographyCamera>();
    play.cameraInstance->DeepCopyFrom(*play.cameraPrefab);
    play.timelineInstance->cameraAnimation[0].cameraPrefab = play.cameraInstance.get();
  }

  // A choreography that still plays keeps its own copy until it ends. Its end must not end the new one.
  EventManager& events = _app->GetEventManager();
  events.TriggerEvent(PerformancePlayerView::ChoreographyToolInterruptChoregraphy);
  _playing = play;
  _choreographyIsActive = true;
  events.TriggerEvent(ChoreographyToolPlayEvent, play);
  const bool withCameras = _app->GetOptionsManager().GetBoolSlow(ChoreographyToolAllowCinematicCameras, true);
  _sequencer->ExecuteChoreography(*play.timelineInstance, source, targets, withCameras);
}

void ChoreographyToolManager::OnFrame() {
  if (_sequencer) _sequencer->Update();
}

void ChoreographyToolManager::OnDestroyed() {
  if (!_app) return;
  _app->GetEventManager().TriggerEvent(PerformancePlayerView::ChoreographyToolInterruptChoregraphy);
  EndBattle();
  _state = nullptr;
  _sequencer.reset();
  _app = nullptr;
}
