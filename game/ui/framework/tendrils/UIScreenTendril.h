#pragma once

#include "game/ui/framework/tendrils/Tendril.h"

// Opens screens and overlays.
class UIScreenTendril final : public Tendril {
 public:
  enum class LifecycleStatus : int32_t { Instantiated = 0, Destroyed = 1, Failed = 2 };
  using OnLifecycle = Action<LifecycleStatus, int32_t>;  // with how often the element was made before

  // Returns the id for closing it.
  std::string Open(const std::string& panelId, const std::any& arg, LayerIndex layerIndex,
                   Action<> onClosed = {}, int32_t flags = 0, OnLifecycle onElementLifecycle = {});
  // The same with NoNavigation.
  std::string OpenOverlay(const std::string& panelId, const std::any& arg, LayerIndex layerIndex,
                          Action<> onClosed = {}, int32_t additionalFlags = 0,
                          OnLifecycle onElementLifecycle = {});
  void Close(const std::string& elementControllerId);

  int32_t Count() const override { return _elementsManager ? _elementsManager->Count() : 0; }
  int32_t NavigableCount() const override { return _navigableCount; }
  bool HasElementWithId(const std::string& panelId) const override;

 private:
  struct Opened;
  void Instantiate(const std::shared_ptr<Opened>& opened, const Action<Ref<UIElement>>& onMade);
  void GiveUp(const Opened& opened);

  int32_t _navigableCount = 0;
};
