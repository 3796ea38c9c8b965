#include "engine/input/Keyboard.h"

#include "engine/base/Utf8.h"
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
  _done = !active;
  Input::SetTyping(active);
}

bool Keyboard::TypeInto(std::string& text, bool multiline) {
  for (const char typed : Input::Typed()) {
    if (typed == '\b') {
      text.resize(PreviousStep(text, text.size()));
    } else if (typed == '\r' || typed == '\n') {
      if (!multiline) return true;
      text += '\n';
    } else if (typed == '\t' || (static_cast<unsigned char>(typed) >= ' ' && typed != 127)) {
      text += typed;
    }
  }
  return false;
}

void Keyboard::TakeKeys() {
  _canceled = Input::TypingCanceled();
  if (_canceled || TypeInto(_text, _options.multiline)) SetActive(false);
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
