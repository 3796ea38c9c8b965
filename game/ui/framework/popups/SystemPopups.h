#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"

class PopupManager;

// A pop-up that the application itself asks for. All texts are ready to show.
struct PopupRequest {
  std::string title;
  std::string body;
  std::string okButton;
  std::string cancelButton = {};  // a second button, when it has a text
  Action<> onOk = {};             // after the pop-up has closed, as are the two below
  Action<> onCancel = {};
  Action<> onClosed = {};  // in whatever way
  bool xButton = true;
  PopupImportance importance = PopupImportance::Normal;
  bool looksLikeError = false;  // with two buttons only
  bool showUserID = false;      // with one button only
};

// The one way by which the application tells the player of what no feature handles: a lost connection, a
// gate, a full disk. Each pop-up is the way out of its trouble, so none of them goes with the screens or the
// scene below it, and each lies above the loading screen and whatever the tutorial points at.
class SystemPopups {
 public:
  enum class Answer { Ok, Cancel, Close };
  struct Popup {
    int32_t id;
    PopupRequest request;
    std::string guid;                       // of what the player sees
    std::vector<PopupRequest> joined = {};  // came later with the same words, and wait for the same answer
  };

  // Where they appear. Those that are open already appear anew.
  static void ShowOn(PopupManager& manager);
  static void Clear();  // when the screens go: nobody answers any more

  // Gives the id. What is on the screen already is not shown a second time: its answer serves both.
  static int32_t Queue(PopupRequest request);
  static void Cancel(int32_t id);  // closes it without an answer
  static void Press(int32_t id, Answer answer);
  static bool IsOpen(int32_t id);
  static const std::vector<Popup>& Open();
};
