#include "game/ui/kit/keyboard/KeyboardFactory.h"

#include "engine/base/Tracked.h"
#include "engine/input/Input.h"

std::unique_ptr<IKeyboard> KeyboardFactory::Open(const std::string& text, const Keyboard::Options& options) {
  auto keyboard = std::make_unique<DeviceKeyboard>();
  keyboard->Open(text, options);
  return keyboard;
}

void KeyboardFactory::DeviceKeyboard::Open(const std::string& text, const Keyboard::Options& options) {
  _keyboard = Keyboard::Open(text, options);
}

Keyboard& KeyboardFactory::DeviceKeyboard::Opened() const {
  if (!_keyboard) throw EmptyReference(typeid(Keyboard));
  return *_keyboard;
}

void KeyboardFactory::EditorKeyboard::SetActive(bool active) {
  if (std::exchange(_active, active) != active) Input::SetTyping(active);
}

void KeyboardFactory::EditorKeyboard::Open(const std::string& text, const Keyboard::Options&) {
  _state = State::Typing;
  _text = text;
  SetActive(true);
}

bool KeyboardFactory::EditorKeyboard::Done() {
  if (Input::TypingCanceled()) {
    _state = State::Canceled;
  } else if (Keyboard::TypeInto(_text, false)) {
    _state = State::Confirmed;
  }
  return _state != State::Typing;
}
