#include "game/ui/framework/tendrils/UIScreenTendril.h"

#include "engine/base/Log.h"
#include "game/cellar/Guid.h"
#include "game/cellar/LoggingManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/TendrilCollection.h"

// The parameters of an open screen, which its controller's handlers share.
struct UIScreenTendril::Opened {
  std::string id, panelId;
  std::any arg;
  int32_t layerIndex, flags;
  OnLifecycle onLifecycle;
};

std::string UIScreenTendril::Open(const std::string& panelId, const std::any& arg, LayerIndex layerIndex,
                                  Action<> onClosed, int32_t flags, OnLifecycle onElementLifecycle) {
  const auto opened = std::make_shared<Opened>(
      Opened{NewGuid(), panelId, arg, layerIndex, flags, std::move(onElementLifecycle)});
  const bool isNavigable = TendrilFlags::AnyUnset(flags, TendrilFlag::NoNavigation);
  _navigableCount += isNavigable;
  if (isNavigable && HostCollection() && HostCollection()->Id() == panelId)
    HostCollection()->MarkAsScreensOwn();

  const Ref<UIScreenTendril> self = this;
  ElementController::Handlers handlers;
  handlers.create = [self, opened](const Action<Ref<UIElement>>& onMade) {
    if (self) self->Instantiate(opened, onMade);
  };
  handlers.destroy = [self, opened, manager = _uiManager](const Ref<UIElement>& element) {
    opened->onLifecycle(LifecycleStatus::Destroyed, element->ResurrectionCount());
    if (manager) manager->RemoveFromLayer(opened->layerIndex, &element->Owner());
    if (self && TendrilFlags::AllSet(opened->flags, TendrilFlag::Transitory)) self->Close(opened->id);
  };
  handlers.replaceData = [opened](const std::any& data) { opened->arg = data; };
  handlers.tornDown = [self, isNavigable, onClosed, panelId](bool) {
    if (self) self->_navigableCount -= isNavigable;
    Guarded(onClosed, [&] { return "the close action of the screen " + panelId; });
  };
  _elementsManager->AddController(opened->id, layerIndex, std::move(handlers));
  return opened->id;
}

std::string UIScreenTendril::OpenOverlay(const std::string& panelId, const std::any& arg,
                                         LayerIndex layerIndex, Action<> onClosed, int32_t additionalFlags,
                                         OnLifecycle onElementLifecycle) {
  return Open(panelId, arg, layerIndex, std::move(onClosed),
              additionalFlags | static_cast<int32_t>(TendrilFlag::NoNavigation),
              std::move(onElementLifecycle));
}

void UIScreenTendril::Instantiate(const std::shared_ptr<Opened>& opened,
                                  const Action<Ref<UIElement>>& onMade) {
  if (!_uiManager) return;
  const Ref<UIScreenTendril> self = this;
  const auto onSetup = [self, opened, onMade](const Ref<UIElement>& element) {
    if (!self || !onMade) {  // closed, or sent to sleep, while its bundle was loading
      Object::Destroy(Ref<Object>(&element->Owner()));
      return opened->onLifecycle(LifecycleStatus::Destroyed, 0);
    }
    const Action<> close(self.Get(), [self, id = opened->id] { self->Close(id); });
    element->HookToUISystem(opened->panelId, opened->flags, self, close);
    onMade(element);
    opened->onLifecycle(LifecycleStatus::Instantiated, element->ResurrectionCount());
  };
  const auto onInstantiated = [self, opened](bool success, const Ref<Object>&) {
    if (success) return;
    LoggingManager::LogError("Failed to instantiate '" + opened->panelId + "'");
    if (self) self->GiveUp(*opened);
    opened->onLifecycle(LifecycleStatus::Failed, 0);
  };
  _uiManager->AppendToLayerFromBundleOrResource(
      opened->layerIndex, opened->panelId, opened->arg, onSetup, onInstantiated,
      TendrilFlags::AllSet(opened->flags, TendrilFlag::PreferBundled), true);
}

void UIScreenTendril::GiveUp(const Opened& opened) {
  Close(opened.id);
  const bool wasLastScreen =
      TendrilFlags::AnyUnset(opened.flags, TendrilFlag::NoNavigation) && NavigableEmpty();
  if (wasLastScreen && HostCollection()) HostCollection()->MarkAsDeadEnd();
}

void UIScreenTendril::Close(const std::string& elementControllerId) {
  if (_elementsManager) _elementsManager->RemoveController(elementControllerId);
}

bool UIScreenTendril::HasElementWithId(const std::string& panelId) const {
  return _elementsManager && _elementsManager->HasElementWithId(panelId);
}
