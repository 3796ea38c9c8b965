#pragma once

#include "game/ui/framework/UIElement.h"

class BattleInstance;
class Label;
class MapPrototype;

// Overlays for developers on top of the map. They are on if the device's preference "MatchmakingDebug" is 1.
class MapDebugOverlay : public UIElement {
 public:
  static constexpr const char* MatchmakingDebugToggle = "MatchmakingDebug";

  // Null while the option is off.
  template <class T>
  static Ref<T> Show() {
    const Ref<Object> overlay = Append(T::UIKey);
    return overlay ? overlay->GetInTree<T>() : nullptr;
  }
  static void Remove(const Ref<MapDebugOverlay>& overlay);

 private:
  static Ref<Object> Append(const char* key);
};

// The battle that is about to be fought.
class MatchmakingDebugScreenController final : public MapDebugOverlay {
 public:
  static constexpr const char* UIKey = "matchmakingDebugScreen";
  static void Describe(Type<MatchmakingDebugScreenController>& type);

  void Populate(const BattleInstance& battle);

 private:
  Ref<Label> matchmakingBandLabel, battleIdLabel, defenderIdLabel, defenderNameLabel, interruptKeyLabel,
      conquestIdLabel;
};

// The record of the selected node.
class MapNodeDebugPanelController final : public MapDebugOverlay {
 public:
  static constexpr const char* UIKey = "mapNodeDebugScreen";
  static void Describe(Type<MapNodeDebugPanelController>& type);

  void Populate(const MapPrototype& map, const std::string& nodeId);

 private:
  Ref<Label> mapId, nodeName, nodeXP, nodeCaptureLootTable, nodeResturationLootTable;
  std::vector<Ref<Label>> nodeBattles;
};
