#include "engine/input/Keyboard.h"

#include "engine/input/Input.h"

namespace {

std::weak_ptr<Keyboard> open;
bool hideInput = false;

}  // namespace

std::shared_ptr<Keyboard> Keyboard::Open(std::string text, const Options& options) {
  if (const std::shared_ptr<Keyboard> before = open.lock()) before->SetActive(false);
  std::shared_ptr<Keyboard> keyboard(new Keyboard);
  keyboard->_text = std::move(text);
  keyboard->_options = options;
  open = keyboard;
  Input::SetTyping(true);
  return keyboard;
}

Keyboard::~Keyboard() {
  SetActive(false);
}

void Keyboard::SetActive(bool active) {
  if (_active == active) return;
  _active = active;
  if (!active) _done = true;
  Input::SetTyping(active);
}

void Keyboard::TakeKeys() {
  if (Input::WentDown(Key::Escape)) {
    _canceled = true;
    return SetActive(false);
  }
  for (const char typed : Input::Typed()) {
    if (typed == '\b') {
      while (!_text.empty() && (_text.back() & 0xC0) == 0x80) _text.pop_back();
      if (!_text.empty()) _text.pop_back();
    } else if (typed == '\r' || typed == '\n') {
      if (!_options.multiline) return SetActive(false);
      _text += '\n';
    } else if (static_cast<unsigned char>(typed) >= ' ') {
      _text += typed;
    }
  }
}

void Keyboard::Update() {
  const std::shared_ptr<Keyboard> keyboard = open.lock();
  if (keyboard && keyboard->_active) keyboard->TakeKeys();
}

bool Keyboard::HideInput() {
  return hideInput;
}
void Keyboard::SetHideInput(bool hide) {
  hideInput = hide;
}
