#pragma once

#include "json/Enum.h"

// The events of a battle to which moves and lifecycles react. Selected also marks the move that a controller
// chose, OnExecution the moment right after a move ran.
JSON_ENUM(MoveExecutionType, None, BeginBattle, Alive, BeginEncounter, BeginTurn, Selected, OnExecution, EndTurn,
          PreDeath, Death, Revive, EndEncounter, EndBattle);

// Who must have caused an event for a move or a lifecycle to react, seen from its owner.
JSON_ENUM(MoveInstigatorType, Self, Team, Teammate, EnemyTeam, All);
