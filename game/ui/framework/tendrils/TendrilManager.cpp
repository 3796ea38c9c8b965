#include "game/ui/framework/tendrils/TendrilManager.h"

#include "engine/base/Bin.h"
#include "game/ui/framework/UIManager.h"

TendrilManager::TendrilManager(UIManager& uiManager, InputDispatcher& inputDispatcher)
    : _uiManager(&uiManager), _inputDispatcher(&inputDispatcher) {
  _inputDispatcher->RegisterReceiver(this);
}

Ref<TendrilCollection> TendrilManager::Current() const {
  return _tcStack.empty() ? nullptr : _tcStack.back().get();
}

std::optional<std::string> TendrilManager::CurrentTendrilCollectionId() const {
  return _tcStack.empty() ? std::nullopt : std::optional(_tcStack.back()->Id());
}

// --- the stack

void TendrilManager::SetStackStates(SingleUseCallback<> onVisibleTCWoken) {
  if (_tcStack.empty()) return onVisibleTCWoken.Invoke();
  _tcStack.back()->Wake(std::move(onVisibleTCWoken));
  for (size_t i = _tcStack.size(); i-- > 1;) _tcStack[i - 1]->Hibernate();
}

TendrilCollection& TendrilManager::PushTendrilCollection(const std::string& tcId, TargetPrioritizerType type,
                                                         SingleUseCallback<> onVisibleTCWoken) {
  _tcStack.push_back(std::make_unique<TendrilCollection>(tcId, *_uiManager, type));
  TendrilCollection& pushed = *_tcStack.back();
  SetStackStates(std::move(onVisibleTCWoken));
  return pushed;
}

TendrilCollection& TendrilManager::GetCurrentOrPushNewWithId(const std::string& tcId,
                                                             TargetPrioritizerType type) {
  return _tcStack.empty() ? PushTendrilCollection(tcId, type) : *_tcStack.back();
}

void TendrilManager::TeardownTop() {
  std::unique_ptr<TendrilCollection> top = std::move(_tcStack.back());
  _tcStack.pop_back();
  top->Teardown();
  Bin::Add(std::move(top));
}

void TendrilManager::PopTendrilCollections(int32_t n, SingleUseCallback<> onVisibleTCWoken) {
  const int32_t count = std::min(n, static_cast<int32_t>(_tcStack.size()));
  if (count <= 0) return onVisibleTCWoken.Invoke();
  for (int32_t i = 0; i < count && !_tcStack.empty(); ++i) TeardownTop();
  SetStackStates(std::move(onVisibleTCWoken));
}

void TendrilManager::PopTendrilCollectionsWhile(
    const std::function<bool(const TendrilCollection&)>& whileFunc, SingleUseCallback<> onVisibleTCWoken) {
  while (!_tcStack.empty() && whileFunc(*_tcStack.back())) TeardownTop();
  SetStackStates(std::move(onVisibleTCWoken));
}

void TendrilManager::PopEmptyTendrilCollections() {
  PopTendrilCollectionsWhile([](const TendrilCollection& collection) { return collection.Empty(); });
}

void TendrilManager::PopNavigableEmptyTendrilCollections(SingleUseCallback<> onVisibleTCWoken) {
  PopTendrilCollectionsWhile([](const TendrilCollection& collection) { return collection.NavigableEmpty(); },
                             std::move(onVisibleTCWoken));
}

void TendrilManager::PopToTendrilCollection(const std::string& tcId, bool safe,
                                            SingleUseCallback<> onVisibleTCWoken) {
  if (safe &&
      std::ranges::none_of(_tcStack, [&](const auto& collection) { return collection->Id() == tcId; })) {
    return onVisibleTCWoken.Invoke();
  }
  PopTendrilCollectionsWhile([&](const TendrilCollection& collection) { return collection.Id() != tcId; },
                             std::move(onVisibleTCWoken));
}

// --- going back

void TendrilManager::GoBackBy(int32_t n, bool stopAtTCBoundary, OnComplete onComplete) {
  if (n < 1) return onComplete.Invoke(false);
  while (const Ref<TendrilCollection> current = Current()) {
    const int32_t popped = current->PopElements(n);
    n -= popped;
    if (current != Current()) break;  // closing these has opened something else
    if (!current->NavigableEmpty()) {
      if (popped > 0 && n > 0) continue;
      break;
    }
    PopTendrilCollections(1);
    if (n <= 0 || stopAtTCBoundary) break;
  }
  PopNavigableEmptyTendrilCollections([onComplete] { onComplete.Invoke(true); });
}

void TendrilManager::GoBackTo(const std::string& panelId, int32_t extraPops, bool safe,
                              OnComplete onComplete) {
  if (safe && std::ranges::none_of(_tcStack, [&](const auto& tc) { return tc->HasElementWithId(panelId); })) {
    return onComplete.Invoke(false);
  }
  GoBackUntil([panelId](const ElementShadowData& element) { return element.PanelId == panelId; }, extraPops,
              std::move(onComplete));
}

void TendrilManager::GoBackUntil(const std::function<bool(const ElementShadowData&)>& untilFunc,
                                 int32_t extraPops, OnComplete onComplete) {
  int32_t budget = 3;  // limits the turns, in case elements open others as they close
  for (const std::unique_ptr<TendrilCollection>& collection : _tcStack) budget += collection->Count() + 1;

  bool met = false;
  int32_t emptied = 0;
  while (!met && emptied < static_cast<int32_t>(_tcStack.size())) {
    if (--budget < 0) {
      PopTendrilCollections(emptied);
      return onComplete.Invoke(false);
    }
    TendrilCollection& collection = *_tcStack[_tcStack.size() - 1 - emptied];
    met = collection.PopElementsUntil(untilFunc);
    if (collection.NavigableEmpty()) ++emptied;
  }
  if (extraPops < 1) {
    return PopTendrilCollections(emptied, [onComplete, met] { onComplete.Invoke(met); });
  }
  PopTendrilCollections(emptied);
  GoBackBy(extraPops, false, std::move(onComplete));
}

// --- looking from the top down

std::shared_ptr<ElementController> TendrilManager::FindLastUIElement(const std::string& panelId) const {
  for (auto collection = _tcStack.rbegin(); collection != _tcStack.rend(); ++collection) {
    if (std::shared_ptr<ElementController> found = (*collection)->FindLastUIElement(panelId)) return found;
  }
  return nullptr;
}

bool TendrilManager::ExistUIElementWithPrefabId(const std::string& panelId) const {
  return FindLastUIElement(panelId) != nullptr;
}

bool TendrilManager::ReplaceDataForLastUIElement(const std::string& panelId, const std::any& newParam) {
  const std::shared_ptr<ElementController> found = FindLastUIElement(panelId);
  if (found) found->ReplaceData(newParam);
  return found != nullptr;
}

void TendrilManager::CloseLastUIElement(const std::string& panelId) {
  if (const std::shared_ptr<ElementController> found = FindLastUIElement(panelId)) found->Close();
}

std::shared_ptr<ElementController> TendrilManager::PriorityPeekAtCurrentTendril(int32_t offset) const {
  return _tcStack.empty() ? nullptr : _tcStack.back()->GetElementByPriorityOffset(offset);
}

// --- every frame

void TendrilManager::OnProcessInput(InputType input) {
  const Ref<TendrilCollection> current = Current();
  if (input != InputType::BackKey || !current) return;
  const bool hasLed = current->OnBack() || current->ScreensHaveGone();
  if (hasLed && !current->IsHeldByOverlays()) PopNavigableEmptyTendrilCollections();
}

void TendrilManager::OnUpdate() {
  for (size_t i = 0; i < _tcStack.size(); ++i) {
    if (_tcStack[i]->IsAwake()) _tcStack[i]->OnUpdate();
  }
  while (!_tcStack.empty() && _tcStack.back()->IsDeadEnd()) PopTendrilCollections(1);
}

void TendrilManager::Teardown() {
  std::vector<std::unique_ptr<TendrilCollection>> all = std::exchange(_tcStack, {});
  for (std::unique_ptr<TendrilCollection>& collection : all) {
    collection->Teardown();
    Bin::Add(std::move(collection));
  }
  if (_inputDispatcher) _inputDispatcher->UnregisterReceiver(this);
  _inputDispatcher = nullptr;
}
