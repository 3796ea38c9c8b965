#pragma once

#include "game/ui/framework/InputDispatcher.h"
#include "game/ui/framework/tendrils/TendrilCollection.h"

// The stack of collections. The top one is awake; all others sleep and are woken when they are on top again.
class TendrilManager : public Tracked, public IInputReceiver {
 public:
  using OnComplete = SingleUseCallback<bool>;

  TendrilManager(UIManager& uiManager, InputDispatcher& inputDispatcher);

  Ref<TendrilCollection> Current() const;
  std::optional<std::string> CurrentTendrilCollectionId() const;

  TendrilCollection& PushTendrilCollection(const std::string& tcId,
                                           TargetPrioritizerType type = TargetPrioritizerType::Depth,
                                           SingleUseCallback<> onVisibleTCWoken = {});
  TendrilCollection& GetCurrentOrPushNewWithId(const std::string& tcId,
                                               TargetPrioritizerType type = TargetPrioritizerType::Depth);

  void PopTendrilCollections(int32_t n, SingleUseCallback<> onVisibleTCWoken = {});
  void PopTendrilCollectionsWhile(const std::function<bool(const TendrilCollection&)>& whileFunc,
                                  SingleUseCallback<> onVisibleTCWoken = {});
  void PopEmptyTendrilCollections();
  void PopNavigableEmptyTendrilCollections(SingleUseCallback<> onVisibleTCWoken = {});
  // If there is no such collection, this does nothing if safe, and otherwise removes all collections.
  void PopToTendrilCollection(const std::string& tcId, bool safe, SingleUseCallback<> onVisibleTCWoken = {});

  void GoBackBy(int32_t n, bool stopAtTCBoundary, OnComplete onComplete = {});
  void GoBackTo(const std::string& panelId, int32_t extraPops, bool safe, OnComplete onComplete = {});
  void GoBackUntil(const std::function<bool(const ElementShadowData&)>& untilFunc, int32_t extraPops,
                   OnComplete onComplete = {});

  bool ExistUIElementWithPrefabId(const std::string& panelId) const;
  bool ReplaceDataForLastUIElement(const std::string& panelId, const std::any& newParam);
  void CloseLastUIElement(const std::string& panelId);
  std::shared_ptr<ElementController> PriorityPeekAtCurrentTendril(int32_t offset) const;

  int32_t InputReceiverPriority() const override {
    return static_cast<int32_t>(InputProcessorPriority::CoreUISystem);
  }
  void OnProcessInput(InputType input) override;
  void OnUpdate();
  void Teardown();

 private:
  void SetStackStates(SingleUseCallback<> onVisibleTCWoken);
  void TeardownTop();
  std::shared_ptr<ElementController> FindLastUIElement(const std::string& panelId) const;

  Ref<UIManager> _uiManager;
  Ref<InputDispatcher> _inputDispatcher;
  std::vector<std::unique_ptr<TendrilCollection>> _tcStack;  // the top last
};
