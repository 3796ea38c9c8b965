#include "game/ui/framework/UIElement.h"

#include "engine/toolkit/Panel.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/TendrilManager.h"
#include "game/ui/framework/tendrils/UIScreenTendril.h"

static const Json::Registered<UIElement> registered;

void UIElement::Describe(Type<UIElement>& type) {
  type.Base<Component>();
  type.Field("MockupImagePath", &UIElement::MockupImagePath);
  type.Field("isFullScreen", &UIElement::isFullScreen);
  type.Field("overrideDisable", &UIElement::overrideDisable);
  type.Field("waitsForPopups", &UIElement::waitsForPopups);
  type.Operation("Close", &UIElement::Close);
  type.Operation("OnBack", &UIElement::OnBack);
}

void UIElement::HookToUISystem(const std::string& panelId, int32_t flags, Ref<class Tendril> tendril,
                               Action<> onClose) {
  _tendril = std::move(tendril);
  PanelId = panelId;
  Flags = flags;
  _onClose = std::move(onClose);
}

void UIElement::OnDestroyed() {
  _isEntered = false;
  _tendril = nullptr;
  _onClose = nullptr;
}

Ref<TendrilCollection> UIElement::HostCollection() const {
  return _tendril ? _tendril->HostCollection() : nullptr;
}

Ref<Panel> UIElement::OwnPanel() const {
  return Owner().Get<Panel>();
}

int32_t UIElement::Depth() const {
  const Ref<Panel> panel = OwnPanel();
  return panel ? panel->Depth() : _layerDepth;
}

void UIElement::ForceClose() {
  std::exchange(_onClose, nullptr)();
}

void UIElement::OnBack() {
  if (TendrilFlags::AnyUnset(Flags, TendrilFlag::NoBackKey)) Close();
}

void UIElement::InvokeOnEnter(int32_t direction, const std::any& param) {
  if (!std::exchange(_isEntered, true)) OnEnter(direction, param);
}

void UIElement::InvokeOnEnterWithLayer(int32_t direction, const std::any& param, int32_t layerIndex) {
  if (!std::exchange(_isEntered, true)) OnEnterWithLayer(direction, param, layerIndex);
}

void UIElement::InvokeOnExit(int32_t direction, bool terminating) {
  if (!std::exchange(_isEntered, false)) return;
  RemoveHighlight();
  OnExit(direction, terminating);
}

void UIElement::SetHighlight(LayerIndex highlightLayer, const std::string& highlightUI,
                             const std::any& highlightParams) {
  RemoveHighlight();
  Ref<class TendrilCollection> collection = HostCollection();
  if (!collection) collection = App().GetUIManager().GetTendrilManager().Current();
  if (!collection) return;
  _highlightTendril = &collection->GetTendril<UIScreenTendril>("Highlights");
  _highlightElementId = _highlightTendril->OpenOverlay(highlightUI, highlightParams, highlightLayer, nullptr,
                                                       static_cast<int32_t>(TendrilFlag::NeuterBackKey));
}

void UIElement::RemoveHighlight() {
  const Ref<UIScreenTendril> tendril = std::exchange(_highlightTendril, nullptr);
  const std::string id = std::exchange(_highlightElementId, "");
  if (tendril && !id.empty()) tendril->Close(id);
}
