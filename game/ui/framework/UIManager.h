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

// Old flags for Show. Only Overlay still has an effect.
class UIGroupStack {
 public:
  JSON_MEMBER_ENUM(ShowFlag, None = 0, Overlay = 1, NewGroup = 2);
};

// Owns the user interface: the layers and their contents, the queue for all changes of screens, and the
// managers of screens, chains, pop-ups and the back key.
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
  // These throw before Setup and after Teardown.
  TendrilManager& GetTendrilManager() const;
  FlowManager& GetFlowManager() const;
  InputDispatcher& GetInputDispatcher() const;
  PopupManager& GetPopupManager() const;

  // --- layers (UIManager.cpp)
  using OnSetup = Action<const Ref<UIElement>&>;  // if its owner is gone, the screen is no longer wanted
  using OnInstantiated = Action<bool, const Ref<Object>&>;  // whether it was made, and the object

  UILayer& GetLayer(LayerIndex layer);
  // If there is no such layout, logs an error and returns null.
  Ref<Object> AppendToLayer(LayerIndex layer, const std::string& panelId, const std::any& param = {},
                            const OnSetup& onSetup = {});
  Ref<Object> AppendToLayer(LayerIndex layer, UIElement& element, const std::any& param = {});
  Ref<Object> ReplaceLayer(LayerIndex layer, const std::string& panelId, const std::any& param = {},
                           const OnSetup& onSetup = {});
  // Uses a built-in layout or one from a bundle, which may take several frames. onSetup runs before OnEnter.
  // If a screen throws while it opens, this logs the error, removes the screen and reports a failure.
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

  // Asks the application to change to another scene. If the scene stays the same, opens the screen that the
  // transition names. False if that could not be made.
  bool Transition(const TransitionInfo& transitionInfo);

  // These work like the functions without "Queue", but at the next update of the event bus.
  void QueueAppendToLayer(LayerIndex layer, const std::string& panelId, const std::any& param = {});
  void QueueReplaceLayer(LayerIndex layer, const std::string& panelId, const std::any& param = {});
  void QueueRemoveFromLayer(LayerIndex layer, const Ref<Object>& target);
  void QueueDismissAllFromLayer(LayerIndex layer);

  // Gets whether something hides the 3D scene.
  Action<bool> blockCamLateUpdate;
  void UpdateUIVisibility();
  Ref<UIElement> RootUIElementFor(const Object& object);

  // --- highlights, by which the tutorial points at something (ui/kit/highlights/UIHighlights.cpp). If a
  // screen is destroyed and made again, so is its highlight.
  using HighlightParams = std::shared_ptr<UIHighlightControllerParams>;
  void MakeHighlightCurrent(LayerIndex highlightLayer, const std::string& highlightUI,
                            const HighlightParams& highlightParams);
  void AddHighlightForElement(const Ref<UIElement>& element);
  Ref<UIHighlight> GetHighlighted() const;  // also null while a pop-up or another screen covers it

  // --- the queue of changes, and navigation (UINavigation.cpp)
  using UIAction = Action<Action<>>;  // reports when it is done; also ends if it throws or its owner is gone
  void QueueUIAction(UIAction action) { _queue.push_back(std::move(action)); }
  std::string BlockPump();
  std::string UnblockPump(const std::string& token);  // "" if the token was released, otherwise the token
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
  // Closes a screen, with everything that covers it by then, and nothing else, no matter how often this is
  // called. If the screen is not open, or no longer open when its turn comes, nothing happens.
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
  // False if this is not a command; the callback then runs at once. It runs exactly once in any case.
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
    Ref<UIElement> shownOn;  // the latest instance of the screen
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

  std::vector<std::string> _leaving;  // screens that will close, but are still there
  std::deque<UIAction> _queue;
  std::shared_ptr<UIAction> _currentAction;  // has begun and not reported yet
  std::vector<std::string> _pumpBlockageTokens;
};
