#pragma once

#include "engine/objects/Object.h"
#include "game/arena/PvPMatchManager.h"

class InspectTooltipHub;
class Label;
class Sprite;
class Widget;

// A place on the leaderboard. The player's own stands out.
class PvpTopElementHub final : public Component {
 public:
  static void Describe(Type<PvpTopElementHub>& type);

  void Setup(const PvPMatchManager::LeaderboardRank& place);
  void InspectPlayer();

 private:
  Ref<Widget> heroPicker;
  Ref<Label> playerName, playerLevel, leagueName, vpCount, leaderboardPositionText;
  Ref<Sprite> leagueIcon, leaderboardPositionIcon, rowBg;
  Ref<InspectTooltipHub> Inspect;

  PvPMatchManager::LeaderboardRank _leaderboardRankData;
};
