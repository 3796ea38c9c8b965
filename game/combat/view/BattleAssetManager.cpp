#include "game/combat/view/BattleAssetManager.h"

#include "engine/drawing/Animator.h"
#include "game/assets/AssetManager.h"
#include "game/assets/audio/MusicManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/rules/MoveModel.h"
#include "game/combat/sim/BattleInstance.h"
#include "game/combat/view/choreography/CommonChoreographies.h"
#include "game/common/App.h"
#include "game/common/HelpersLookups.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ArenaPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/ScriptedBattlePrototype.h"
#include "game/profile/CharacterInstance.h"
#include "game/render/MaterialOverrideLink.h"
#include "game/tutorial/cutscenes/CutsceneManager.h"

namespace {

void SetAlwaysMoves(const Object& model, bool always) {
  if (const Ref<Animator> animator = model.GetInTree<Animator>()) animator->alwaysMoves = always;
}

}  // namespace

void BattleAssetManager::Setup(const BattleInstance* battle) {
  Teardown();
  _battle = std::make_unique<Battle>();
  if (!battle) return;

  for (const char* id : CommonChoreographies::All) AddChoreography(id);
  for (const auto& defender : battle->DefenderCharacterData)
    AddCharacterAssetsToList(*defender, false,
                             !Helpers::IsPrestigeActive() || defender->PrestigeCount() == 0);
  for (const auto& attacker : battle->AttackerCharacters) AddCharacterAssetsToList(*attacker, true, false);
  AddAssetsOfDesign(*battle);
  AddMusicOfTheEnd();
}

void BattleAssetManager::Update() {
  if (!Active() || _awaitedScenes > 0 || std::exchange(_loading, true)) return;
  LoadBundleDependencies();
  _awaitedBundles = static_cast<int32_t>(_requiredBundles.size());
  const Action<const std::string&> downloaded(_battle.get(),
                                              [this](const std::string&) { --_awaitedBundles; });
  for (const std::string& bundle : _requiredBundles)
    App().GetAssetManager().DownloadAsset(bundle, downloaded);
}

void BattleAssetManager::Teardown() {
  for (const LoadedModel& model : std::exchange(_loadedCharacters, {})) Object::Destroy(model.go);
  _choreographies.clear();
  _pictures.clear();
  _requiredBundles.clear();
  _awaitedScenes = _awaitedBundles = _awaitedAssets = 0;
  _loading = false;
  _battle.reset();
}

// --- what to load

void BattleAssetManager::AddAssetsOfDesign(const BattleInstance& battle) {
  const ProtoDBManager& records = App().GetProtoDB();
  const auto design = records.GetPrototype<ScriptedBattlePrototype>(battle.ScriptedBattle);
  if (!design) return;
  for (const EncounterData& wave : design->Encounters) {
    AddChoreography(wave.IntroCameraPrefab);
    AddCutscene(wave.Cutscene);
  }
  AddCutscene(design->EndCutscene);
  if (const auto arena = records.GetPrototype<ArenaPrototype>(design->Arena))
    AddRequiredBundle(arena->MusicTrackAsset);
}

// Adds the models of all who speak in it. The cutscene's screen creates their figures when they appear.
void BattleAssetManager::AddCutscene(const std::string& name) {
  if (name.empty()) return;
  ++_awaitedScenes;
  const auto loaded = [this](const std::shared_ptr<const CutsceneManager::Book>& scene) {
    --_awaitedScenes;
    if (!scene) return;
    for (const std::string& model : App().GetCutsceneManager().ModelsOf(*scene)) AddRequiredBundle(model);
  };
  App().GetCutsceneManager().LoadCutscene(name, {_battle.get(), loaded}, false);
}

// Loaded now, because a battle must be able to end even if the connection is lost meanwhile.
void BattleAssetManager::AddMusicOfTheEnd() {
  const MusicManager& music = App().GetMusicManager();
  for (const char* name : {SummaryVictoryMusicTrack, SummaryDefeatMusicTrack}) {
    if (!music.HasMusicTrack(name)) continue;
    AddRequiredBundle(music.GetMusicTrack(name).AssetName);
    AddRequiredBundle(music.GetMusicTrack(name).NextTrackName);
  }
}

void BattleAssetManager::AddCharacterAssetsToList(const CharacterInstance& character, bool includeUI,
                                                  bool useMaterialsOverride) {
  for (const auto& move : character.MoveList()) {
    AddChoreography(move->ChoreographyId);
    for (const auto& ability : move->Abilities) AddCombatAbilityChoreographiesToList(*ability);
  }
  LoadCharacterModelForCharacter(character, useMaterialsOverride);
  if (!includeUI) return;
  if (const CharacterViewData::Entry view = character.ViewEntry()) KeepPicture(view->Portrait);
  for (const auto& move : character.MoveList()) KeepPicture(move->Icon);
}

void BattleAssetManager::AddCombatAbilityChoreographiesToList(const CombatAbility& ability) {
  AddChoreography(ability.ChoreographyId);
  for (const auto& child : ability.Abilities) AddCombatAbilityChoreographiesToList(*child);
}

// Loading a timeline also loads its effects and their sounds. That is too much for a frame during a battle.
void BattleAssetManager::AddChoreography(const std::string& choreographyID) {
  if (choreographyID.empty() || _choreographies.contains(choreographyID)) return;
  AddRequiredBundle(choreographyID);
  ++_awaitedAssets;
  _choreographies[choreographyID] = App().GetAssetManager().LoadAssetAsync<Asset>(
      choreographyID, {_battle.get(), [this](const AssetHandle<Asset>&) { --_awaitedAssets; }});
}

// Each turn shows other pictures immediately, so they are loaded before the first one. The battle does not
// wait for them.
void BattleAssetManager::KeepPicture(const std::string& assetName) {
  AddRequiredBundle(assetName);
  _pictures.push_back(App().GetAssetManager().LoadAssetAsync<Asset>(assetName));
}

// Built-in assets have no bundle to download.
void BattleAssetManager::AddRequiredBundle(const std::string& assetName) {
  const AssetManifest& manifest = App().GetAssetManifest();
  const std::string bundle = assetName.empty() ? "" : manifest.GetBundleName(assetName).value_or("");
  if (bundle.empty() || manifest.GetBundlePath(bundle, true).forcedLocal) return;
  if (!std::ranges::count(_requiredBundles, bundle)) _requiredBundles.push_back(bundle);
}

void BattleAssetManager::LoadBundleDependencies() {
  const AssetManifest& manifest = App().GetAssetManifest();
  for (size_t i = 0; i < _requiredBundles.size(); ++i) {
    for (const std::string& needed : manifest.GetBundleDependenciesForBundle(_requiredBundles[i])) {
      if (!std::ranges::count(_requiredBundles, needed) && !manifest.GetBundlePath(needed, true).forcedLocal)
        _requiredBundles.push_back(needed);
    }
  }
}

// --- the models

void BattleAssetManager::LoadCharacterModelForCharacter(const CharacterInstance& character,
                                                        bool useMaterialsOverride) {
  const CharacterViewData::Entry view = character.ViewEntry();
  if (!view) {
    return LoggingManager::LogError(
        "BattleAssetManager::LoadCharacterModelForCharacter Missing View Entry for character: " +
        character.ProtoID());
  }
  AddRequiredBundle(view->ModelPrefabAsset);
  ++_awaitedAssets;
  const auto loaded = [=, this, id = character.ID()](const AssetHandle<Template>& handle) {
    --_awaitedAssets;
    if (!handle.IsLoaded()) return LoggingManager::LogWarning("There is no model " + view->ModelPrefabAsset);
    OnCharacterAssetLoadComplete({.ID = id, .h = handle}, useMaterialsOverride);
  };
  App().GetAssetManager().LoadAssetAsync<Template>(view->ModelPrefabAsset, {_battle.get(), loaded});
}

void BattleAssetManager::OnCharacterAssetLoadComplete(LoadedModel model, bool useMaterialsOverride) {
  model.go = Object::Copy(model.h.Asset()->Root());
  model.go->KeepOnLoad();
  if (useMaterialsOverride) MaterialOverrideLink::SetupAllBelow(*model.go, false);
  ReleaseCharacterModel(*model.go);
  _loadedCharacters.push_back(std::move(model));
}

Ref<Object> BattleAssetManager::ClaimCharacterModelByCharacterID(std::string_view characterID) const {
  const auto model = std::ranges::find(_loadedCharacters, characterID, &LoadedModel::ID);
  if (model == _loadedCharacters.end() || !model->go) return nullptr;
  model->go->SetPosition(model->go->Position() - HiddenLoadtimeOffset);
  SetAlwaysMoves(*model->go, true);
  return model->go;
}

void BattleAssetManager::ReleaseCharacterModel(Object& model) {
  model.SetPosition(model.Position() + HiddenLoadtimeOffset);
  SetAlwaysMoves(model, false);
}
