#pragma once

#include "json/Standard.h"

// What a keyboard that is opened for a text is meant for.
enum class KeyboardKind { Default, Number, Email, Url, Name };

// The keyboard for one text, on screens that have none beside them; here the real one stands in for it. Enter
// confirms, Escape cancels. It listens from Open until it is done.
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

  // Does to a text what was typed in this frame. True when Enter has confirmed it.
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
