#pragma once

#include "engine/input/Keyboard.h"

// A way to type a short text.
class IKeyboard {
 public:
  virtual ~IKeyboard() = default;

  virtual bool Active() const = 0;
  virtual void SetActive(bool active) = 0;
  virtual void Open(const std::string& text, const Keyboard::Options& options) = 0;
  virtual bool HideInput() const = 0;  // the field that a device shows above its keys
  virtual void SetHideInput(bool hide) = 0;
  virtual std::string Text() const = 0;
  virtual void SetText(std::string text) = 0;
  virtual bool Done() = 0;  // called once per frame
  virtual bool WasCanceled() const = 0;
};

class KeyboardFactory {
 public:
  // The device's own keyboard.
  class DeviceKeyboard final : public IKeyboard {
   public:
    bool Active() const override { return _keyboard && _keyboard->Active(); }
    void SetActive(bool active) override { Opened().SetActive(active); }
    void Open(const std::string& text, const Keyboard::Options& options) override;
    bool HideInput() const override { return Keyboard::HideInput(); }
    void SetHideInput(bool hide) override { Keyboard::SetHideInput(hide); }
    std::string Text() const override { return Opened().Text(); }
    void SetText(std::string text) override { Opened().SetText(std::move(text)); }
    bool Done() override { return Opened().Done(); }
    bool WasCanceled() const override { return Opened().WasCanceled(); }

   private:
    Keyboard& Opened() const;

    std::shared_ptr<Keyboard> _keyboard;
  };

  // For tools. Done also reads the keys of the frame.
  class EditorKeyboard final : public IKeyboard {
   public:
    ~EditorKeyboard() override { SetActive(false); }

    bool Active() const override { return _active; }
    void SetActive(bool active) override;
    void Open(const std::string& text, const Keyboard::Options& options) override;
    bool HideInput() const override { return _hideInput; }
    void SetHideInput(bool hide) override { _hideInput = hide; }
    std::string Text() const override { return _text; }
    void SetText(std::string text) override { _text = std::move(text); }
    bool Done() override;
    bool WasCanceled() const override { return _state == State::Canceled; }

   private:
    enum class State { Typing, Confirmed, Canceled };

    State _state = State::Typing;
    bool _active = false, _hideInput = false;
    std::string _text;
  };

  static std::unique_ptr<IKeyboard> Open(const std::string& text, const Keyboard::Options& options = {});
};
