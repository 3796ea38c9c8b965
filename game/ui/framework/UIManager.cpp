#include "game/ui/framework/UIManager.h"

#include "engine/base/Bin.h"
#include "engine/base/Log.h"
#include "engine/content/Resources.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Layout.h"
#include "engine/toolkit/Panel.h"
#include "engine/toolkit/UICamera.h"
#include "engine/toolkit/UIRoot.h"
#include "game/assets/AssetManager.h"
#include "game/cellar/AspectRatio.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/DoOnComponentCallback.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/Managed.h"
#include "game/shell/BaseApp.h"
#include "game/shell/GameStateManager.h"
#include "game/ui/framework/InputBlocker.h"
#include "game/ui/framework/UIElement.h"
#include "game/ui/framework/flow/FlowManager.h"
#include "game/ui/framework/popups/SystemPopups.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/framework/tendrils/TendrilManager.h"
#include "json/Parser.h"

static const Managed<UIManager> managed({.madeAnew = true,
                                         .setUp =
                                             [](UIManager& ui, OstrelApp& app) {
                                               ui.Setup(app, app.GetURLHandler());
                                               SystemPopups::ShowOn(ui.GetPopupManager());
                                             },
                                         .update = &UIManager::OnUpdate,
                                         .tearDown =
                                             [](UIManager& ui) {
                                               SystemPopups::Clear();
                                               ui.Teardown();
                                             }});

UIManager& OstrelApp::GetUIManager() const {
  return managed.Of(*this);
}

namespace {

constexpr float hiddenFarClipPlane = 2;  // so near that the 3D scene is not drawn behind full-screen elements

std::string AspectSuffix() {
  std::string name(Json::NameOf(AspectRatio::GetAspectRatio()));
  std::erase(name, 'r');
  return name;
}

template <class T>
T PayloadItem(const std::vector<std::any>& payload, size_t index) {
  const T* item = index < payload.size() ? Parameter::Read<T>(payload[index]) : nullptr;
  return item ? *item : T();
}

// Any number can be a layer, but depths are limited.
int32_t FirstDepthOf(int32_t layer) {
  constexpr int32_t lastLayer = std::numeric_limits<int32_t>::max() / UIManager::LayerDepthRange - 2;
  return std::clamp(layer, -lastLayer, lastLayer) * UIManager::LayerDepthRange;
}

// Null if the object has removed itself while it was being made.
Ref<Object> CopyOf(const Template& layout, const Ref<Object>& parent) {
  const Ref<Object> object = Object::Copy(layout.Root(), parent);
  if (object) UIManager::SetupInstantiatedUIElement(*object, parent);
  return object;
}

}  // namespace

UIManager::UIManager() = default;
UIManager::~UIManager() = default;

EventManager& UIManager::Events() const {
  return _app->GetEventManager();
}

TendrilManager& UIManager::GetTendrilManager() const {
  return *Ref<TendrilManager>(_tendrilManager.get());
}
FlowManager& UIManager::GetFlowManager() const {
  return *Ref<FlowManager>(_flowManager.get());
}
InputDispatcher& UIManager::GetInputDispatcher() const {
  return *Ref<InputDispatcher>(_inputDispatcher.get());
}
PopupManager& UIManager::GetPopupManager() const {
  return *Ref<PopupManager>(_popupManager.get());
}

// --- life cycle

void UIManager::Setup(BaseApp& hostApp, URLHandler& urlHandler) {
  _app = &hostApp;
  _urlHandler = &urlHandler;
  if (const Ref<TextAsset> table = Resources::Load<TextAsset>("Data/UIPrefabPaths")) {
    const Json::Value paths = Json::Parser::Parse(table->Text());
    for (const auto [key, path] : paths.Members()) _layouts[std::string(key)] = path.Text();
    Resources::Unload(table);
  }
  _inputDispatcher = std::make_unique<InputDispatcher>(*this);
  _tendrilManager = std::make_unique<TendrilManager>(*this, *_inputDispatcher);
  _flowManager = std::make_unique<FlowManager>(*this);
  _popupManager = std::make_unique<PopupManager>(*this);

  for (const std::string_view command : {"show", "gobackby", "gobackto", "gobackpast"}) {
    _urlConfigs.push_back(urlHandler.AddURLConfig("ui", command, {this, &UIManager::HandleUrl}));
  }
  LoggingManager::Log("Screen Ratio: " + std::string(Json::NameOf(AspectRatio::GetAspectRatio())));
  for (const auto& name :
       {EventAppendToLayer, EventReplaceLayer, EventRemoveFromLayer, EventDismissAllFromLayer}) {
    Events().AddListener(this, name);
  }
}

void UIManager::Teardown() {
  for (URLHandler::URLConfigHandle& config : _urlConfigs) _urlHandler->RemoveURLConfig(config);
  _urlConfigs.clear();
  for (const auto& name :
       {EventAppendToLayer, EventReplaceLayer, EventRemoveFromLayer, EventDismissAllFromLayer}) {
    Events().DetachListener(this, name);
  }
  for (size_t i = 0; i < _layers.size(); ++i) DismissAllFromLayer(_layers[i]->ID(), true);
  _tendrilManager->Teardown();
  _flowManager->Teardown();
  _inputDispatcher->Teardown();
  _popupManager->Teardown();
  InputBlocker::ClearBlock();  // the chains and transitions that held it will never release it
  Bin::Add(std::move(_tendrilManager));
  Bin::Add(std::move(_flowManager));
  Bin::Add(std::move(_inputDispatcher));
  Bin::Add(std::move(_popupManager));
  _app = nullptr;
  _urlHandler = nullptr;
}

bool UIManager::HandleEvent(const IEvent& event) {
  const auto* payload = Parameter::Read<std::vector<std::any>>(event.GetData());
  if (!payload) return false;
  const auto layer = PayloadItem<int32_t>(*payload, 0);
  const std::any data = payload->size() > 2 ? (*payload)[2] : std::any();
  if (event.Is(EventAppendToLayer)) {
    AppendToLayer(layer, PayloadItem<std::string>(*payload, 1), data);
  } else if (event.Is(EventReplaceLayer)) {
    ReplaceLayer(layer, PayloadItem<std::string>(*payload, 1), data);
  } else if (event.Is(EventRemoveFromLayer)) {
    RemoveFromLayer(layer, PayloadItem<Ref<Object>>(*payload, 1));
  } else if (event.Is(EventDismissAllFromLayer)) {
    DismissAllFromLayer(layer);
  } else {
    return false;
  }
  return true;
}

void UIManager::QueueAppendToLayer(LayerIndex layer, const std::string& panelId, const std::any& param) {
  Events().QueueEvent(EventAppendToLayer, {layer.number, panelId, param});
}
void UIManager::QueueReplaceLayer(LayerIndex layer, const std::string& panelId, const std::any& param) {
  Events().QueueEvent(EventReplaceLayer, {layer.number, panelId, param});
}
void UIManager::QueueRemoveFromLayer(LayerIndex layer, const Ref<Object>& target) {
  Events().QueueEvent(EventRemoveFromLayer, {layer.number, target});
}
void UIManager::QueueDismissAllFromLayer(LayerIndex layer) {
  Events().QueueEvent(EventDismissAllFromLayer, {layer.number});
}

// --- layers

UILayer& UIManager::GetLayer(LayerIndex layer) {
  const auto place = std::ranges::lower_bound(_layers, layer.number, {}, &UILayer::ID);
  if (place != _layers.end() && (*place)->ID() == layer) return **place;
  const int32_t minDepth = FirstDepthOf(layer);
  return **_layers.insert(place, std::make_unique<UILayer>(layer, minDepth, minDepth + LayerDepthRange - 1));
}

Ref<Object> UIManager::AppendToLayer(LayerIndex layer, const std::string& panelId, const std::any& param,
                                     const OnSetup& onSetup) {
  const Ref<Object> object = InstantiateUIElement(panelId, GetOrCreateUIRootNode());
  if (!object) return nullptr;
  return TryEnter(layer, object, param, onSetup) ? object : nullptr;
}

Ref<Object> UIManager::AppendToLayer(LayerIndex layer, UIElement& element, const std::any& param) {
  element.Owner().SetParent(GetOrCreateUIRootNode());
  element.Owner().ResetLocalPlace();
  return Enter(layer, &element.Owner(), param);
}

Ref<Object> UIManager::Enter(LayerIndex layer, const Ref<Object>& object, const std::any& param) {
  GetLayer(layer).AddElement(object, 1, layer, param);
  if (object) AddHighlightForElement(object->Get<UIElement>());  // a screen may close itself as it enters
  UpdateUIVisibility();
  return object;
}

// Removes a screen that fails. It would cover the others and take their taps, and could not be closed.
bool UIManager::TryEnter(LayerIndex layer, const Ref<Object>& object, const std::any& param,
                         const OnSetup& onSetup) {
  const std::string name = object->Name();
  try {
    if (onSetup.FellSilent()) {
      Object::Destroy(object);
      return false;
    }
    onSetup(object->Get<UIElement>());
    if (object) Enter(layer, object, param);
    return true;
  } catch (...) {
    Log::CurrentException("the way in of the screen " + name);
  }
  if (object && !RemoveFromLayer(layer, object)) Object::Destroy(object);
  return false;
}

Ref<Object> UIManager::ReplaceLayer(LayerIndex layer, const std::string& panelId, const std::any& param,
                                    const OnSetup& onSetup) {
  DismissAllFromLayer(layer);
  return AppendToLayer(layer, panelId, param, onSetup);
}

void UIManager::AppendToLayerFromBundleOrResource(LayerIndex layer, const std::string& panelId,
                                                  const std::any& param, const OnSetup& onSetup,
                                                  const OnInstantiated& onInstantiated, bool preferBundled,
                                                  bool blockInputOnBundleLoad) {
  const Ref<UIManager> self = this;
  const auto enter = [=](bool made, const Ref<Object>& object) {
    const bool success = made && self && self->TryEnter(layer, object, param, onSetup);
    onInstantiated(success, object);
  };
  InstantiateUIElementFromBundleOrResource(panelId, GetOrCreateUIRootNode(), enter, preferBundled,
                                           blockInputOnBundleLoad);
}

bool UIManager::RemoveFromLayer(LayerIndex layer, const Ref<Object>& target) {
  const bool dismissed = GetLayer(layer).DismissElement(target, -1, false);
  UpdateUIVisibility();
  return dismissed;
}

int32_t UIManager::DismissAllFromLayer(LayerIndex index, bool terminating) {
  UILayer& layer = GetLayer(index);
  const int32_t count = layer.Count();
  while (layer.Count() > 0) layer.DismissElement(layer.GetTopElement(), -1, terminating);
  UpdateUIVisibility();
  return count;
}

int32_t UIManager::DismissEverything() {
  int32_t count = 0;
  for (size_t i = 0; i < _layers.size(); ++i) count += DismissAllFromLayer(_layers[i]->ID());
  return count;
}

void UIManager::OffsetDepth(Object& object, LayerIndex layer) {
  const UILayer& band = GetLayer(layer);
  UILayer::OffsetDepth(object, band.MinDepth(), band.MaxDepth());
}

bool UIManager::Transition(const TransitionInfo& transitionInfo) {
  if (!transitionInfo.NextSceneID.empty() && transitionInfo.NextSceneID != _app->CurrentSceneID()) {
    _app->TriggerTransition(transitionInfo);
    return true;
  }
  return ReplaceLayer(transitionInfo.NextUIScreenLayer, transitionInfo.NextUIScreenID,
                      transitionInfo.NextUIScreenParam) != nullptr;
}

void UIManager::UpdateUIVisibility() {
  bool allVisible = true;
  for (const std::unique_ptr<UILayer>& layer : _layers) {
    for (const Ref<UIElement>& element : layer->GetElementsByType<UIElement>())
      allVisible &= !element->IsFullScreen();
  }
  for (const Ref<UIElement>& floaters : GetLayer(UILayerEnums::FloatersLayer).GetElementsByType<UIElement>())
    floaters->OwnPanel()->SetAlpha(allVisible ? 1 : 0);
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  if (!Near(camera->farPlane, hiddenFarClipPlane)) _lastRealFarClipPlane = camera->farPlane;
  camera->farPlane = allVisible ? _lastRealFarClipPlane : hiddenFarClipPlane;
  blockCamLateUpdate(!allVisible);
}

// --- layouts

Ref<Object> UIManager::GetOrCreateUIRootNode() {
  if (_uiRootNode) return _uiRootNode;
  Ref<UIRoot> root = UIRoot::Find();
  const bool found = root != nullptr;
  if (!found) {
    const Ref<Object> made = Layout::Show("Prefabs/UIRoot");
    if (!made) throw std::runtime_error("There is no layout \"Prefabs/UIRoot\"");
    root = made->Get<UIRoot>();
  }
  root->Owner().KeepOnLoad();
  _uiRootNode = &root->Owner().GetInTree<UICamera>(true)->Owner();
  if (found) {
    std::vector<Ref<Object>> children;
    for (const std::unique_ptr<Object>& child : _uiRootNode->Children()) children.emplace_back(child.get());
    for (const Ref<Object>& child : children) GetLayer(0).AddElement(child, 1, 0, {});
  }
  return _uiRootNode;
}

Ref<Object> UIManager::InstantiateUIElement(const std::string& panelId, const Ref<Object>& parent) {
  const auto layout = _layouts.find(panelId);
  const std::string path = std::string(UIPath) + "/" + (layout == _layouts.end() ? panelId : layout->second);
  Ref<Template> found;
  if (layout != _layouts.end()) {
    found = Resources::Load<Template>(path + AspectSuffix());
    if (!found) found = Resources::Load<Template>(path);
  }
  if (!found) {
    LoggingManager::LogError("Cannot find UI element with name '" + panelId + "' in resources or bundles.");
    return nullptr;
  }
  const Ref<Object> made = CopyOf(*found, parent);
  if (const Ref<UIElement> element = made ? made->Get<UIElement>() : nullptr) element->PanelId = panelId;
  return made;
}

void UIManager::SetupInstantiatedUIElement(Object& panel, const Ref<Object>& parent) {
  panel.SetActive(true);
  panel.SetParent(parent);
  panel.ResetLocalPlace();
  if (!parent || !parent->Get<Widget>()) return;
  // Inside another screen, it is drawn directly in front of the widget that it was put on.
  const int32_t depth = FrameworkUIHelpers::GetWidgetDepth(*parent);
  UILayer::OffsetDepth(*parent, depth + 1, depth + 1000);
}

// Built-in layouts come first, unless one from a bundle is preferred. A layout that is not in the table can
// only be in a bundle.
void UIManager::InstantiateUIElementFromBundleOrResource(const std::string& name, const Ref<Object>& parent,
                                                         const OnInstantiated& onInstantiated,
                                                         bool preferBundled, bool blockInputOnBundleLoad) {
  const AssetManager& assets = _app->GetAssetManager();
  const auto isInBundle = [&](const std::string& asset) {
    return assets.IsSetup() && assets.AssetExistsInBundle(asset);
  };
  const std::string fitting = name + AspectSuffix();
  const std::string asset = isInBundle(fitting) ? fitting : name;
  const bool isListed = _layouts.contains(name);
  if (isInBundle(asset) && (preferBundled || !isListed))
    return InstantiateBundledUIElement(asset, parent, onInstantiated, blockInputOnBundleLoad);
  const Ref<Object> object = InstantiateUIElement(name, parent);
  onInstantiated(object != nullptr, object);
}

void UIManager::InstantiateBundledUIElement(const std::string& assetName, const Ref<Object>& parent,
                                            const OnInstantiated& onInstantiated, bool blockInput) {
  if (blockInput) InputBlocker::PushBlock();
  const Ref<UIManager> self = this;
  const auto loaded = [=, hadParent = bool(parent)](AssetHandle<Template> handle) {
    if (blockInput) InputBlocker::PopBlock();
    const Ref<Template> layout = handle.Asset();
    const bool isWanted = self && self->_app && (parent || !hadParent) && !onInstantiated.FellSilent();
    const Ref<Object> object = layout && isWanted ? CopyOf(*layout, parent) : nullptr;
    // The bundle stays in memory for as long as the screen exists.
    if (object) {
      object->Add<DoOnComponentCallback>().onDestroy = [handle]() mutable { handle.Release(); };
    } else {
      handle.Release();
    }
    onInstantiated(object != nullptr, object);
  };
  if (_app->GetAssetManager().LoadAssetAsync<Template>(assetName, loaded)) return;
  if (blockInput) InputBlocker::PopBlock();
  onInstantiated(false, nullptr);
}

Ref<UIElement> UIManager::RootUIElementFor(const Object& object) {
  for (Ref<const Object> above = &object; above; above = above->Parent()) {
    if (above->Parent() == GetOrCreateUIRootNode()) return above->Get<UIElement>();
  }
  return nullptr;
}
