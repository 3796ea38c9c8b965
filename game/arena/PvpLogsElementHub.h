#pragma once

#include "engine/objects/Object.h"
#include "game/arena/BattleLogManager.h"

class CurrencyButton;
class InspectTooltipHub;
class Label;
class Widget;

// An attack on the player, with a button for revenge if that is possible.
class PvpLogsElementHub final : public Component {
 public:
  static void Describe(Type<PvpLogsElementHub>& type);

  void Setup(const BattleLogManager::Entry& attack);
  void PlayBattle();
  void InspectPlayer();

 private:
  Ref<Widget> heroPicker;
  Ref<Label> playerName, playerLevel, wonText, vpCount, timerText, revengeText;
  Ref<CurrencyButton> playButton;
  Ref<InspectTooltipHub> Inspect;

  BattleLogManager::Entry _logsData;
};
