#pragma once

class Player;

// Brings about what follows by itself from time that has passed and from what the player has done. It runs
// before and after every action whose reply carries the player.
void CatchUp(Player& player);
