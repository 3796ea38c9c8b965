#pragma once

#include "engine/base/Query.h"
#include "game/cellar/Listening.h"
#include "game/ui/framework/ScreenOf.h"
#include "game/ui/kit/highlights/UIHighlightWidget.h"

class HoldButtonElement;
class UIButton;

// Marks an object that the tutorial can point at.
class UIHighlight final : public Component {
 public:
  static void Describe(Type<UIHighlight>& type);
  static UIHighlight& On(Object& target, const std::string& name);  // with "", it keeps its present name

  std::string highlightName;
};

JSON_ENUM(UIHighlightArrowOrientation, Top, Bottom, Left, Right);

struct UIHighlightControllerParams {
  Ref<EventManager> eventManager;
  UIHighlightStyle style = UIHighlightStyle::Oval;
  float padding = 5;
  Vec2 size = Vec2(0);    // of the hole, if the target is not a widget
  Vec2 offset = Vec2(0);  // on the screen, if the target is in the 3D scene
  UIHighlightArrowOrientation arrowOrientation = UIHighlightArrowOrientation::Top;
  bool showArrow = true;
  bool attachToObject = true;  // follows the target
  float fadeInTime = 0.4f;
  Action<> clickCallback;      // runs once, after the target has been tapped
  bool holdToDismiss = false;  // the player must hold the target, not tap on it
  Ref<UIHighlight> highlight;  // the target
  bool showSecondaryHighlight = false;
  Ref<Object> SecondaryHighlightPosition;
  Action<> onShown;      // also when the player comes back from another screen
  Query<bool()> isOver;  // asked at that time, because the player may have done it by then
  Action<> letGo;        // runs if the target could not be tapped for a while; UIManager sets this
};

// Darkens the screen except for one object, and points at it. A tap through the hole reaches that object.
class UIHighlightController final : public ScreenOf<std::shared_ptr<UIHighlightControllerParams>> {
 public:
  static constexpr std::string_view UIKey = "highlight";
  static constexpr EventName<> HighlightButtonClickEventName{"HighlightButtonClick"};
  static void Describe(Type<UIHighlightController>& type);

  // Points at the target, and marks it with this name. Without a name, the target keeps the one that it has.
  static void PointAt(Object& target, const std::string& name, LayerIndex layer,
                      UIHighlightControllerParams params);
  void OnHighlightClicked();
  const Ref<UIHighlight>& Marker() const { return _marker; }
  bool IsTapped() const;  // it is closing, and the next screen opens

  using UIElement::OnExit;
  void OnEnter(const std::shared_ptr<UIHighlightControllerParams>& passed) override;
  void OnExit(int32_t direction) override;
  void OnFrame() override;

 private:
  using Params = UIHighlightControllerParams;

  void Listen();
  void SetupPosition(const Params& params);
  void FollowTarget(const Object& target);
  void SetupHoldToDismiss(const Params& params);
  void SetupArrows(const Params& params);
  void SetupSecondaryHighlight(const Params& params);
  bool CanBeTapped() const;
  void FireCallback();

  Ref<UIHighlightWidget> highlight;
  Ref<Object> arrowHoldTop, arrowTop, arrowBottom, arrowLeft, arrowRight, SecondaryHighlight;

  Action<> _callback, _letGo;
  Ref<UIHighlight> _marker;
  float _timeWithoutTarget = 0;
  Ref<UIButton> _button;
  Ref<HoldButtonElement> _holdButton;
  Ref<EventManager> _eventManager;
  Ref<Object> _target;  // followed in each frame
  Vec2 _offset = Vec2(0);
  Listening _heard;
};
