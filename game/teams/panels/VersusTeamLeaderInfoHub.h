#pragma once

#include "engine/objects/Object.h"

class CharacterInstance;
class Label;
class Widget;

// A leader's card, and what that hero does for the team: the player's, or the opponent's.
class VersusTeamLeaderInfoHub final : public Component {
 public:
  static void Describe(Type<VersusTeamLeaderInfoHub>& type);

  // For the player's own team. Null is an empty place, here and below.
  static std::string SummaryOf(const CharacterInstance* leader);
  bool SetLeader(const CharacterInstance* leader);  // whether that does anything for the team

 private:
  Ref<Label> LeaderMoveText, LeaderName;
  Ref<Widget> LeaderIconPosition;
  Ref<Object> EmptySprite;
  bool isEnemy = false;  // no advice is given
};
