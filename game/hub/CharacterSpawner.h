#pragma once

#include "engine/objects/Layout.h"
#include "game/assets/AssetHandle.h"
#include "game/render/motion/AnimationAction.h"

class AssetManager;
class CharacterInstance;

// A place for one hero.
class AmbientSpawnNode final : public Component {
 public:
  static void Describe(Type<AmbientSpawnNode>& type);

  AnimationAction initialAnimation = AnimationAction::Idle;
  std::string NodeLocator;  // the name by which rooms find it
};

// Puts the figures of heroes in their places in the hub, with a spinner while they load. If a place gets
// several requests, the latest one counts, in whichever order they finish loading.
class CharacterSpawner final : public Component {
 public:
  using Node = Ref<AmbientSpawnNode>;
  using OnLoaded = Action<const Ref<Object>&>;
  static void Describe(Type<CharacterSpawner>& type);

  Ref<Template> EmptySlotTemplate, LoadingTemplate;

  // False if that figure is already there or on the way. In that case, the callback does not run.
  bool Spawn(AssetManager& assets, const CharacterInstance& character, const Node& spawnNode,
             OnLoaded onLoaded = {});
  bool Spawn(AssetManager& assets, const std::string& protoId, const std::string& assetName,
             const Node& spawnNode, OnLoaded onLoaded = {});
  void SpawnDefault(const Node& spawnNode, const OnLoaded& onLoaded = {});  // leaves the place empty
  void Despawn(const Node& spawnNode);
  void CreateSpinner(const Node& spawnNode);  // marks the place as free
  void TransferNodeId(const Node& from, const Node& to);

  bool NodeHasCharacter(const Node& spawnNode) const;
  bool NodeHasSpecificCharacter(const Node& spawnNode, std::string_view protoId) const;
  bool IsLoading() const;

  void OnFrame() override;
  void OnDestroyed() override;

 private:
  struct AssetSpawnerEntry {
    enum class State { LoadingIcon, Character };

    State state = State::LoadingIcon;
    bool isLoading = false;
    bool wantsSpinner = false;  // in the next frame, unless the figure comes first
    std::string protoId, assetName;
    std::optional<float> scale;  // if unset, that of the player's own hero
    Ref<Object> instance;        // the spinner or the figure
    AssetHandle<Template> model;
    RoutineHandle spawnRoutine;
    int32_t mod = 0;  // number of the latest request
  };

  AssetSpawnerEntry* Request(const Node& spawnNode, const std::string& protoId, const std::string& assetName);
  static void Clear(AssetSpawnerEntry& entry);
  void OnModelLoaded(const Node& spawnNode, int32_t mod, const AssetHandle<Template>& model,
                     const OnLoaded& onLoaded);
  Routine Instantiate(Node spawnNode, AssetHandle<Template> model, OnLoaded onLoaded);

  std::unordered_map<Node, AssetSpawnerEntry> _spawnEntries;
  int32_t _wishes = 0;  // counts for all places, because an entry may move to another one
};
