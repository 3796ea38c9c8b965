#pragma once

#include "engine/objects/Layout.h"
#include "game/assets/AssetHandle.h"

class BattleInstance;
class CharacterInstance;
class CombatAbility;

// Loads everything that a battle needs while the loading screen is shown. It downloads the bundles, keeps the
// choreographies with their effects and the team's pictures in memory, and puts a model for each combatant
// far away, until its performer borrows it. If something is missing, it logs a warning and does not wait.
class BattleAssetManager final : public Tracked {
 public:
  static constexpr Vec3 HiddenLoadtimeOffset{10000, 10000, 10000};
  // Played over the results.
  static constexpr const char* SummaryVictoryMusicTrack = "battleMusicVictory";
  static constexpr const char* SummaryDefeatMusicTrack = "battleMusicFailure";

  ~BattleAssetManager() override { Teardown(); }

  void Setup(const BattleInstance* battle);
  void Update();
  void Teardown();
  // Adds the character's model and choreographies. `includeUI` adds its portrait and the icons of its moves.
  void AddCharacterAssetsToList(const CharacterInstance& character, bool includeUI,
                                bool useMaterialsOverride);

  bool Active() const { return _battle != nullptr; }
  bool Started() const { return _loading; }
  bool AllBundlesDownloaded() const { return _loading && _awaitedBundles == 0; }
  bool AllCharactersReady() const { return AllBundlesDownloaded() && _awaitedAssets == 0; }
  const std::vector<std::string>& RequiredBundles() const { return _requiredBundles; }

  Ref<Object> ClaimCharacterModelByCharacterID(std::string_view characterID) const;  // null if there is none
  static void ReleaseCharacterModel(Object& model);

 private:
  struct LoadedModel {
    std::string ID;
    Ref<Object> go;
    AssetHandle<Template> h;
  };

  void AddAssetsOfDesign(const BattleInstance& battle);
  void AddCutscene(const std::string& name);
  void AddMusicOfTheEnd();
  void AddCombatAbilityChoreographiesToList(const CombatAbility& ability);
  void AddChoreography(const std::string& choreographyID);
  void KeepPicture(const std::string& assetName);
  void AddRequiredBundle(const std::string& assetName);
  void LoadBundleDependencies();
  void LoadCharacterModelForCharacter(const CharacterInstance& character, bool useMaterialsOverride);
  void OnCharacterAssetLoadComplete(LoadedModel model, bool useMaterialsOverride);

  // Owns the callbacks of this battle. After its teardown, they do nothing.
  struct Battle final : Tracked {};

  std::unique_ptr<Battle> _battle;
  bool _loading = false;
  std::vector<std::string> _requiredBundles;
  std::map<std::string, AssetHandle<Asset>> _choreographies;
  std::vector<AssetHandle<Asset>> _pictures;
  std::vector<LoadedModel> _loadedCharacters;
  int32_t _awaitedScenes = 0, _awaitedBundles = 0, _awaitedAssets = 0;
};
