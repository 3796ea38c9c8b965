#pragma once

#include <deque>

#include "engine/toolkit/Widget.h"
#include "game/cellar/EventManager.h"
#include "game/cellar/SingleUseCallback.h"
#include "game/cellar/URLHandler.h"
#include "game/ui/framework/UILayer.h"
#include "game/ui/framework/UITransition.h"
#include "json/Value.h"

class BaseApp;
class FlowManager;
class InputDispatcher;
class PopupManager;
class TendrilManager;
class UIElement;
class UIHighlight;
struct TransitionInfo;
struct UIHighlightControllerParams;

// The older flags of a show. Only Overlay still changes anything.
class UIGroupStack {
 public:
  JSON_MEMBER_ENUM(ShowFlag, None = 0, Overlay = 1, NewGroup = 2);
};

// Owns the user interface: the layers and what lies on them, the queue through which every change of the
// screens goes, and the managers of screens, chains, pop-ups and the back key.
class UIManager : public Tracked, public IEventListener {
 public:
  static constexpr int32_t LayerDepthRange = 2500;
  static constexpr std::string_view UIPath = "Prefabs/UI";
  static constexpr EventName<std::vector<std::any>> EventAppendToLayer{"UIAppendToLayer"};
  static constexpr EventName<std::vector<std::any>> EventReplaceLayer{"UIReplaceLayer"};
  static constexpr EventName<std::vector<std::any>> EventRemoveFromLayer{"UIRemoveFromLayer"};
  static constexpr EventName<std::vector<std::any>> EventDismissAllFromLayer{"UIDismissAllFromLayer"};

  UIManager();
  ~UIManager() override;

  void Setup(BaseApp& hostApp, URLHandler& urlHandler);
  void Teardown();
  void OnUpdate();
  bool HandleEvent(const IEvent& event) override;

  EventManager& Events() const;
  // These throw outside of the time between Setup and Teardown.
  TendrilManager& GetTendrilManager() const;
  FlowManager& GetFlowManager() const;
  InputDispatcher& GetInputDispatcher() const;
  PopupManager& GetPopupManager() const;

  // --- layers (UIManager.cpp)
  using OnSetup = Action<const Ref<UIElement>&>;  // once it is silent, the screen is not wanted any more
  using OnInstantiated = Action<bool, const Ref<Object>&>;  // whether it was made, and what

  UILayer& GetLayer(LayerIndex layer);
  // Null, with an error in the log, when there is no such layout.
  Ref<Object> AppendToLayer(LayerIndex layer, const std::string& panelId, const std::any& param = {},
                            const OnSetup& onSetup = {});
  Ref<Object> AppendToLayer(LayerIndex layer, UIElement& element, const std::any& param = {});
  Ref<Object> ReplaceLayer(LayerIndex layer, const std::string& panelId, const std::any& param = {},
                           const OnSetup& onSetup = {});
  // From the built-in layouts or a bundle, perhaps frames later. onSetup runs before the element is entered.
  // A screen that throws on its way in is logged, taken away again, and reported as a failure.
  void AppendToLayerFromBundleOrResource(LayerIndex layer, const std::string& panelId, const std::any& param,
                                         const OnSetup& onSetup, const OnInstantiated& onInstantiated,
                                         bool preferBundled, bool blockInputOnBundleLoad);
  bool RemoveFromLayer(LayerIndex layer, const Ref<Object>& target);
  int32_t DismissAllFromLayer(LayerIndex layer, bool terminating = false);
  int32_t DismissEverything();
  bool IsLayerEmpty(LayerIndex layer) { return GetLayer(layer).Count() == 0; }
  void OffsetDepth(Object& object, LayerIndex layer);

  Ref<Object> InstantiateUIElement(const std::string& panelId, const Ref<Object>& parent);
  void InstantiateUIElementFromBundleOrResource(const std::string& name, const Ref<Object>& parent,
                                                const OnInstantiated& onInstantiated, bool preferBundled,
                                                bool blockInputOnBundleLoad);
  void InstantiateBundledUIElement(const std::string& assetName, const Ref<Object>& parent,
                                   const OnInstantiated& onInstantiated, bool blockInput);
  static void SetupInstantiatedUIElement(Object& panel, const Ref<Object>& parent);
  Ref<Object> GetOrCreateUIRootNode();

  // To another scene by way of the application, or else to the screen that it names. False when none was
  // made.
  bool Transition(const TransitionInfo& transitionInfo);

  // The same at the next update of the event bus.
  void QueueAppendToLayer(LayerIndex layer, const std::string& panelId, const std::any& param = {});
  void QueueReplaceLayer(LayerIndex layer, const std::string& panelId, const std::any& param = {});
  void QueueRemoveFromLayer(LayerIndex layer, const Ref<Object>& target);
  void QueueDismissAllFromLayer(LayerIndex layer);

  // Told whether something hides the 3D scene.
  Action<bool> blockCamLateUpdate;
  void UpdateUIVisibility();
  Ref<UIElement> RootUIElementFor(const Object& object);

  // --- what the tutorial points at (ui/kit/highlights/UIHighlights.cpp). A screen that is made anew gets its
  // highlight again.
  using HighlightParams = std::shared_ptr<UIHighlightControllerParams>;
  void MakeHighlightCurrent(LayerIndex highlightLayer, const std::string& highlightUI,
                            const HighlightParams& highlightParams);
  void AddHighlightForElement(const Ref<UIElement>& element);
  Ref<UIHighlight> GetHighlighted() const;  // null also while a pop-up or another screen is before it

  // --- the queue of changes, and navigation (UINavigation.cpp)
  using UIAction = Action<Action<>>;  // reports when it is done; is over also when it throws or falls silent
  void QueueUIAction(UIAction action) { _queue.push_back(std::move(action)); }
  std::string BlockPump();
  std::string UnblockPump(const std::string& token);  // "" when the token was released, else the token
  bool IsPumpBlocked() const { return !_pumpBlockageTokens.empty(); }
  bool HasQueuedActions() const { return !_queue.empty(); }
  bool QueueIsBusy() const { return _currentAction || (!IsPumpBlocked() && HasQueuedActions()); }
  bool IsTransitioning = false;

  using SwitchUI = Action<SingleUseCallback<>>;  // reports when it has switched
  void TransitionUI(const UITransition* transition, SwitchUI switchUIHandler,
                    SingleUseCallback<> onComplete = {});

  void Show(const std::string& panelId, const std::any& param = {}, int32_t legacyShowFlags = 0,
            LayerIndex layer = UILayerEnums::DefaultScreenLayer, const UITransition* transition = nullptr,
            SingleUseCallback<> onComplete = {}, int32_t tendrilFlags = 0, Action<> onClosed = {});
  // The way to leave a screen: it goes, with whatever lies over it by then, and nothing else does, however
  // often it is asked for. For one that is not open, or no longer when its turn comes, nothing happens.
  void Leave(const std::string& panelId, const UITransition* transition, SingleUseCallback<> onLeft = {});
  bool IsLeaving(std::string_view panelId) const {
    return std::ranges::find(_leaving, panelId) != _leaving.end();
  }
  void GoBackBy(int32_t n, const UITransition* transition = nullptr, SingleUseCallback<> onComplete = {},
                bool stopAtTCBoundary = false);
  void GoBackToUI(const std::string& panelId, int32_t extraPops, bool doNothingIfUIDoesNotExist,
                  const UITransition* transition = nullptr, SingleUseCallback<> onComplete = {});
  void GoBackToUIWithNewData(const std::string& panelId, const std::any& newParam,
                             bool doNothingIfUIDoesNotExist, const UITransition* transition = nullptr,
                             SingleUseCallback<> onComplete = {});
  void GoBackToUIWithNewDataOrCreate(const std::string& panelId, const std::any& newParam,
                                     int32_t legacyShowFlagsIfCreated, LayerIndex layerIfCreated,
                                     bool doNothingIfUIDoesNotExist, const UITransition* transition = nullptr,
                                     SingleUseCallback<> onComplete = {}, int32_t tendrilFlagsIfCreated = 0);
  void KillLastUI(const std::string& panelId, Action<> onCompleteUIKill = {});
  void SetNewDataForLastUI(const std::string& panelId, const std::any& newParam);
  std::optional<std::string> PeekAtStackPanel(int32_t priorityOffset) const;

  // --- "ui://" commands (UIUriCommands.cpp)
  // False, with the callback run at once, for what is no command. It runs exactly once in every case.
  bool HandleUiUrl(const std::string& url, SingleUseCallback<> onComplete);

 private:
  void HandleUrl(const std::string& url, const URLHandler::Arguments& arguments, bool& shouldSwallowUrl);
  void InvokeShowUrl(const std::string& uri, const Json::Value& query, SingleUseCallback<> onComplete);
  void InvokeGoBackPastUrl(const std::string& uri, const Json::Value& query, SingleUseCallback<> onComplete);
  void InvokeGoBackToUrl(const std::string& uri, const Json::Value& query, SingleUseCallback<> onComplete);
  void InvokeGoBackByUrl(const Json::Value& query, SingleUseCallback<> onComplete);

  void Pump();
  void MakeRoomForPopups();
  void TransitionNow(const UITransition* transition, const SwitchUI& switchUIHandler,
                     const SingleUseCallback<>& onComplete, const Action<>& onCompleteExecution);
  void ShowNow(const std::string& panelId, const std::any& param, int32_t legacyShowFlags, LayerIndex layer,
               int32_t tendrilFlags, Action<> onClosed, SingleUseCallback<> onShown);
  Ref<Object> Enter(LayerIndex layer, const Ref<Object>& object, const std::any& param);
  bool TryEnter(LayerIndex layer, const Ref<Object>& object, const std::any& param, const OnSetup& onSetup);

  struct HighlightInfo {
    int32_t layer;
    std::string ui;
    std::string highlightName;
    HighlightParams param;
    Ref<UIElement> shownOn;  // the screen as it was made last
  };

  Ref<BaseApp> _app;
  Ref<URLHandler> _urlHandler;
  std::vector<URLHandler::URLConfigHandle> _urlConfigs;
  std::map<std::string, std::string> _layouts;    // by UI key, the path below UIPath
  std::vector<std::unique_ptr<UILayer>> _layers;  // in ascending order
  Ref<Object> _uiRootNode;
  float _lastRealFarClipPlane = 500;

  std::unique_ptr<InputDispatcher> _inputDispatcher;
  std::unique_ptr<TendrilManager> _tendrilManager;
  std::unique_ptr<FlowManager> _flowManager;
  std::unique_ptr<PopupManager> _popupManager;

  std::map<std::string, HighlightInfo> _highlights;  // by the name of the screen's object

  std::vector<std::string> _leaving;  // screens that are still there
  std::deque<UIAction> _queue;
  std::shared_ptr<UIAction> _currentAction;  // has begun and not reported yet
  std::vector<std::string> _pumpBlockageTokens;
};
