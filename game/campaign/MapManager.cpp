#include "game/campaign/MapManager.h"

#include "engine/drawing/Renderer.h"
#include "engine/drawing/Texture.h"
#include "engine/objects/World.h"
#include "engine/physics/BoxCollider.h"
#include "game/assets/PreloadManager.h"
#include "game/campaign/CampaignManager.h"
#include "game/campaign/MapNodeItem.h"
#include "game/campaign/MapNodeLink.h"
#include "game/campaign/MapPanelPvEUIController.h"
#include "game/campaign/MapPanelPvEV2UIController.h"
#include "game/campaign/MapPveFrameUIController.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/OptionsManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/events/MapLiveEventFrameUIController.h"
#include "game/profile/MapStateManager.h"
#include "game/profile/Profile.h"
#include "game/render/vfx/VFXManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/floating/FloatersUIController.h"

namespace {

const Json::Registered<MapManager> registered;

constexpr const char* linkTemplate = "MapNodeLink";
constexpr float linkDepth = 0.1f;  // below the nodes

// Null, with an error in the log, for the kinds of campaign that have no map.
const char* FrameOf(CampaignType type) {
  if (type == CampaignType::Normal) return MapPveFrameUIController::UIKey;
  if (type == CampaignType::LiveEvent) return MapLiveEventFrameUIController::UIKey;
  LoggingManager::LogError(type == CampaignType::PvP
                               ? "MapManager: Pvp campaign doesn't exist anymore"
                               : "MapManager: Survival mode campaign doesn't exist anymore");
  return nullptr;
}

}  // namespace

void MapManager::BackgroundParallax::Describe(Type<BackgroundParallax>& type) {
  JSON_FIELDS(BackgroundParallax, background);
}

void MapManager::Describe(Type<MapManager>& type) {
  type.Base<Component>();
  JSON_FIELDS(MapManager, backgroundParallaxes, mapRoot, defaultMapTexture, scrollFactors, scrollDamping,
              mapScreenGlitchVFX, mapTapVFX);
}

MapManager::MapManager() = default;
MapManager::~MapManager() = default;

MapStateManager& MapManager::Progress() const {
  return App().GetProfile().MapStateManager();
}

// --- opening and closing

void MapManager::Setup(Ref<MeshRenderer> mapBG) {
  SetEnabled(true);
  _floaters = World::FindFirst<FloatersUIController>();
  _mapBgQuad = std::move(mapBG);
  _enableInput = true;
  _isForced = false;
  _numTapsInArea = 0;
  ShowBackground(nullptr);
}

void MapManager::Teardown() {
  if (!Enabled()) return;
  SetEnabled(false);
  SetInputEnabled(false);
  RememberPlace();
  DismissMapUI();
  StopLoading();
  DestroyMap();
  _assetHandles.clear();
  _currentCampaign = nullptr;
  _floaters = nullptr;
}

void MapManager::RememberPlace() const {
  OptionsManager& options = App().GetOptionsManager();
  // While a map loads, no node is selected. The old node must go, as another map may use the same name.
  const bool isAnother = _currentMap && options.GetStringSlow(PreviousMapKey, "") != _currentMap->ProtoID;
  if (isAnother && !_selectedNode) options.Remove(PreviousNodeKey);
  if (_currentCampaign) options.SetStringSlow(PreviousCampaignKey, _currentCampaign->ProtoID);
  if (_currentMap) options.SetStringSlow(PreviousMapKey, _currentMap->ProtoID);
  if (_selectedNode) options.SetStringSlow(PreviousNodeKey, _selectedNode->NodeId());
}

void MapManager::RememberPlace(const std::string& campaignId, const std::string& mapId,
                               const std::string& nodeId) {
  OptionsManager& options = App().GetOptionsManager();
  options.SetStringSlow(PreviousCampaignKey, campaignId);
  options.SetStringSlow(PreviousMapKey, mapId);
  options.SetStringSlow(PreviousNodeKey, nodeId);
}

void MapManager::ViewMap(const std::string& campaignProtoId, const std::string& mapProtoId,
                         Action<> completeCallback) {
  const auto show = [this, completeCallback] {
    RefreshAllToCurrent();
    completeCallback();
  };
  GenerateMap(campaignProtoId, mapProtoId, {this, show});
}

void MapManager::ViewPreviousMap(Action<> completeCallback, ReturningToMapType returnToMap) {
  OptionsManager& options = App().GetOptionsManager();
  const bool willAnimate = returnToMap == ReturningToMapType::FromBattle;
  const auto show = [=, this, nodeId = options.GetStringSlow(PreviousNodeKey, "")] {
    if (!willAnimate) RefreshAllToCurrent();
    if (!CenterMapOnNode(nodeId, !willAnimate, DifficultyLevel::Easy, true))
      App().GetOptionsManager().Remove(PreviousNodeKey);
    completeCallback();
  };
  GenerateMap(options.GetStringSlow(PreviousCampaignKey, ""), options.GetStringSlow(PreviousMapKey, ""),
              {this, show});
}

// This marks all changes as seen, so that they are not shown again after the next battle.
void MapManager::RefreshAllToCurrent() {
  for (const auto& [id, node] : _nodes) node->RefreshToCurrentState();
  for (const Ref<MapNodeLink>& link : _links) {
    const bool isOpen = link->LinkStart()->CurrentNodeState() != MapNodeState::Locked &&
                        link->LinkEnd()->CurrentNodeState() != MapNodeState::Locked;
    if (isOpen) link->ConnectMapNodes(true);
  }
  Progress().MarkMapStateRead();
}

void MapManager::TryPlayMapChangeAnimations(const Action<>& completionCallback) {
  if (_isMapLoaded) {
    for (const auto& [id, node] : _nodes) node->ShowStateChangeAnimation();
    Progress().MarkMapStateRead();
  }
  completionCallback();
}

// --- building a map

void MapManager::GenerateMap(const std::string& campaignProtoId, const std::string& mapProtoId,
                             Action<> completeCallback) {
  StopLoading();
  DestroyMap();
  const ProtoDBManager& records = App().GetProtoDB();
  _currentMap = records.GetPrototype<MapPrototype>(mapProtoId);
  _currentCampaign = campaignProtoId.empty() ? App().GetCampaignManager().GetCampaignForMap(mapProtoId)
                                             : records.GetPrototype<CampaignPrototype>(campaignProtoId);
  if (!_currentMap || !_currentCampaign) throw std::invalid_argument("No campaign has the map " + mapProtoId);
  ShowMapUI();

  EventManager& events = App().GetEventManager();
  if (mapProtoId == Files::secondMapProtoID) {
    App().GetOptionsManager().SetBoolSlow(PreloadManager::SeenMap2Key, true);
    events.QueueEvent(PreloadManager::StartEventName);
  }
  events.TriggerEvent(LoadMapStartedEventName);
  _loadingFunc = App().CoroutineRunner().Start(Generate(std::move(completeCallback)), this);
}

Routine MapManager::Generate(Action<> completeCallback) {
  _assetHandles.clear();
  Names templates = {linkTemplate, _currentMap->MapBackground, _currentMap->Land};
  for (const auto& [id, node] : _currentMap->Nodes) templates.insert(TemplateOf(id));
  co_await Preload(templates);

  _nodeRoot = Object::Create("Nodes", mapRoot);
  _nodeRoot->ResetLocalPlace();
  Names parts = {mapScreenGlitchVFX, mapTapVFX};
  CreateNodes(parts);
  if (const Ref<Template> link = Loaded<Template>(linkTemplate))
    link->Root().Get<MapNodeLink>()->GetAssets(parts);
  co_await Preload(parts);

  CreatePart(_currentMap->Land, _nodeRoot);
  SetUpNodes();
  CreateLinks();
  ShowBackground(Loaded<Texture>(_currentMap->MapBackground));
  mapRoot->SetLayerOfTree(Owner().Layer());
  _isMapLoaded = _enableInput = true;
  _loadingFunc = {};
  App().GetEventManager().TriggerEvent(LoadMapCompletedEventName);
  completeCallback();
}

Routine MapManager::Preload(Names names) {
  names.erase("");
  const Action<const PreloadTask::Assets&> keep(this, [this](const PreloadTask::Assets& assets) {
    for (const AssetHandle<Asset>& asset : assets) {
      if (asset.IsLoaded()) _assetHandles.push_back(asset.Clone());
    }
  });
  _preloading = App().GetPreloadManager().GetTask(App(), {names.begin(), names.end()}, keep);
  while (!_preloading->Complete()) co_await NextFrame();
  App().GetPreloadManager().DestroyTask(_preloading);
}

void MapManager::StopLoading() {
  _loadingFunc.Stop();
  if (_preloading) _preloading->End();
  App().GetPreloadManager().DestroyTask(_preloading);
}

template <class T>
Ref<T> MapManager::Loaded(const std::string& assetName) const {
  const auto handle = std::ranges::find(_assetHandles, assetName, &IAssetHandle::AssetName);
  return handle == _assetHandles.end() ? nullptr : As<T>(handle->Resource());
}

Ref<Object> MapManager::CreatePart(const std::string& assetName, const Ref<Object>& parent) const {
  const Ref<Template> original = Loaded<Template>(assetName);
  if (!original || !parent) return nullptr;
  const Ref<Object> part = Object::Copy(original->Root(), parent);
  part->ResetLocalPlace();
  part->SetLayerOfTree(Owner().Layer());
  return part;
}

Ref<VFXBase> MapManager::PlayEffect(const std::string& assetName, const Ref<Object>& on) const {
  const Ref<Template> original = Loaded<Template>(assetName);
  if (!original || !on || !original->Root().Get<VFXBase>()) return nullptr;
  const Ref<VFXBase> effect =
      App().GetVFXManager().CloneEffectFromObject(*original->Root().Get<VFXBase>(), on->Position());
  effect->Owner().SetLayerOfTree(Owner().Layer());
  effect->SetAttactmentPoints(on, nullptr);
  effect->StartEffect(on->Position(), on->Position());
  return effect;
}

std::string MapManager::TemplateOf(const std::string& nodeId) const {
  const GlobalConfigManager& config = App().GetGlobalConfig();
  const MapNodeType type = _currentMap->Nodes.at(nodeId).Type;
  if (type == MapNodeType::LiveEvent) return config.mapNodeEventAssetName;
  if (type == MapNodeType::PvP) return config.mapNodePvPAssetName;
  const bool isBoss = type == MapNodeType::PvE && nodeId == _currentMap->BossNode;
  return isBoss ? config.mapNodeBossAssetName : config.mapNodePvEAssetName;
}

void MapManager::CreateNodes(Names& parts) {
  for (const std::string& id : Progress().GetVisibleNodesInCheckpoint(*_currentMap)) {
    if (_nodes.contains(id) || !_currentMap->Nodes.contains(id)) continue;
    const Ref<Object> made = CreatePart(TemplateOf(id), _nodeRoot);
    if (!made) continue;
    made->SetName(id);
    made->SetActive(false);  // until its parts are loaded
    _nodes[id] = made->Get<MapNodeItem>();
    _nodes[id]->GetMapNodeItemAssets(_currentMap->Nodes.at(id), parts);
  }
}

void MapManager::SetUpNodes() {
  _mapBounds = Bounds::Around(Vec3(0), Vec3(2));
  for (const auto& [id, node] : _nodes) {
    node->Setup(_currentMap, id, *this);
    const Ref<BoxCollider> collider = node->Owner().Get<BoxCollider>();
    const Vec3 extents = collider ? collider->WorldBounds().Size() : Vec3(0);
    _mapBounds.Grow(Bounds::Around(node->Owner().LocalPosition(), extents * 2.0f));
  }
}

void MapManager::CreateLinks() {
  for (const auto& [endId, rule] : _currentMap->Dependencies) {
    for (const std::string& startId : rule.Dependencies) {
      const Ref<MapNodeItem> start = FindMapNode(startId), end = FindMapNode(endId);
      const Ref<Object> made = start && end ? CreatePart(linkTemplate, _nodeRoot) : nullptr;
      if (!made) continue;
      made->SetLocalPosition(start->Owner().LocalPosition() - Vec3(0, linkDepth, 0));
      MapNodeLink& link = *_links.emplace_back(made->Get<MapNodeLink>());
      link.Setup(*this, start, end);
      const bool wasLocked = start->PreviousNodeState() == MapNodeState::Locked ||
                             end->PreviousNodeState() == MapNodeState::Locked;
      wasLocked ? link.ConnectLockedMapNodes() : link.ConnectMapNodes(true);
    }
  }
}

void MapManager::DestroyMap() {
  _isMapLoaded = _isDragging = false;
  DismissMapPanelUI();
  Object::Destroy(_nodeRoot);
  _nodes.clear();
  _links.clear();
  _currentMap = nullptr;
  _scrollToPos = _scrollDir = Vec3(0);
}

void MapManager::ShowBackground(const Ref<Texture>& picture) {
  if (!_mapBgQuad) return;
  Properties block;
  block.SetColor("_Color", picture ? Color() : Color{0, 0, 0, 1});
  block.SetTexture("_MainTex", picture ? picture : defaultMapTexture);
  _mapBgQuad->SetBlock(block);
  _mapBgQuad->SetEnabled(picture != nullptr);  // otherwise, all would be black behind the map's frame
}

// --- nodes

Ref<MapNodeItem> MapManager::FindMapNode(std::string_view nodeId) const {
  const auto node = _nodes.find(nodeId);
  return node == _nodes.end() ? nullptr : node->second;
}

void MapManager::SelectNode(const Ref<MapNodeItem>& item, DifficultyLevel difficultyLevel,
                            bool forceCameraSnap) {
  if (!item || item == _selectedNode) return;
  if (const Ref<MapNodeItem> before = std::exchange(_selectedNode, item)) before->OnMapNodeDeselected();
  item->OnMapNodeSelected();
  App().GetEventManager().TriggerEvent(MapNodeFocusEventName, forceCameraSnap);
  ShowMapPanelUI(item->NodeId(), difficultyLevel);
  CenterMapOnPoint(-item->Owner().LocalPosition(), forceCameraSnap);
}

Ref<MapNodeItem> MapManager::CenterMapOnNode(std::string_view nodeId, bool selectNode,
                                             DifficultyLevel difficultyLevel, bool forceCameraSnap) {
  const Ref<MapNodeItem> node = FindMapNode(nodeId);
  if (!node) return nullptr;
  if (selectNode) SelectNode(node, difficultyLevel, forceCameraSnap);
  CenterMapOnPoint(-node->Owner().LocalPosition(), forceCameraSnap);
  return node;
}

std::vector<Ref<MapNodeLink>> MapManager::GetLinksFromNode(const MapNodeItem& item) const {
  std::vector<Ref<MapNodeLink>> links = _links;
  std::erase_if(links, [&](const Ref<MapNodeLink>& link) { return link->LinkStart().Get() != &item; });
  return links;
}

// --- the frame and its panel

void MapManager::ShowMapUI() {
  const auto params = std::make_shared<MapFrameUIControllerParams>(_currentCampaign, _currentMap->ProtoID);
  if (_mapUI) return _mapUI->RefreshMapFrame(params);
  const char* const key = FrameOf(_currentCampaign->Type);
  const Ref<Object> frame =
      key ? App().GetUIManager().AppendToLayer(UILayerEnums::DefaultHUDLayer, key, params) : nullptr;
  if (frame) _mapUI = frame->Get<MapFrameUIController>();
}

void MapManager::DismissMapUI() {
  DismissMapPanelUI();
  if (const Ref<MapFrameUIController> frame = std::exchange(_mapUI, nullptr))
    App().GetUIManager().RemoveFromLayer(UILayerEnums::DefaultHUDLayer, &frame->Owner());
}

// If a node has several battles, the player chooses one in the panel.
void MapManager::ShowMapPanelUI(const std::string& nodeId, DifficultyLevel difficultyLevel) {
  DismissMapPanelUI();
  const MapNode& node = _currentMap->Nodes.at(nodeId);
  if (node.Type == MapNodeType::PvP) LoggingManager::LogError("MapManager: No more pvp node");
  const bool isFought = node.Type == MapNodeType::PvE || node.Type == MapNodeType::LiveEvent;
  if (_mapUI && isFought && !node.Battles.empty()) {
    const bool hasChoice = node.Battles.size() > 1;
    _mapPanelUI = App().GetUIManager().InstantiateUIElement(
        hasChoice ? MapPanelPvEUIController::UIKey : MapPanelPvEV2UIController::UIKey,
        &_mapUI->mapPanelPosition->Owner());
    if (hasChoice) {
      _mapPanelUI->Get<MapPanelPvEUIController>()->Load(*_currentMap, nodeId, difficultyLevel);
    } else {
      _mapPanelUI->Get<MapPanelPvEV2UIController>()->Load(node);
    }
    _mapPanelUI->Get<UIElement>()->InvokeOnEnter(0, {});
  }
  App().GetEventManager().QueueEvent(MapFrameUIController::MapPanelDebugUpdateName);
}

Ref<MapPanelPvEUIController> MapManager::ChoiceOfBattles() const {
  return _mapPanelUI ? _mapPanelUI->Get<MapPanelPvEUIController>() : nullptr;
}

void MapManager::DismissMapPanelUI() {
  if (!_mapPanelUI) return;
  _mapPanelUI->Get<UIElement>()->InvokeOnExit(0, false);
  Object::Destroy(_mapPanelUI);
}
