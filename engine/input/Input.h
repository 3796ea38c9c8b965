#pragma once

#include "engine/base/Math.h"

enum class Key : uint8_t {
  // clang-format off
  Escape, Enter, Backspace, Tab, Space, Delete, Left, Right, Up, Down, Home, End, PageUp, PageDown,
  LeftShift, RightShift, LeftControl, RightControl, LeftAlt, RightAlt,
  F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
  Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
  A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
  Count,
  // clang-format on
};

enum class PadButton : uint8_t {
  A,
  B,
  X,
  Y,
  Back,
  Start,
  LeftBumper,
  RightBumper,
  Up,
  Down,
  Left,
  Right,
  Count
};
enum class PadAxis : uint8_t { LeftX, LeftY, RightX, RightY, LeftTrigger, RightTrigger, Count };  // up is 1

// The kind of device that the player has used last.
enum class ControlScheme { Mouse, Touch, Controller };

// A finger on the screen. The mouse has the number of its button: -1 left, -2 right, -3 middle.
struct Finger {
  static constexpr int32_t Mouse = -1;
  static constexpr int32_t Pad = -4;  // a gamepad's press on the selected object

  int32_t id = 0;
  Vec2 position;  // in pixels from the bottom left corner
  Vec2 movement;  // in this frame
  bool began = false;
  bool ended = false;  // listed for one last frame
};

// Something that a person did, or a test or a bot in place of one.
struct InputEvent {
  enum class Kind {
    FingerDown,
    FingerMove,
    FingerUp,
    MouseMove,
    KeyDown,
    KeyUp,
    Text,
    Wheel,
    PadDown,
    PadUp,
    PadAxis
  };
  Kind kind;
  int32_t id = 0;  // of a finger, or a Key, PadButton or PadAxis
  Vec2 position;
  float amount = 0;
  std::string text;
};

// Keys, fingers, the mouse and a gamepad as they are in this frame.
class Input {
 public:
  static bool Held(Key key);
  static bool WentDown(Key key);
  static bool WentUp(Key key);
  static bool Struck(Key key);  // went down, or repeats while it is held
  // What was typed in this frame, as UTF-8, with 8 for backspace and 13 for enter.
  static const std::string& Typed();

  static const std::vector<Finger>& Fingers();  // on a touch screen
  static const std::vector<Finger>& MouseButtons();
  static Vec2 MousePosition();
  static float Wheel();  // up is above 0

  static bool Held(PadButton button);
  static bool WentDown(PadButton button);
  static float Axis(PadAxis axis);

  static ControlScheme Scheme();

  // Acts for a person. Events take effect in the next frame, in order. If a finger or a key goes down and up
  // at once, the release waits for the frame after that.
  static void Add(InputEvent event);
  static void Tap(Vec2 position, int32_t finger = Finger::Mouse);
  static void Press(Key key);
  static void Type(const std::string& text);

  // Whether the game wants typed text. On-screen keyboards are shown only then.
  static void SetTyping(bool typing);
  // The system shows a word that is still being composed below this pixel.
  static void SetTypingPlace(Vec2 pixel);
  // While typing, Escape and B on a gamepad set this. They do not count as going down, so no screen closes.
  static bool TypingCanceled();

  // For links that open the program or are dropped on its window. A link waits until it is taken.
  static void AddLink(std::string url);
  static std::optional<std::string> TakeLink();
  // F11 and Alt+Enter change this preference, and the next start reads it.
  static constexpr const char* FullScreenPreference = "FullScreen";
  // While the window is minimized, the world is paused.
  static bool IsMinimized();
  // Returns when it is restored, or closed.
  static void WaitWhileMinimized();

  static std::string Clipboard();
  static void SetClipboard(const std::string& text);

  // Takes the events since the last frame. In each frame, the engine calls this before all other input.
  static void Update();
  static void Reset();
};
