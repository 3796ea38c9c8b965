#pragma once

#include "game/cellar/Event.h"
#include "game/ui/framework/UIElement.h"

class BattlePreviewInstance;
class CharacterInstance;
class Grid;
class Label;
class ScrollView;
class Sprite;
class Widget;

// A row of the drawer, with one boss.
class MapPanelLootTableRowController final : public Component {
 public:
  static void Describe(Type<MapPanelLootTableRowController>& type);

  static void AddCard(const std::shared_ptr<CharacterInstance>& boss, const Ref<Component>& container);
  void Setup(int32_t index, const std::shared_ptr<CharacterInstance>& boss);

 private:
  Ref<Widget> bossIconContainer;
  Ref<Label> bossName;
  Ref<Sprite> dropChanceBackground;  // only in every other row
};

// A drawer beside the panel of a node with several battles: the bosses of one battle by name, and its
// rewards.
class MapPanelLootTableUIController final : public UIElement {
 public:
  static constexpr const char* UIKey = "map.panel.loot";
  static constexpr EventName<bool> MapPanelLootTableCloseEventName{"CloseLootTable"};  // whether at once
  static void Describe(Type<MapPanelLootTableUIController>& type);

  static Ref<MapPanelLootTableUIController> Show(Widget& parent, const BattlePreviewInstance& battlePreview);
  void Setup(const BattlePreviewInstance& battlePreview);
  void Hide(bool force);  // and removes the drawer
  void OnCloseClicked();

 private:
  void SetupLootTableGrid(const BattlePreviewInstance& battlePreview);
  void SetupCashRewards(const BattlePreviewInstance& battlePreview);

  Ref<Object> rowTemplate;
  Ref<Grid> lootTableGrid;
  Ref<ScrollView> lootTableScrollView;
  Ref<Label> coinLabel, essenceLabel, pvpLable;
  Ref<Sprite> essenceSprite, pvpSprite;
};
