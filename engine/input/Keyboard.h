#pragma once

#include "json/Standard.h"

// What kind of text a keyboard is opened for.
enum class KeyboardKind { Default, Number, Email, Url, Name };

// The on-screen keyboard of a phone, opened for one text. Here, the real keyboard takes its place: Enter
// confirms, Escape cancels. It takes input from Open until it is done.
class Keyboard {
 public:
  struct Options {
    KeyboardKind kind = KeyboardKind::Default;
    bool autocorrect = false, multiline = false, secure = false, alert = false;
  };
  // Ends the one that was open before.
  static std::shared_ptr<Keyboard> Open(std::string text, const Options& options);
  ~Keyboard();

  bool Active() const { return _active; }
  void SetActive(bool active);  // false closes it, keeping the text
  const std::string& Text() const { return _text; }
  void SetText(std::string text) { _text = std::move(text); }
  bool Done() const { return _done; }
  bool WasCanceled() const { return _canceled; }

  // Whether the field that a device shows above its keyboard stays hidden. There is none here.
  static bool HideInput();
  static void SetHideInput(bool hide);

  // Applies this frame's typing to a text. True if Enter has confirmed it.
  static bool TypeInto(std::string& text, bool multiline);
  // Takes this frame's keys. The engine calls it after the input of each frame.
  static void Update();

 private:
  Keyboard() = default;
  void TakeKeys();

  std::string _text;
  Options _options;
  bool _active = true, _done = false, _canceled = false;
};
