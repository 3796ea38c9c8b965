#pragma once

#include "engine/objects/Handlers.h"
#include "engine/toolkit/Widget.h"

JSON_ENUM(ButtonState, Normal, Hover, Pressed, Disabled);

// Something to click. In each state, its picture has another color, and another sprite if one is set. It can
// be clicked while it and a collider beside it are enabled.
class Button : public Component {
 public:
  static void Describe(Type<Button>& type);

  // The button whose handlers are running.
  static Ref<Button> current;

  std::optional<Color> hover, pressed, disabledColor;  // lighter, darker or fainter when not set
  float fadeTime = 0.12f;
  std::string hoverSprite, pressedSprite, disabledSprite;
  // The same for a widget that shows a texture of its own.
  Ref<Texture> hoverSprite2D, pressedSprite2D, disabledSprite2D;
  Ref<Widget> caption;  // takes another color while the button is off
  Color disabledCaptionColor;
  bool pixelSnap = false;      // the picture takes each sprite's own size
  bool dragHighlight = false;  // looks pressed while something is dragged over it
  Handlers onClick;

  // The object that is tinted; by default, the button's own. Null tints nothing.
  Ref<Object> TweenTarget() const { return _tweenTarget; }
  void SetTweenTarget(Ref<Object> target);
  std::string NormalSprite();
  void SetNormalSprite(std::string name);  // shown at once in the normal state
  Ref<Texture> NormalSprite2D();
  void SetNormalSprite2D(Ref<Texture> texture);
  // By default, the picture's color in the layout.
  Color NormalColor();
  void SetNormalColor(Color color);

  bool IsEnabled() const;
  void SetIsEnabled(bool enabled);  // the component and the collider; also updates the look
  ButtonState State() const { return _state; }
  virtual void SetState(ButtonState state, bool instantly);

  virtual void OnHover(bool over);
  virtual void OnPress(bool down);
  virtual void OnClick();
  virtual void OnSelect(bool selected);
  virtual void OnDragOver(Ref<Object> dragged);
  virtual void OnDragOut(Ref<Object> dragged);

  void OnCreated() override;
  void OnSwitchedOn() override;
  void OnSwitchedOff() override;

 protected:
  void RunHandlers();  // with `current` set

 private:
  void LookUp();
  Color ColorOf(ButtonState state) const;
  void ShowPicture();
  void ShowCaption();

  Ref<Object> _tweenTarget;
  std::string _normalSprite, _shownSprite;
  Ref<Texture> _normalSprite2D;
  Color _normalColor;
  std::optional<Color> _captionColor;  // its own, while it shows the other one
  bool _lookedUp = false, _targetSet = false;
  ButtonState _state = ButtonState::Normal;
};
