#pragma once

#include "game/cellar/Moment.h"

// Changes on a screen that sends them to the server when the player leaves it. Many players quit before that,
// so they are also saved a few seconds after the last change, and when the game is minimized or closed:
//
//   _unsaved.Changed({this, &SuperteamManager::SaveEdits});
class Unsaved {
 public:
  Unsaved() = default;
  Unsaved(const Unsaved&) = delete;
  ~Unsaved() { Saved(); }

  void Changed(Action<> save);
  void Saved();  // call this after sending or discarding the changes
  // Saves only when the game is minimized or closed: for unfinished text, or changes that were refused once.
  void Keep(Action<> save);

  static void SaveAll();

 private:
  void Save();

  Moment _soon;
  Action<> _save;
};
