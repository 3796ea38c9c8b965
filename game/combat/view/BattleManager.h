#pragma once

#include "game/cellar/BattleWords.h"
#include "game/cellar/Listening.h"
#include "game/combat/sim/IBattleSim.h"
#include "game/combat/view/IBattleView.h"
#include "game/common/App.h"

class BattleInstance;
class BattleModel;
class BattleResultData;
class BattleStage;
class HeroPerformersUC;

// Runs a battle: it combines a simulation with a view, and gives the view one move at a time. Its model lives
// as long as the application, and keeps the result after the battle is gone.
class BattleManager final : public Tracked, public BattleWords {
 public:
  using MoveIds = std::vector<std::string>;

  BattleManager();
  ~BattleManager() override;
  void Setup(OstrelApp& app);
  void Teardown();
  void OnUpdate();

  // Works on a copy of the battle. The moves are extra ones for everybody on that side. Throws if the battle
  // cannot be fought, or the scene has no place for it.
  template <class ViewType, class SimType>
  void StartNewBattle(const BattleInstance& battleInstance, MoveIds attackerMoves, MoveIds defenderMoves) {
    PrepareBattle(battleInstance);
    _sim = std::make_unique<SimType>(*_battleModel, *_currentBattleInstance, std::move(attackerMoves),
                                     std::move(defenderMoves));
    _view = std::make_unique<ViewType>(App(), *_battleModel);
    BeginBattle(battleInstance);
  }
  void TeardownBattle();  // does nothing between battles

  // Both are null after Teardown, during a restart of the game.
  Ref<::BattleModel> BattleModel() const;
  Ref<BattleStage> Stage() const;
  // Null between battles.
  IBattleSim* Sim() const { return _sim.get(); }
  IBattleView* View() const { return _view.get(); }
  int32_t ActiveChoreos() const { return _numActiveChoreos; }

 private:
  void Listen(EventManager& events);
  void PrepareBattle(const BattleInstance& battleInstance);
  void BeginBattle(const BattleInstance& battleInstance);
  void SetUpSpawners(const std::string& battleId);
  void HandOverMove();
  void SetActiveChoreos(int32_t count);
  void OnBattleFinished();
  void OfferToTutorial(BattleResultData& results);

  std::unique_ptr<BattleInstance> _currentBattleInstance;  // the model may point to it until the next battle
  std::unique_ptr<::BattleModel> _battleModel;
  std::unique_ptr<BattleStage> _stage;
  std::unique_ptr<IBattleSim> _sim;
  std::unique_ptr<IBattleView> _view;
  std::unique_ptr<HeroPerformersUC> _performers;
  int32_t _numActiveChoreos = 0;
  bool _waitingForCombatTransitionToFinish = true;
  Listening _heard;  // as long as there is a model
};
