#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/highlights/ImportantFTUEUIController.h"
#include "game/ui/kit/highlights/UIHighlightController.h"

// Hides lessons while a pop-up is shown.
void UIManager::MakeRoomForPopups() {
  const bool isFree = !_popupManager->IsDisplayingPopup();
  for (const std::unique_ptr<UILayer>& layer : _layers) {
    for (const Ref<UIElement>& element : layer->GetElementsByType<UIElement>())
      if (element->waitsForPopups) element->Owner().SetActive(isFree);
  }
}

Ref<UIHighlight> UIManager::GetHighlighted() const {
  for (const std::unique_ptr<UILayer>& layer : _layers) {
    for (const Ref<UIHighlightController>& overlay : layer->GetElementsByType<UIHighlightController>())
      if (overlay->Owner().Active()) return overlay->Marker();
  }
  return nullptr;
}

void UIManager::MakeHighlightCurrent(LayerIndex highlightLayer, const std::string& highlightUI,
                                     const HighlightParams& highlightParams) {
  if (!highlightParams->highlight) return;
  Object& target = highlightParams->highlight->Owner();
  Ref<UIElement> element = RootUIElementFor(target);
  if (!element) element = target.Get<UIElement>();  // it is in the scene, and was already highlighted before
  if (!element) element = &target.Add<UIElement>();
  const std::string key = element->Owner().Name();
  // Two highlights would darken each other.
  for (const std::unique_ptr<UILayer>& layer : _layers) {
    for (const Ref<UIHighlightController>& other : layer->GetElementsByType<UIHighlightController>())
      other->Close();
  }

  const auto close = [this, key] {
    const auto taken = _highlights.extract(key);
    if (taken && taken.mapped().shownOn) taken.mapped().shownOn->RemoveHighlight();
  };
  highlightParams->clickCallback = {this, [close, then = highlightParams->clickCallback] {
                                      close();
                                      then();
                                    }};
  highlightParams->letGo = {this, [this, close] {
                              close();
                              Events().TriggerEvent(ImportantFTUEUIController::CloseImportantFTUEPopup);
                            }};
  _highlights[key] = {highlightLayer, highlightUI, highlightParams->highlight->highlightName,
                      highlightParams};
  AddHighlightForElement(element);
}

void UIManager::AddHighlightForElement(const Ref<UIElement>& element) {
  const auto found = element ? _highlights.find(element->Owner().Name()) : _highlights.end();
  if (found == _highlights.end()) return;
  HighlightInfo& info = found->second;
  if (info.param->isOver()) {
    _highlights.erase(found);
    return;
  }
  info.shownOn = element;
  if (!info.param->highlight) {
    for (const Ref<UIHighlight>& marker : element->Owner().GetAllInTree<UIHighlight>()) {
      if (marker->highlightName != info.highlightName) continue;
      info.param->highlight = marker;
      break;
    }
  }
  element->SetHighlight(info.layer, info.ui, info.param);
}
