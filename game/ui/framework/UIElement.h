#pragma once

#include "game/cellar/Parameter.h"
#include "game/ui/framework/UILayer.h"

class Panel;
class Tendril;
class TendrilCollection;
class UIScreenTendril;

// The base of every screen, pop-up and overlay. A layout has it on its root, so that the framework can pass
// data to the screen, tell it when it leaves, and ask it to close.
class UIElement : public Component {
 public:
  static void Describe(Type<UIElement>& type);

  // Set by the layout.
  std::string MockupImagePath;
  bool isFullScreen = false;  // hides the 3D scene
  bool overrideDisable = false;
  bool waitsForPopups = false;  // hidden, and not updated, while a pop-up is shown

  // --- set by the framework
  std::string PanelId;  // its UI key
  int32_t Flags = 0;    // of TendrilFlag

  bool IsEntered() const { return _isEntered; }
  bool IsFullScreen() const { return isFullScreen; }
  bool OverrideDisable() const { return overrideDisable; }
  Ref<class Tendril> HostTendril() const { return _tendril; }
  Ref<class TendrilCollection> HostCollection() const;
  bool IsAttachedToUISystem() const { return HostCollection() != nullptr; }
  int32_t ResurrectionCount() const { return _resurrectionCount; }
  bool IsFirstInstantiation() const { return _resurrectionCount < 1; }
  Ref<class Panel> OwnPanel() const;
  int32_t Depth() const;

  // --- for screens to override
  virtual void Close() { ForceClose(); }
  virtual void OnEnter(int32_t /*direction*/, const std::any& /*param*/) {}
  virtual void OnEnterWithLayer(int32_t direction, const std::any& param, int32_t /*layerIndex*/) {
    OnEnter(direction, param);
  }
  virtual void OnEntered() {}  // its panels are in their layer now
  virtual void OnExit(int32_t /*direction*/) {}
  virtual void OnExit(int32_t direction, bool /*terminating*/) { OnExit(direction); }
  virtual void OnBack();

  // --- for the framework
  void HookToUISystem(const std::string& panelId, int32_t flags, Ref<class Tendril> tendril,
                      Action<> onClose);
  void SetupByElementsManager(int32_t resurrectionCount) { _resurrectionCount = resurrectionCount; }
  void SetLayerDepth(int32_t layerDepth) { _layerDepth = layerDepth; }
  void ForceClose();  // runs the close action, once
  // A screen gets at most one OnEnter for each OnExit.
  void InvokeOnEnter(int32_t direction, const std::any& param);
  void InvokeOnEnterWithLayer(int32_t direction, const std::any& param, int32_t layerIndex);
  void InvokeOnExit(int32_t direction, bool terminating);

  // The tutorial's overlay that points at something in this element.
  void SetHighlight(LayerIndex highlightLayer, const std::string& highlightUI,
                    const std::any& highlightParams);
  void RemoveHighlight();

  void OnDestroyed() override;

 private:
  int32_t _layerDepth = 0;
  Action<> _onClose;
  int32_t _resurrectionCount = 0;
  bool _isEntered = false;
  Ref<class Tendril> _tendril;
  std::string _highlightElementId;
  Ref<UIScreenTendril> _highlightTendril;
};
