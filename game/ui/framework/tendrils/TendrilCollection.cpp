#include "game/ui/framework/tendrils/TendrilCollection.h"

#include "engine/base/Bin.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupsTendril.h"
#include "game/ui/framework/tendrils/UIScreenTendril.h"

TendrilCollection::TendrilCollection(std::string id, UIManager& uiManager, TargetPrioritizerType prioritizer)
    : _id(std::move(id)),
      _uiManager(&uiManager),
      _elementsManager(std::make_unique<UIElementsManager>(prioritizer)) {}

int32_t TendrilCollection::Count() const {
  int32_t count = 0;
  for (const std::unique_ptr<Tendril>& tendril : _tendrils) count += tendril->Count();
  return count;
}

bool TendrilCollection::Empty() const {
  return std::ranges::all_of(_tendrils, [](const auto& tendril) { return tendril->Empty(); });
}

bool TendrilCollection::NavigableEmpty() const {
  return std::ranges::all_of(_tendrils, [](const auto& tendril) { return tendril->NavigableEmpty(); });
}

bool TendrilCollection::ScreensHaveGone() const {
  int32_t screens = 0;
  Foreach<UIScreenTendril>([&](UIScreenTendril& tendril) { screens += tendril.NavigableCount(); });
  return _isScreensOwn && screens == 0;
}

bool TendrilCollection::HasElementWithId(const std::string& panelId) const {
  return std::ranges::any_of(_tendrils,
                             [&](const auto& tendril) { return tendril->HasElementWithId(panelId); });
}

bool TendrilCollection::OnBack() {
  const int32_t count = _elementsManager->Count();
  for (int32_t offset = 0; offset < count; ++offset) {
    const std::shared_ptr<ElementController> controller = GetElementByPriorityOffset(offset);
    const Ref<UIElement> element = controller ? controller->Element() : nullptr;
    if (element && !element->Owner().Active()) continue;  // invisible elements do not get the key
    if (!element || TendrilFlags::AllSet(element->Flags, TendrilFlag::NeuterBackKey)) return false;
    if (TendrilFlags::AllSet(element->Flags, TendrilFlag::NoBackKey)) continue;
    element->OnBack();
    return true;
  }
  return false;
}

void TendrilCollection::OnUpdate() {
  for (size_t i = 0; i < _tendrils.size(); ++i) _tendrils[i]->OnUpdate();
  const bool hasPopups = CountForTendrilsOfType<PopupsTendril>() > 0;
  if (std::exchange(_hadPopups, hasPopups) && ScreensHaveGone()) MarkAsDeadEnd();
}

void TendrilCollection::Wake(SingleUseCallback<> onWoken) {
  _isAwake = true;
  _elementsManager->Wake(std::move(onWoken));
}

void TendrilCollection::Hibernate() {
  _isAwake = false;
  _elementsManager->Hibernate();
}

void TendrilCollection::Teardown() {
  for (size_t i = 0; i < _tendrils.size(); ++i) _tendrils[i]->Teardown();
  _elementsManager->Teardown();
  for (std::unique_ptr<Tendril>& tendril : _tendrils) Bin::Add(std::move(tendril));
  _tendrils.clear();
}

std::shared_ptr<ElementController> TendrilCollection::FindLastUIElement(const std::string& panelId) const {
  for (int32_t offset = 0; offset < _elementsManager->Count(); ++offset) {
    std::shared_ptr<ElementController> controller = GetElementByPriorityOffset(offset);
    if (controller->Shadow().PanelId == panelId) return controller;
  }
  return nullptr;
}

int32_t TendrilCollection::PopElements(int32_t n) {
  constexpr int32_t uncounted =
      static_cast<int32_t>(TendrilFlag::NoNavigation) | static_cast<int32_t>(TendrilFlag::NeuterBackKey);
  int32_t left = n;
  std::shared_ptr<ElementController> previous;
  while (left >= 1) {
    const std::shared_ptr<ElementController> first = GetElementByPriorityOffset(0);
    if (!first || first == previous) break;
    const int32_t flags = first->Shadow().Flags;
    first->Close();
    OnUpdate();  // the next pop-up takes its place at once
    if ((flags & uncounted) == 0) --left;
    previous = first;
  }
  return n - left;
}

bool TendrilCollection::PopElementsUntil(const std::function<bool(const ElementShadowData&)>& untilFunc) {
  std::shared_ptr<ElementController> previous;
  while (!Empty()) {
    const std::shared_ptr<ElementController> first = GetElementByPriorityOffset(0);
    if (!first) break;
    if (untilFunc(first->Shadow())) return true;
    if (first == previous) break;
    first->Close();
    OnUpdate();
    previous = first;
  }
  return false;
}
