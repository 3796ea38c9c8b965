#pragma once

#include "engine/objects/Object.h"

class CharacterInstance;
class Label;
class Widget;

// The card of a team's leader, and what that hero does for the team. It may be the opponent's team.
class VersusTeamLeaderInfoHub final : public Component {
 public:
  static void Describe(Type<VersusTeamLeaderInfoHub>& type);

  // For the player's own team. Null means an empty place, here and below.
  static std::string SummaryOf(const CharacterInstance* leader);
  bool SetLeader(const CharacterInstance* leader);  // returns whether the leader does anything for the team

 private:
  Ref<Label> LeaderMoveText, LeaderName;
  Ref<Widget> LeaderIconPosition;
  Ref<Object> EmptySprite;
  bool isEnemy = false;  // then it gives no advice
};
