#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"

class PopupManager;

// A pop-up of the application itself. Pass texts, not text ids.
struct PopupRequest {
  std::string title;
  std::string body;
  std::string okButton;
  std::string cancelButton = {};  // shows a second button, unless empty
  Action<> onOk = {};             // after the pop-up has closed, as are the two below
  Action<> onCancel = {};
  Action<> onClosed = {};  // no matter how
  bool xButton = true;
  PopupImportance importance = PopupImportance::Normal;
  bool looksLikeError = false;  // with two buttons only
  bool showUserID = false;      // with one button only
};

// Tells the player about problems that no feature handles: a lost connection, a required update, a full disk.
// Each pop-up offers the way out of its problem. So it stays when the screens or the scene below it close,
// and it is above the loading screen and the tutorial's highlights.
class SystemPopups {
 public:
  enum class Answer { Ok, Cancel, Close };
  struct Popup {
    int32_t id;
    PopupRequest request;
    std::string guid;                       // of the pop-up on the screen
    std::vector<PopupRequest> joined = {};  // later requests with the same texts, which get the same answer
  };

  // Sets where they appear. Those that are already open appear again there.
  static void ShowOn(PopupManager& manager);
  static void Clear();  // when the screens are destroyed, and nobody can answer any more

  // Returns the id. If the same pop-up is already open, it is not shown twice, and its answer counts for
  // both.
  static int32_t Queue(PopupRequest request);
  static void Cancel(int32_t id);  // closes it without an answer
  static void Press(int32_t id, Answer answer);
  static bool IsOpen(int32_t id);
  static const std::vector<Popup>& Open();
};
