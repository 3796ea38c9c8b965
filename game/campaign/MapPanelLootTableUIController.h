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

// A boss in the drawer.
class MapPanelLootTableRowController final : public Component {
 public:
  static void Describe(Type<MapPanelLootTableRowController>& type);

  static void AddCard(const std::shared_ptr<CharacterInstance>& boss, const Ref<Component>& container);
  void Setup(int32_t index, const std::shared_ptr<CharacterInstance>& boss);

 private:
  Ref<Widget> bossIconContainer;
  Ref<Label> bossName;
  Ref<Sprite> dropChanceBackground;  // of every other row
};

// The drawer beside the panel of a node with several battles: the bosses of one by name, and what it pays.
class MapPanelLootTableUIController final : public UIElement {
 public:
  static constexpr const char* UIKey = "map.panel.loot";
  static constexpr EventName<bool> MapPanelLootTableCloseEventName{"CloseLootTable"};  // whether at once
  static void Describe(Type<MapPanelLootTableUIController>& type);

  static Ref<MapPanelLootTableUIController> Show(Widget& parent, const BattlePreviewInstance& battlePreview);
  void Setup(const BattlePreviewInstance& battlePreview);
  void Hide(bool force);  // and goes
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
