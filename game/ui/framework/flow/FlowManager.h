#pragma once

#include "game/ui/framework/flow/Chain.h"
#include "json/PriorityQueue.h"

class TendrilCollection;
class UIManager;

// Runs committed chains one at a time, the one of highest priority first, and never interrupts one.
class FlowManager : public Tracked {
 public:
  explicit FlowManager(UIManager& uiManager) : _uiManager(&uiManager) {}

  // With a context, the chain is abandoned if another collection is current when its turn comes.
  std::shared_ptr<Chain> CreateChain(const std::string& name, const Ref<TendrilCollection>& context,
                                     ChainPriority priority = ChainPriority::NormalUIFlow);
  std::shared_ptr<Chain> CreateChain(const std::string& name,
                                     ChainPriority priority = ChainPriority::NormalUIFlow);

  bool Executing() const { return _executingChain != nullptr; }
  void OnUpdate();
  void Teardown();

 private:
  void OnCommitChain(Chain& chain);
  void OnCompletedExecutingChain();

  Ref<UIManager> _uiManager;
  PriorityQueue<std::shared_ptr<Chain>> _pendingChains;
  std::shared_ptr<Chain> _executingChain;
  bool _alive = true;
};

// The start conditions that chains use.
class ConditionFactory {
 public:
  static Chain::Condition TendrilCollectionIdIs(const Ref<UIManager>& uiManager,
                                                const std::optional<std::string>& tendrilCollectionId);
  static Chain::Condition GameStateIsNamed(const std::string& stateName);
};

struct ConditionHelpers {
  static bool Disallow() { return false; }  // abandons its chain
};
