#include "game/ui/framework/tendrils/PopupNode.h"

#include "game/cellar/Guid.h"
#include "game/cellar/LoggingManager.h"
#include "game/ui/framework/UIManager.h"

PopupNode::PopupNode(std::string prefabId, PopupData data, int32_t layerIndex, int32_t importance,
                     OnClosed onClosed)
    : _guid(NewGuid()),
      _prefabId(std::move(prefabId)),
      _data(std::move(data)),
      _layerIndex(layerIndex),
      _importance(importance),
      _onClosed(std::move(onClosed)) {}

void PopupNode::Present(UIManager& uiManager, const Ref<Tendril>& tendril,
                        UIElementsManager& elementsManager) {
  if (!_elementControllerId.empty() || _isDead) return;
  const Ref<PopupNode> self = this;
  const Ref<UIManager> manager = &uiManager;
  const Ref<UIElementsManager> elements = &elementsManager;

  ElementController::Handlers handlers;
  handlers.create = [=](const Action<Ref<UIElement>>& onMade) {
    if (self) self->Instantiate(manager, tendril, elements, onMade);
  };
  handlers.destroy = [=](const Ref<UIElement>& element) {
    if (manager) manager->RemoveFromLayer(self ? self->_layerIndex : 0, &element->Owner());
    if (self) self->_element = nullptr;
  };
  handlers.replaceData = [self](const std::any& data) {
    if (const PopupData* replaced = Parameter::Read<PopupData>(data); replaced && self)
      self->_data = *replaced;
  };
  handlers.tornDown = [=](bool closed) {
    if (!self) return;
    self->_elementControllerId.clear();
    if (closed) self->Teardown(elements, true);
  };
  _elementControllerId = NewGuid();
  elementsManager.AddController(_elementControllerId, _layerIndex, std::move(handlers));
}

void PopupNode::Instantiate(const Ref<UIManager>& uiManager, const Ref<Tendril>& tendril,
                            const Ref<UIElementsManager>& elementsManager,
                            const Action<Ref<UIElement>>& onMade) {
  if (_element || !uiManager) return;
  const Ref<PopupNode> self = this;
  const auto onSetup = [=](const Ref<UIElement>& element) {
    // It was closed, pushed aside or sent to sleep while its bundle was loading.
    if (!self || !onMade) return Object::Destroy(Ref<Object>(&element->Owner()));
    self->_element = element;
    const Action<> close(self.Get(), [self, elementsManager] { self->Teardown(elementsManager, true); });
    element->HookToUISystem(self->_prefabId, 0, tendril, close);
    onMade(element);
  };
  // A pop-up that cannot be made is closed, so that its callers and the next pop-up can go on.
  const auto onInstantiated = [=](bool success, const Ref<Object>&) {
    if (success || !self) return;
    LoggingManager::LogError("Failed to instantiate '" + self->_prefabId + "' for popup " + self->_guid);
    self->Teardown(elementsManager, true);
  };
  const PopupBehaviour::Param param{_data, _guid, false};
  uiManager->AppendToLayerFromBundleOrResource(_layerIndex, _prefabId, param, onSetup, onInstantiated, false,
                                               false);
}

void PopupNode::Teardown(const Ref<UIElementsManager>& elementsManager, bool permadeath) {
  const std::shared_ptr<PopupNode> held = shared_from_this();  // the tendril releases it during this
  _isDead |= permadeath;
  if (elementsManager) elementsManager->RemoveController(std::exchange(_elementControllerId, ""));
  if (permadeath) std::exchange(_onClosed, nullptr)(*this);
}

void PopupNode::OnBack() {
  if (_element) _element->OnBack();
}
