#pragma once

#include "json/Standard.h"

// Takes pictures of moves: for each a strip of frames, evenly spread from start to end, in rows of four.
struct Strips {
  static constexpr const char* usage =
      "look --moves FOLDER [OPTIONS] MOVE...\n"
      "  MOVE       the id of a move, PERSON for all of theirs, or PERSON_entrance for a boss's\n"
      "  --frames   how many (12)            --size    of each (480x270)\n"
      "  --at       the target's place (0)   --deadly  the blow kills it\n"
      "  --battle   whose arena (battle_1_1) --screens with the battle's screens\n";

  // Takes those after "--moves". Throws if one is wrong.
  explicit Strips(const std::vector<std::string>& arguments);
  void Take() const;  // writes FOLDER/MOVE.png

  std::string folder, battle = "battle_1_1";
  std::vector<std::string> moves;
  int32_t frames = 12, width = 480, height = 270, place = 0;
  bool deadly = false, screens = false;
};
