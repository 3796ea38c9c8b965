#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/ImportantFTUEUIController.h"
#include "game/ui/kit/widgets/UIHighlightController.h"

Ref<UIHighlight> UIManager::GetHighlighted() const {
  return _currentHighlight ? _currentHighlight->highlight : nullptr;
}

void UIManager::MakeHighlightCurrent(LayerIndex highlightLayer, const std::string& highlightUI,
                                     const HighlightParams& highlightParams) {
  if (!highlightParams->highlight) return;
  Object& target = highlightParams->highlight->Owner();
  Ref<UIElement> element = RootUIElementFor(target);
  if (!element) element = target.Get<UIElement>();  // in the scene, and pointed at before
  if (!element) element = &target.Add<UIElement>();
  const std::string key = element->Owner().Name();

  const auto close = [this, key] {
    _currentHighlight = nullptr;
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
  info.shownOn = element;
  if (!info.param->highlight) {
    for (const Ref<UIHighlight>& marker : element->Owner().GetAllInTree<UIHighlight>()) {
      if (marker->highlightName != info.highlightName) continue;
      info.param->highlight = marker;
      break;
    }
  }
  element->SetHighlight(info.layer, info.ui, info.param);
  _currentHighlight = info.param;
}
