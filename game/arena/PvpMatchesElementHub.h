#pragma once

#include "engine/objects/Object.h"
#include "game/arena/PvPMatchManager.h"

class CurrencyButton;
class InspectTooltipHub;
class Label;
class Widget;

// An opponent whom the player can fight, or has beaten.
class PvpMatchesElementHub final : public Component {
 public:
  static void Describe(Type<PvpMatchesElementHub>& type);

  void Setup(const PvPMatchManager::Entry& match);
  void PlayBattle();
  void InspectPlayer();
  void SetupFTUE();  // marks the hero, for the tutorial

 private:
  Ref<Widget> heroPicker, victorySection;
  Ref<Label> playerName, playerLevel, wonText, vpCount, enemyPowerScore, vpRewardCount,
      pvpCurrencyRewardCount;
  Ref<CurrencyButton> playButton;
  Ref<InspectTooltipHub> Inspect;

  PvPMatchManager::Entry _matchData;
};
