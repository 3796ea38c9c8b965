#pragma once

#include "engine/base/Action.h"

class PopupManager;

// A pop-up that the application itself asks for. All texts are ready to show.
struct PopupRequest {
  static constexpr int32_t Normal = 10, Alert = 25, Notification = 100, Error = 200, Important = 99999;
  static constexpr int32_t ConfirmationLayer = 151, ErrorLayer = 206;

  std::string title;
  std::string body;
  std::string okButton;
  std::string cancelButton = {};  // a second button, when it has a text
  Action<> onOk = {};             // after the pop-up has closed, as are the two below
  Action<> onCancel = {};
  Action<> onClosed = {};  // in whatever way
  bool xButton = true;
  int32_t importance = Normal;
  int32_t layer = ConfirmationLayer;
};

// The one way by which the application tells the player of what no feature handles: a lost connection, a
// gate, a full disk. Each pop-up has its way out.
class SystemPopups {
 public:
  enum class Answer { Ok, Cancel, Close };
  struct Popup {
    int32_t id;
    PopupRequest request;
    std::string guid;  // of what the player sees
  };

  // Where they appear, those too that wait already.
  static void ShowOn(PopupManager& manager);
  // Gives the id. What is on the screen already is not shown a second time.
  static int32_t Queue(PopupRequest request);
  static void Cancel(int32_t id);  // closes it without an answer
  static bool IsOpen(int32_t id);
  static const std::vector<Popup>& Open();
  static void Press(int32_t id, Answer answer);
  static void Clear();  // when the screens go: nobody answers any more
};
