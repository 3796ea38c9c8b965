#pragma once

#include "game/cellar/Moment.h"

// What the player has changed on a screen that tells the server when it is left. Many stop playing before, so
// it is also saved a few seconds after the last change, and when the game is put away or closed:
//
//   _unsaved.Changed({this, &SuperteamManager::SaveEdits});
class Unsaved {
 public:
  Unsaved() = default;
  Unsaved(const Unsaved&) = delete;
  ~Unsaved() { Saved(); }

  void Changed(Action<> save);
  void Saved();  // for whoever has sent it, or lets it go
  // Not before the game is put away or closed: for what is still being typed, or was refused once.
  void Keep(Action<> save);

  static void SaveAll();

 private:
  void Save();

  Moment _soon;
  Action<> _save;
};
