#include "game/hub/CharacterSpawner.h"

#include "engine/drawing/ParticleSystem.h"
#include "game/assets/AssetManager.h"
#include "game/assets/quality/QualitySettingsManager.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/view/CharacterRank.h"
#include "game/combat/view/animation/DynamicAnimationLoader.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/AnimationStatesByContextManager.h"
#include "game/profile/Profile.h"
#include "game/render/SeenOnce.h"
#include "game/render/motion/CharacterAnimationController.h"
#include "game/render/shadows/FigureShadow.h"

namespace {

const Json::Registered<AmbientSpawnNode> registeredNode;
const Json::Registered<CharacterSpawner> registered;

constexpr float spinnerFade = 0.3f, replacedSpinnerFade = 2;

Ref<Object> CopyOnto(const Template& original, const AmbientSpawnNode& node) {
  const Ref<Object> copy = Object::Copy(original.Root(), &node.Owner());
  copy->ResetLocalPlace();
  return copy;
}

void FadeAway(const Ref<Object>& spinner, float seconds) {
  if (!spinner) return;
  for (const Ref<ParticleSystem>& particles : spinner->GetAllInTree<ParticleSystem>())
    particles->StopEmitting();
  Object::DestroyAfter(spinner, seconds);
}

std::shared_ptr<CharacterInstance> Owned(const std::string& protoId) {
  return App().GetProfile().CharacterManager().GetCharacterByProtoId(protoId);
}

void ShowRank(Object& figure, const std::string& protoId) {
  const Ref<CharacterRank> own = figure.GetInTree<CharacterRank>();
  const auto character = Owned(protoId);
  if (character) (own ? *own : figure.Add<CharacterRank>()).SetupCharacterRank(*character);
}

// Until these have loaded, the figure plays the clips that it already has.
void LoadClips(const Ref<Animator>& animator) {
  OstrelApp& app = App();
  app.GetDynamicAnimationLoader().LoadAnimationStates(
      app.GetAnimationStatesByContextManager().GetStatesFor("Skyholm"), animator);
}

float ScaleOf(const std::string& protoId) {
  const auto character = Owned(protoId);
  const CharacterViewData::Entry view = character ? character->ViewEntry() : nullptr;
  return view ? view->ModelScale.number : 1;
}

void AddSupportedShadows(Object& figure) {
  FigureShadow::Add(figure, App().GetQualitySettingsManager().GetExtra("Shadows").value_or(0));
}

}  // namespace

void AmbientSpawnNode::Describe(Type<AmbientSpawnNode>& type) {
  type.Base<Component>();
  JSON_FIELDS(AmbientSpawnNode, initialAnimation, NodeLocator);
}

void CharacterSpawner::Describe(Type<CharacterSpawner>& type) {
  type.Base<Component>();
  JSON_FIELDS(CharacterSpawner, EmptySlotTemplate, LoadingTemplate);
}

// --- requests

bool CharacterSpawner::Spawn(AssetManager& assets, const CharacterInstance& character, const Node& spawnNode,
                             OnLoaded onLoaded) {
  const CharacterViewData::Entry view = character.ViewEntry();
  if (!view || !Spawn(assets, character.ProtoID(), view->ModelPrefabAsset, spawnNode, std::move(onLoaded)))
    return false;
  _spawnEntries.at(spawnNode).scale = view->ModelScale;  // the hero may be another player's
  return true;
}

bool CharacterSpawner::Spawn(AssetManager& assets, const std::string& protoId, const std::string& assetName,
                             const Node& spawnNode, OnLoaded onLoaded) {
  AssetSpawnerEntry* const entry = Request(spawnNode, protoId, assetName);
  if (!entry) return false;
  entry->isLoading = entry->wantsSpinner = true;
  if (std::exchange(entry->state, AssetSpawnerEntry::State::LoadingIcon) ==
      AssetSpawnerEntry::State::Character) {
    Object::Destroy(entry->instance);
    entry->model = {};
  }
  const auto onModel = [=, this, mod = entry->mod](const AssetHandle<Template>& model) {
    OnModelLoaded(spawnNode, mod, model, onLoaded);
  };
  assets.LoadAssetAsync<Template>(assetName, {this, onModel});
  return true;
}

void CharacterSpawner::SpawnDefault(const Node& spawnNode, const OnLoaded& onLoaded) {
  AssetSpawnerEntry* const entry =
      Request(spawnNode, Files::blankCharacterPrefab, Files::blankCharacterPrefab);
  if (!entry) return;
  Clear(*entry);
  onLoaded(nullptr);
}

// Cancels all earlier requests for the place. Null if there is nothing to do.
CharacterSpawner::AssetSpawnerEntry* CharacterSpawner::Request(const Node& spawnNode,
                                                               const std::string& protoId,
                                                               const std::string& assetName) {
  if (!spawnNode) return nullptr;
  AssetSpawnerEntry& entry = _spawnEntries[spawnNode];
  if (entry.protoId == protoId && entry.assetName == assetName) return nullptr;
  LoggingManager::Log("Spawning " + protoId + ":" + assetName + " into spawn node " +
                      spawnNode->Owner().Name() + ":" + spawnNode->NodeLocator + " ( already loaded " +
                      entry.protoId + ")");
  entry.protoId = protoId;
  entry.assetName = assetName;
  entry.scale.reset();
  entry.spawnRoutine.Stop();
  entry.mod = ++_wishes;
  return &entry;
}

void CharacterSpawner::Despawn(const Node& spawnNode) {
  const auto entry = _spawnEntries.find(spawnNode);
  if (entry == _spawnEntries.end()) return;
  Clear(entry->second);
  entry->second.protoId.clear();
}

void CharacterSpawner::Clear(AssetSpawnerEntry& entry) {
  entry.spawnRoutine.Stop();
  entry.isLoading = entry.wantsSpinner = false;
  entry.state = AssetSpawnerEntry::State::LoadingIcon;
  Object::Destroy(entry.instance);
  entry.model = {};
}

void CharacterSpawner::CreateSpinner(const Node& spawnNode) {
  if (EmptySlotTemplate) _spawnEntries[spawnNode].instance = CopyOnto(*EmptySlotTemplate, *spawnNode);
}

void CharacterSpawner::TransferNodeId(const Node& from, const Node& to) {
  if (auto entry = _spawnEntries.extract(from)) _spawnEntries[to] = std::move(entry.mapped());
}

bool CharacterSpawner::NodeHasCharacter(const Node& spawnNode) const {
  const auto entry = _spawnEntries.find(spawnNode);
  return entry != _spawnEntries.end() && entry->second.state == AssetSpawnerEntry::State::Character;
}

bool CharacterSpawner::NodeHasSpecificCharacter(const Node& spawnNode, std::string_view protoId) const {
  return NodeHasCharacter(spawnNode) && _spawnEntries.at(spawnNode).protoId == protoId;
}

bool CharacterSpawner::IsLoading() const {
  return std::ranges::any_of(_spawnEntries, [](const auto& entry) { return entry.second.isLoading; });
}

// --- loaded figures

void CharacterSpawner::OnFrame() {
  for (auto& [node, entry] : _spawnEntries) {
    if (!std::exchange(entry.wantsSpinner, false) || !node || !LoadingTemplate) continue;
    FadeAway(entry.instance, replacedSpinnerFade);
    entry.instance = CopyOnto(*LoadingTemplate, *node);
  }
}

void CharacterSpawner::OnModelLoaded(const Node& spawnNode, int32_t mod, const AssetHandle<Template>& model,
                                     const OnLoaded& onLoaded) {
  const auto found = _spawnEntries.find(spawnNode);
  if (!spawnNode || found == _spawnEntries.end()) return;
  AssetSpawnerEntry& entry = found->second;
  if (entry.mod != mod || !entry.isLoading) return;
  if (!model.IsLoaded()) return Despawn(spawnNode);  // so that it can be requested again
  entry.spawnRoutine = Start(Instantiate(spawnNode, model, onLoaded));
}

Routine CharacterSpawner::Instantiate(Node spawnNode, AssetHandle<Template> model, OnLoaded onLoaded) {
  co_await NextFrame();
  if (!OstrelApp::Instance() || !spawnNode || !_spawnEntries.contains(spawnNode)) co_return;
  AssetSpawnerEntry& entry = _spawnEntries.at(spawnNode);
  FadeAway(entry.instance, spinnerFade);
  entry.model = model;
  entry.state = AssetSpawnerEntry::State::Character;
  entry.isLoading = entry.wantsSpinner = false;

  const Ref<Object> figure = entry.instance = CopyOnto(*model.Asset(), *spawnNode);
  figure->SetLayerOfTree(Owner().Layer());
  figure->SetLocalScale(Vec3(entry.scale ? *entry.scale : ScaleOf(entry.protoId)));
  ShowRank(*figure, entry.protoId);
  CharacterAnimationController& animation = figure->Add<CharacterAnimationController>();
  animation.Load();
  LoadClips(animation.anim);
  animation.ForceAction(spawnNode->initialAnimation);
  AddSupportedShadows(*figure);
  figure->Add<SeenOnce>();
  onLoaded(figure);
}

void CharacterSpawner::OnDestroyed() {
  for (auto& [node, entry] : std::exchange(_spawnEntries, {})) Clear(entry);
}
