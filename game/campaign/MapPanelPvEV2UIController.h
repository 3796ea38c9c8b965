#pragma once

#include "game/cellar/Listening.h"
#include "game/ui/framework/UIElement.h"

class BattleButton;
class BattlePreviewInstance;
class BattleResultData;
class CurrencyButton;
class Grid;
class Label;
class ScriptedBattlePrototype;
struct MapNode;
struct Reward;

// The panel of a node: the enemies, the rewards, and the button for the battle. If the battle was won with
// all stars, its rewards can be collected without a fight, once or several times.
class MapPanelPvEV2UIController final : public UIElement {
 public:
  static constexpr const char* UIKey = "mappanelpve";
  static void Describe(Type<MapPanelPvEV2UIController>& type);

  void Load(const MapNode& currentNode);
  void OnBattleClicked();
  void OnAutoResolveClicked();
  void OnMultiAutoResolveClicked();
  int32_t CalculateMaxAutoResolve() const;  // as often as the limits and the player's currencies allow

 private:
  using Preview = std::shared_ptr<const BattlePreviewInstance>;

  void SetUpButtons(const ScriptedBattlePrototype& battle);
  void DisableButtons();
  void OnSwept(const std::shared_ptr<BattleResultData>& results);
  void CreatePreviewBattle(const std::string& battleId);
  Routine TryAgain(std::string battleId);
  void OnPreviewBattleSuccess(const Preview& preview);
  void SetupNodeReward(const BattlePreviewInstance& preview);
  void SetupBosses(const BattlePreviewInstance& preview);
  void CreateReward(const Reward& reward);

  Ref<Label> NodeTitle;
  Ref<::BattleButton> BattleButton;
  Ref<CurrencyButton> AutoResolveButton, MultiAutoResolveButton;
  Ref<Object> autoResolveHint;  // in place of these buttons, until they are earned
  Ref<Object> tooStrong;        // also in their place, if the team has no chance
  Ref<Grid> BossesGrid, RewardsGrid;
  Ref<Object> firstDrop;  // copied onto rewards that only the first victory gives
  Ref<Object> waiting;    // until the server has sent the preview
  Ref<Label> recommendedPower;

  std::string _currentlySelectedBattleID;
  bool _hasPreview = false;
  Listening _heard;
};
