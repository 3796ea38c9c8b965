#pragma once

#include <set>

#include "engine/base/Bounds.h"
#include "game/assets/AssetHandle.h"
#include "game/campaign/MapSkyholmRoomParams.h"

class Camera;
class CampaignPrototype;
class FloatersUIController;
class MapFrameUIController;
class MapNodeItem;
class MapNodeLink;
class MapPanelPvEUIController;
class MapPrototype;
class MapStateManager;
class MeshRenderer;
class PreloadTask;
class Texture;
class VFXBase;

// Shows one map of a campaign in the hub's map room: the land, a node for each visible battle, the links
// between them, and the frame with the panel of the selected node.
//
// A map is first built as the player last saw it. Then it is either brought up to date at once, or, after a
// battle, its nodes animate what has changed. Everything that this may need, including effects, is loaded
// before the map is shown, so that nothing waits later. The camera does not move: scrolling moves the map.
class MapManager final : public Component {
 public:
  static constexpr EventName<bool> MapNodeFocusEventName{"MapNodeSeleced"};  // whether the view jumps there
  static constexpr EventName<bool> MapNodeUnfocusEventName{"MapNodeDeseleced"};
  static constexpr EventName<> UnlockNextChapter{"MapUnlockNewChapter"};
  static constexpr EventName<std::array<std::string, 2>> ViewMapEventName{"ViewMap"};  // campaign and map
  static constexpr EventName<> LoadMapStartedEventName{"LoadMapStarted"};
  static constexpr EventName<> LoadMapCompletedEventName{"LoadMapCompleted"};
  // The names of the options that store what was shown last.
  static constexpr const char* PreviousCampaignKey = "PreviousCampaign";
  static constexpr const char* PreviousMapKey = "PreviousMap";
  static constexpr const char* PreviousNodeKey = "PreviousNode";

  static void Describe(Type<MapManager>& type);
  MapManager();
  ~MapManager() override;

  struct BackgroundParallax {
    Ref<Object> background;
    static void Describe(Type<BackgroundParallax>& type);
  };

  // --- set in the scene
  std::vector<BackgroundParallax> backgroundParallaxes;  // the first one is the ground for touches
  Ref<Object> mapRoot;                                   // turned by half a circle
  Ref<Texture> defaultMapTexture;
  Vec3 scrollFactors = Vec3(0, 0, 1);
  float scrollDamping = 5;
  AssetId mapScreenGlitchVFX, mapTapVFX;

  // Stores where the way back from a battle leads. The map itself always stores what was shown last.
  static void RememberPlace(const std::string& campaignId, const std::string& mapId,
                            const std::string& nodeId);

  // --- for the room
  Ref<Camera> MapCamera;
  void Setup(Ref<MeshRenderer> mapBG);
  void Teardown();
  // Without a campaign's id, it uses the campaign that contains the map.
  void ViewMap(const std::string& campaignProtoId, const std::string& mapProtoId, Action<> completeCallback);
  void ViewPreviousMap(Action<> completeCallback, ReturningToMapType returnToMap);
  void TryPlayMapChangeAnimations(const Action<>& completionCallback);  // returns before they end

  bool IsLoading() const { return _loadingFunc.Running(); }
  const std::shared_ptr<const MapPrototype>& CurrentMap() const { return _currentMap; }
  const std::shared_ptr<const CampaignPrototype>& CurrentCampaign() const { return _currentCampaign; }

  // --- nodes
  Ref<MapNodeItem> FindMapNode(std::string_view nodeId) const;
  Ref<MapNodeItem> SelectedNode() const { return _selectedNode; }
  // The selection can only move to another node; it never becomes empty.
  void SelectNode(const Ref<MapNodeItem>& item, DifficultyLevel difficultyLevel = DifficultyLevel::Easy,
                  bool forceCameraSnap = false);
  Ref<MapNodeItem> CenterMapOnNode(std::string_view nodeId, bool selectNode, DifficultyLevel difficultyLevel,
                                   bool forceCameraSnap);
  Ref<MapPanelPvEUIController> ChoiceOfBattles() const;  // null unless the selected node has several
  std::vector<Ref<MapNodeLink>> GetLinksFromNode(const MapNodeItem& item) const;
  static Vec3 GetNodePositionOnMap(Vec2 position) { return {position.x, 0, position.y}; }

  // --- for the nodes and links
  MapStateManager& Progress() const;
  Ref<FloatersUIController> FloatersUI() const { return _floaters; }
  // These use what was loaded with the map, and return null for what is missing.
  Ref<Object> CreatePart(const std::string& assetName, const Ref<Object>& parent) const;
  Ref<VFXBase> PlayEffect(const std::string& assetName, const Ref<Object>& on) const;
  Ref<Object> Ground() const { return backgroundParallaxes.at(0).background; }

  // --- touches and scrolling (MapManagerInput.cpp)
  bool IsInputEnabled() const { return _enableInput; }
  void SetInputEnabled(bool inputEnabled);
  void Tap(Vec2 pixel);
  void Drag(Vec2 pixel);
  void EndDrag(Vec2 pixel);
  void ScrollMap(Vec3 dir);
  void CenterMapOnPoint(Vec3 position, bool forceCameraSnap);
  std::optional<Vec3> RayCastOnMap(Vec2 pixel) const;
  Vec2 mapCameraOffset() const;  // keeps the selected node in the middle of the space beside the panel

  void OnCreated() override { SetEnabled(false); }
  void OnFrame() override;
  void OnDestroyed() override { Teardown(); }

 private:
  using Names = std::set<std::string>;

  void GenerateMap(const std::string& campaignProtoId, const std::string& mapProtoId,
                   Action<> completeCallback);
  Routine Generate(Action<> completeCallback);
  Routine Preload(Names names);
  void StopLoading();
  template <class T>
  Ref<T> Loaded(const std::string& assetName) const;
  std::string TemplateOf(const std::string& nodeId) const;
  void CreateNodes(Names& parts);
  void SetUpNodes();
  void CreateLinks();
  void RefreshAllToCurrent();
  void DestroyMap();
  void ShowBackground(const Ref<Texture>& picture);
  void RememberPlace() const;

  void ShowMapUI();
  void DismissMapUI();
  void ShowMapPanelUI(const std::string& nodeId, DifficultyLevel difficultyLevel);
  void DismissMapPanelUI();

  void AnswerFalseTap(Vec3 point);
  Vec3 StepTo(Vec2 pixel, bool isDragging);
  Vec3 HeldNearNodes(Vec3 step) const;
  void TranslateMap(Vec3 dir);

  Ref<FloatersUIController> _floaters;
  Ref<MeshRenderer> _mapBgQuad;
  std::shared_ptr<const MapPrototype> _currentMap;
  std::shared_ptr<const CampaignPrototype> _currentCampaign;
  RoutineHandle _loadingFunc;
  std::unique_ptr<PreloadTask> _preloading;
  std::vector<AssetHandle<Asset>> _assetHandles;

  Ref<Object> _nodeRoot;  // holds everything that scrolls
  Json::OrderedMap<Ref<MapNodeItem>> _nodes;
  std::vector<Ref<MapNodeLink>> _links;
  Ref<MapNodeItem> _selectedNode;
  Bounds _mapBounds;
  Ref<MapFrameUIController> _mapUI;
  Ref<Object> _mapPanelUI;

  bool _isMapLoaded = false, _enableInput = false;
  bool _isDragging = false;
  bool _isForced = false;  // the next step ignores the boundary
  Vec3 _prevDragPos = Vec3(0), _scrollToPos = Vec3(0), _scrollDir = Vec3(0);
  Vec3 _lastDragStep = Vec3(0);
  double _lastDragTime = 0;
  Vec3 _lastTap = Vec3(0);
  int32_t _numTapsInArea = 0;  // near _lastTap, so far
};

// The parameter of the tutorial's trigger "NodeActivated".
struct FTUENodeActivationParam {
  Ref<MapManager> mapManager;
  std::string NodeId, MapId, CampaignId;
};
