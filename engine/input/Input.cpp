#include "engine/input/Input.h"

#include <SDL.h>

#include <deque>

#include "engine/base/Utf8.h"
#include "engine/device/Preferences.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/World.h"

namespace {

using Kind = InputEvent::Kind;

// The position of a mouse that has left the window, so that nothing stays highlighted.
constexpr Vec2 Outside(-1);

// A key or a button, with what it did in this frame.
struct Switch {
  bool held = false, wentDown = false, wentUp = false, repeated = false;
};

std::deque<InputEvent> waiting;
std::array<Switch, static_cast<size_t>(Key::Count)> keys;
std::array<Switch, static_cast<size_t>(PadButton::Count)> padButtons;
std::array<float, static_cast<size_t>(PadAxis::Count)> axes;
std::vector<Finger> fingers, mouseButtons;
Vec2 mouse = Outside;
float wheel = 0;
std::string typed;
ControlScheme scheme = ControlScheme::Mouse;
bool typingWanted = false, typingInFrame = false;
std::deque<std::string> links;
bool minimized = false;
std::string ownClipboard;  // where the system has none

// --- from the system

Vec2 FromWindow(uint32_t windowId, float x, float y) {
  int width = 0, height = 0;
  if (SDL_Window* window = SDL_GetWindowFromID(windowId)) SDL_GetWindowSize(window, &width, &height);
  if (width == 0 || height == 0) return {x, static_cast<float>(Graphics::Height()) - y};
  const Vec2 part(x / static_cast<float>(width), y / static_cast<float>(height));
  return {part.x * static_cast<float>(Graphics::Width()),
          (1 - part.y) * static_cast<float>(Graphics::Height())};
}

std::optional<Key> KeyOf(const SDL_Keysym& key) {
  const auto after = [](Key first, int steps) { return static_cast<Key>(static_cast<int>(first) + steps); };
  const SDL_Keycode code = key.sym;
  if (code >= SDLK_a && code <= SDLK_z) return after(Key::A, code - SDLK_a);
  if (code >= SDLK_0 && code <= SDLK_9) return after(Key::Digit0, code - SDLK_0);
  if (code >= SDLK_F1 && code <= SDLK_F12) return after(Key::F1, code - SDLK_F1);
  static const std::unordered_map<SDL_Keycode, Key> others = {
      {SDLK_ESCAPE, Key::Escape},
      {SDLK_AC_BACK, Key::Escape},
      {SDLK_RETURN, Key::Enter},
      {SDLK_KP_ENTER, Key::Enter},
      {SDLK_BACKSPACE, Key::Backspace},
      {SDLK_TAB, Key::Tab},
      {SDLK_SPACE, Key::Space},
      {SDLK_DELETE, Key::Delete},
      {SDLK_LEFT, Key::Left},
      {SDLK_RIGHT, Key::Right},
      {SDLK_UP, Key::Up},
      {SDLK_DOWN, Key::Down},
      {SDLK_HOME, Key::Home},
      {SDLK_END, Key::End},
      {SDLK_PAGEUP, Key::PageUp},
      {SDLK_PAGEDOWN, Key::PageDown},
      {SDLK_LSHIFT, Key::LeftShift},
      {SDLK_RSHIFT, Key::RightShift},
      {SDLK_LCTRL, Key::LeftControl},
      {SDLK_RCTRL, Key::RightControl},
      {SDLK_LALT, Key::LeftAlt},
      {SDLK_RALT, Key::RightAlt},
  };
  const auto found = others.find(code);
  if (found != others.end()) return found->second;
  // On keyboards for other scripts, a key counts as the one at the same place on a Latin keyboard.
  const bool isLatin = code <= 127 || (code & SDLK_SCANCODE_MASK);
  if (isLatin || key.scancode < SDL_SCANCODE_A || key.scancode > SDL_SCANCODE_Z) return std::nullopt;
  return after(Key::A, key.scancode - SDL_SCANCODE_A);
}

// With Ctrl, keyboards for non-Latin scripts still write the letter of the key.
bool IsOfShortcut(const SDL_TextInputEvent& text, const SDL_Keysym& lastKey) {
  return (lastKey.mod & KMOD_CTRL) && !(lastKey.mod & KMOD_ALT) &&
         DecodeUtf8(text.text) == std::u32string(1, static_cast<char32_t>(lastKey.sym));
}

std::optional<PadButton> PadButtonOf(uint8_t button) {
  switch (button) {
    case SDL_CONTROLLER_BUTTON_A:
      return PadButton::A;
    case SDL_CONTROLLER_BUTTON_B:
      return PadButton::B;
    case SDL_CONTROLLER_BUTTON_X:
      return PadButton::X;
    case SDL_CONTROLLER_BUTTON_Y:
      return PadButton::Y;
    case SDL_CONTROLLER_BUTTON_BACK:
      return PadButton::Back;
    case SDL_CONTROLLER_BUTTON_START:
      return PadButton::Start;
    case SDL_CONTROLLER_BUTTON_LEFTSHOULDER:
      return PadButton::LeftBumper;
    case SDL_CONTROLLER_BUTTON_RIGHTSHOULDER:
      return PadButton::RightBumper;
    case SDL_CONTROLLER_BUTTON_DPAD_UP:
      return PadButton::Up;
    case SDL_CONTROLLER_BUTTON_DPAD_DOWN:
      return PadButton::Down;
    case SDL_CONTROLLER_BUTTON_DPAD_LEFT:
      return PadButton::Left;
    case SDL_CONTROLLER_BUTTON_DPAD_RIGHT:
      return PadButton::Right;
    default:
      return std::nullopt;
  }
}

std::optional<int32_t> MouseButtonOf(uint8_t button) {
  if (button == SDL_BUTTON_LEFT) return -1;
  if (button == SDL_BUTTON_RIGHT) return -2;
  if (button == SDL_BUTTON_MIDDLE) return -3;
  return std::nullopt;
}

// Called repeatedly for a key that is held.
void Strike(Key key) {
  Input::Add({Kind::KeyDown, static_cast<int32_t>(key)});
  if (key == Key::Backspace) Input::Type("\b");
  if (key == Key::Enter) Input::Type("\r");
}

// Looks for a change, because a restored window need not have been minimized. Losing the focus does
// not pause, because the window is still visible.
void SetMinimized(bool now) {
  if (std::exchange(minimized, now) != now) World::SetPaused(now);
}

void Take(const SDL_WindowEvent& event) {
  switch (event.event) {
    case SDL_WINDOWEVENT_FOCUS_LOST:
    case SDL_WINDOWEVENT_MINIMIZED:
      // A button's release would go unnoticed now, so it is released here, outside of anything to click.
      for (const Finger& held : mouseButtons) Input::Add({Kind::FingerUp, held.id, Outside});
      if (event.event == SDL_WINDOWEVENT_MINIMIZED) SetMinimized(true);
      return;
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED:
      // Right after minimizing a window, some desktops report once more that it is maximized.
      return SetMinimized(SDL_GetWindowFlags(SDL_GetWindowFromID(event.windowID)) & SDL_WINDOW_HIDDEN);
    case SDL_WINDOWEVENT_SHOWN:
      return SetMinimized(false);
    case SDL_WINDOWEVENT_LEAVE:
      return Input::Add({Kind::MouseMove, 0, Outside});
    default:
      return;
  }
}

bool IsForFullScreen(const SDL_Keysym& key) {
  return key.sym == SDLK_F11 || (key.sym == SDLK_RETURN && (key.mod & KMOD_ALT));
}

void SwitchFullScreen(SDL_Window* window) {
  const bool isFull = SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN_DESKTOP;
  if (SDL_SetWindowFullscreen(window, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP) == 0)
    Preferences::SetInt(Input::FullScreenPreference, isFull ? 0 : 1);
}

void Take(const SDL_DropEvent& event) {
  const std::unique_ptr<char, decltype(&SDL_free)> text(event.file, &SDL_free);
  if (text && std::strstr(text.get(), "://")) Input::AddLink(text.get());
}

void Take(const SDL_Event& event) {
  static SDL_Keysym lastKey{};
  switch (event.type) {
    case SDL_QUIT:
      return World::Quit();
    case SDL_KEYDOWN:
    case SDL_KEYUP: {
      if (IsForFullScreen(event.key.keysym)) {
        if (event.type == SDL_KEYDOWN && !event.key.repeat)
          SwitchFullScreen(SDL_GetWindowFromID(event.key.windowID));
        return;
      }
      lastKey = event.key.keysym;
      const std::optional<Key> key = KeyOf(event.key.keysym);
      if (!key) return;
      if (event.type == SDL_KEYUP) return Input::Add({Kind::KeyUp, static_cast<int32_t>(*key)});
      return Strike(*key);
    }
    case SDL_WINDOWEVENT:
      return Take(event.window);
    case SDL_DROPFILE:
    case SDL_DROPTEXT:
      return Take(event.drop);
    case SDL_TEXTINPUT:
      if (IsOfShortcut(event.text, lastKey)) return;
      return Input::Add({Kind::Text, 0, {}, 0, event.text.text});
    case SDL_MOUSEMOTION:
      if (event.motion.which == SDL_TOUCH_MOUSEID) return;
      return Input::Add({Kind::MouseMove, 0,
                         FromWindow(event.motion.windowID, static_cast<float>(event.motion.x),
                                    static_cast<float>(event.motion.y))});
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      if (event.button.which == SDL_TOUCH_MOUSEID) return;
      if (const std::optional<int32_t> button = MouseButtonOf(event.button.button)) {
        Input::Add({event.type == SDL_MOUSEBUTTONDOWN ? Kind::FingerDown : Kind::FingerUp, *button,
                    FromWindow(event.button.windowID, static_cast<float>(event.button.x),
                               static_cast<float>(event.button.y))});
      }
      return;
    case SDL_MOUSEWHEEL:
      return Input::Add({Kind::Wheel, 0, {}, event.wheel.preciseY});
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: {
      const Vec2 position(event.tfinger.x * static_cast<float>(Graphics::Width()),
                          (1 - event.tfinger.y) * static_cast<float>(Graphics::Height()));
      const Kind kind = event.type == SDL_FINGERDOWN ? Kind::FingerDown
                        : event.type == SDL_FINGERUP ? Kind::FingerUp
                                                     : Kind::FingerMove;
      return Input::Add({kind, static_cast<int32_t>(event.tfinger.fingerId & 0x7fffffff), position});
    }
    case SDL_CONTROLLERDEVICEADDED:
      SDL_GameControllerOpen(event.cdevice.which);
      return;
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
      if (const std::optional<PadButton> button = PadButtonOf(event.cbutton.button)) {
        Input::Add({event.type == SDL_CONTROLLERBUTTONDOWN ? Kind::PadDown : Kind::PadUp,
                    static_cast<int32_t>(*button)});
      }
      return;
    case SDL_CONTROLLERAXISMOTION: {
      const bool vertical =
          event.caxis.axis == SDL_CONTROLLER_AXIS_LEFTY || event.caxis.axis == SDL_CONTROLLER_AXIS_RIGHTY;
      const float amount = static_cast<float>(event.caxis.value) / 32767.0f;
      return Input::Add({Kind::PadAxis, event.caxis.axis, {}, vertical ? -amount : amount});
    }
    default:
      return;
  }
}

// --- from events to this frame's state

// False if the event has to wait, because this was already pressed or released in this frame.
template <class T>
bool Turn(T& switches, int32_t id, bool down) {
  Switch& one = switches.at(id);
  if (one.held == down) {
    one.repeated = down;
    return true;
  }
  if (one.wentDown || one.wentUp) return false;
  one.held = down;
  (down ? one.wentDown : one.wentUp) = true;
  return true;
}

bool TakeFinger(const InputEvent& event) {
  const bool isMouse = event.id < 0;
  std::vector<Finger>& all = isMouse ? mouseButtons : fingers;
  const auto finger = std::ranges::find(all, event.id, &Finger::id);
  scheme = isMouse ? ControlScheme::Mouse : ControlScheme::Touch;
  if (isMouse) mouse = event.position;
  if (event.kind == Kind::FingerDown) {
    if (finger != all.end()) return !finger->ended;
    all.push_back({event.id, event.position, Vec2(0), true});
    return true;
  }
  if (finger == all.end()) return true;
  if (finger->began) return false;
  if (event.position != Outside) finger->movement += event.position - finger->position;
  finger->position = event.position;
  if (event.kind == Kind::FingerUp) finger->ended = true;
  return true;
}

bool OnlyWrites(int32_t id) {
  const auto key = static_cast<Key>(id);
  const bool isShortcut = Input::Held(Key::LeftControl) || Input::Held(Key::RightControl);
  return !isShortcut &&
         (key >= Key::Digit0 || key == Key::Space || key == Key::Enter || key == Key::Backspace);
}

// Letter keys need not wait for the next frame, however fast they come, because the typed text keeps their
// order. All other keys act before the letters of a frame, so after a letter they wait. They are not released
// in a frame in which a key went down, because they may be held for that one.
bool TakeKey(int32_t id, bool down) {
  if (OnlyWrites(id)) {
    Switch& key = keys.at(id);
    (!down ? key.wentUp : key.held ? key.repeated : key.wentDown) = true;
    key.held = down;
    return true;
  }
  return (down ? typed.empty() : std::ranges::none_of(keys, &Switch::wentDown)) && Turn(keys, id, down);
}

// All text of a frame goes to the field that is selected at its end. Enter, Tab and clicks may select another
// one. So whatever is typed after Enter or Tab must wait, and so must a click after text.
bool IsForNextField(const InputEvent& event) {
  const bool afterTab = Input::Struck(Key::Tab), afterEnter = typed.ends_with('\r');
  if (event.kind == Kind::KeyDown) return afterTab && event.id != static_cast<int32_t>(Key::Tab);
  if (event.kind == Kind::Text) return afterTab || (afterEnter && event.text != "\r");
  return event.kind == Kind::FingerDown && !typed.empty();
}

bool TakeNow(const InputEvent& event) {
  if (IsForNextField(event)) return false;
  switch (event.kind) {
    case Kind::FingerDown:
    case Kind::FingerMove:
    case Kind::FingerUp:
      return TakeFinger(event);
    case Kind::MouseMove:
      // Otherwise, a click and a movement within one frame would become a drag.
      if (std::ranges::any_of(mouseButtons, [](const Finger& one) { return one.began || one.ended; }))
        return false;
      if (event.position == Outside && !mouseButtons.empty()) return true;  // a button is still held
      for (Finger& button : mouseButtons) {
        button.movement += event.position - button.position;
        button.position = event.position;
      }
      mouse = event.position;
      scheme = ControlScheme::Mouse;
      return true;
    case Kind::KeyDown:
    case Kind::KeyUp:
      return TakeKey(event.id, event.kind == Kind::KeyDown);
    case Kind::Text:
      typed += event.text;
      return true;
    case Kind::Wheel:
      wheel += event.amount;
      return true;
    case Kind::PadDown:
      scheme = ControlScheme::Controller;
      return Turn(padButtons, event.id, true);
    case Kind::PadUp:
      return Turn(padButtons, event.id, false);
    case Kind::PadAxis:
      if (std::abs(event.amount) > 0.5f) scheme = ControlScheme::Controller;
      axes.at(event.id) = std::clamp(event.amount, -1.0f, 1.0f);
      return true;
  }
  return true;
}

template <class T>
void ForgetFrame(T& switches) {
  for (Switch& one : switches) one.wentDown = one.wentUp = one.repeated = false;
}

void ForgetFrame(std::vector<Finger>& all) {
  std::erase_if(all, [](const Finger& finger) { return finger.ended; });
  for (Finger& finger : all) {
    finger.began = false;
    finger.movement = Vec2(0);
  }
}

bool BackWentDown() {
  return keys[static_cast<size_t>(Key::Escape)].wentDown || Input::WentDown(PadButton::B);
}

}  // namespace

void Input::Update() {
  ForgetFrame(keys);
  ForgetFrame(padButtons);
  ForgetFrame(fingers);
  ForgetFrame(mouseButtons);
  wheel = 0;
  typed.clear();
  typingInFrame = typingWanted;

  if (SDL_WasInit(SDL_INIT_VIDEO)) {
    static const bool pads = SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) == 0;
    (void)pads;
    SDL_Event event;
    // Takes all events. Polling for single ones would stop at a mark that an earlier wait may have left.
    SDL_PumpEvents();
    while (SDL_PeepEvents(&event, 1, SDL_GETEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) > 0) Take(event);
  }
  while (!waiting.empty()) {
    const InputEvent event = waiting.front();
    if (!TakeNow(event)) break;
    waiting.pop_front();
  }
}

void Input::Add(InputEvent event) {
  waiting.push_back(std::move(event));
}

void Input::Tap(Vec2 position, int32_t finger) {
  Add({Kind::FingerDown, finger, position});
  Add({Kind::FingerUp, finger, position});
}

void Input::Press(Key key) {
  Strike(key);
  Add({Kind::KeyUp, static_cast<int32_t>(key)});
}

void Input::Type(const std::string& text) {
  Add({Kind::Text, 0, {}, 0, text});
}

void Input::SetTyping(bool typing) {
  typingWanted = typing;
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
  if (!typing) SDL_StopTextInput();
  // With a real keyboard, text input is always on. If it started only with a field, people who compose
  // letters would lose the first one.
  if (SDL_HasScreenKeyboardSupport() ? typing : !SDL_IsTextInputActive()) SDL_StartTextInput();
}

void Input::SetTypingPlace(Vec2 pixel) {
  static Vec2 before(0);
  SDL_Window* window = SDL_GetKeyboardFocus();
  if (!window || std::exchange(before, pixel) == pixel) return;
  int width = 0, height = 0;
  SDL_GetWindowSize(window, &width, &height);
  const Vec2 part =
      pixel / Vec2(static_cast<float>(Graphics::Width()), static_cast<float>(Graphics::Height()));
  const SDL_Rect place{RoundToInt(part.x * static_cast<float>(width)),
                       RoundToInt((1 - part.y) * static_cast<float>(height)), 1, 1};
  SDL_SetTextInputRect(&place);
}

bool Input::TypingCanceled() {
  return typingInFrame && BackWentDown();
}

void Input::AddLink(std::string url) {
  links.push_back(std::move(url));
}

std::optional<std::string> Input::TakeLink() {
  if (links.empty()) return std::nullopt;
  std::string first = std::move(links.front());
  links.pop_front();
  return first;
}

bool Input::IsMinimized() {
  return minimized;
}

void Input::WaitWhileMinimized() {
  SDL_Event event;
  while (minimized && !World::Quitting() && SDL_WaitEvent(&event)) Take(event);
}

std::string Input::Clipboard() {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return ownClipboard;
  const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), &SDL_free);
  return text ? text.get() : "";
}

void Input::SetClipboard(const std::string& text) {
  if (SDL_WasInit(SDL_INIT_VIDEO)) {
    SDL_SetClipboardText(text.c_str());
  } else {
    ownClipboard = text;
  }
}

bool Input::Held(Key key) {
  return keys.at(static_cast<size_t>(key)).held;
}
bool Input::WentDown(Key key) {
  if (key == Key::Escape) return !typingInFrame && BackWentDown();
  return keys.at(static_cast<size_t>(key)).wentDown;
}
bool Input::Struck(Key key) {
  return WentDown(key) || keys.at(static_cast<size_t>(key)).repeated;
}
bool Input::WentUp(Key key) {
  return keys.at(static_cast<size_t>(key)).wentUp;
}
const std::string& Input::Typed() {
  return typed;
}
const std::vector<Finger>& Input::Fingers() {
  return fingers;
}
const std::vector<Finger>& Input::MouseButtons() {
  return mouseButtons;
}
Vec2 Input::MousePosition() {
  return mouse;
}
float Input::Wheel() {
  return wheel;
}
bool Input::Held(PadButton button) {
  return padButtons.at(static_cast<size_t>(button)).held;
}
bool Input::WentDown(PadButton button) {
  return padButtons.at(static_cast<size_t>(button)).wentDown;
}
float Input::Axis(PadAxis axis) {
  return axes.at(static_cast<size_t>(axis));
}
ControlScheme Input::Scheme() {
  return scheme;
}

void Input::Reset() {
  waiting.clear();
  links.clear();
  minimized = false;
  keys = {};
  padButtons = {};
  axes = {};
  fingers.clear();
  mouseButtons.clear();
  mouse = Outside;
  wheel = 0;
  typed.clear();
  scheme = ControlScheme::Mouse;
  typingWanted = typingInFrame = false;
}
