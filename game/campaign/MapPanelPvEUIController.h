#pragma once

#include "game/assets/AssetHandle.h"
#include "game/campaign/MapSkyholmRoomParams.h"
#include "game/cellar/Listening.h"
#include "game/ui/framework/UIElement.h"

class BattlePreviewInstance;
class Grid;
class Label;
class MapNodeDebugPanelController;
class MapPanelLootTableUIController;
class MapPrototype;
class Sprite;
class Texture;
class TextureWidget;
class UIButton;
class Widget;

// The tab for one of a node's battles.
class MapPanelDifficultyController final : public Component {
 public:
  static void Describe(Type<MapPanelDifficultyController>& type);

  void Setup(int32_t level, bool isLocked);
  void Select(int32_t level);
  bool IsLocked() const { return _isLocked; }

 private:
  Ref<Sprite> difficultySprite, normalBackground, lockedBackground, selectedBackground;
  Ref<UIButton> button;

  int32_t _level = 0;
  bool _isLocked = true;
};

// The panel of a node with up to three battles. Each one is harder than the last, which unlocks it.
class MapPanelPvEUIController final : public UIElement {
 public:
  static constexpr const char* UIKey = "map.panel.pve";
  using DifficultyLevel = ::DifficultyLevel;
  static void Describe(Type<MapPanelPvEUIController>& type);

  // If the wanted battle is the easy one, or locked, it shows the first one that has not been won.
  void Load(const MapPrototype& map, const std::string& nodeId, DifficultyLevel difficultyLevel);
  int32_t DetermineCurrentDifficultyLevel() const;
  const std::string& ChosenBattle() const { return _currentlySelectedBattleID; }
  void ChooseBattle(const std::string& battleId);

  void OnSelectEasy() { SetSelectedDifficultyLevel(0); }
  void OnSelectMedium() { SetSelectedDifficultyLevel(1); }
  void OnSelectHard() { SetSelectedDifficultyLevel(2); }
  void OnBattleClicked();
  void OnEnemyLootTableClicked();

  void OnEnter(int32_t direction, const std::any& param) override;
  using UIElement::OnExit;
  void OnExit(int32_t direction) override;

 private:
  using Preview = std::shared_ptr<const BattlePreviewInstance>;

  bool IsWon(const std::string& battleId) const;
  void SetSelectedDifficultyLevel(int32_t level);
  void ShowArena(const std::string& arenaId);
  void UpdateRecommendedPowerScore(int32_t powerScore);
  void OnPreviewBattleSuccess(const Preview& preview);
  void CloseLootTable(bool force);

  Ref<Label> nodeNameLabel, nodeTitleLabel, recommendedPowerLable, activeMissionLable, nodeEnergyCostLabel;
  Ref<Grid> potentialRewardsGrid;  // of the bosses
  Ref<TextureWidget> arenaScreenshotTexture;
  Ref<Widget> lootTableContainer;
  Ref<Sprite> lootButtonSprite;
  std::vector<Ref<MapPanelDifficultyController>> difficultyUIcollections;

  std::vector<std::string> _battles;
  std::string _currentlySelectedBattleID;
  Preview _currentBattlePreview;
  AssetHandle<Texture> _textureHandle;
  Ref<MapPanelLootTableUIController> _lootTable;
  Ref<MapNodeDebugPanelController> _mapNodeDebug;
  Listening _heard;
};
