#pragma once

#include "engine/base/Query.h"
#include "game/cellar/Listening.h"
#include "game/ui/framework/ScreenOf.h"
#include "game/ui/kit/highlights/UIHighlightWidget.h"

class HoldButtonElement;
class UIButton;

// Marks what the tutorial can point at.
class UIHighlight final : public Component {
 public:
  static void Describe(Type<UIHighlight>& type);
  static UIHighlight& On(Object& target, const std::string& name);  // with "" it keeps the name that it has

  std::string highlightName;
};

JSON_ENUM(UIHighlightArrowOrientation, Top, Bottom, Left, Right);

struct UIHighlightControllerParams {
  Ref<EventManager> eventManager;
  UIHighlightStyle style = UIHighlightStyle::Oval;
  float padding = 5;
  Vec2 size = Vec2(0);    // of the hole, when the target is no widget
  Vec2 offset = Vec2(0);  // on the screen, over something of the 3D scene
  UIHighlightArrowOrientation arrowOrientation = UIHighlightArrowOrientation::Top;
  bool showArrow = true;
  bool attachToObject = true;  // follows the target
  float fadeInTime = 0.4f;
  Action<> clickCallback;      // once, after the target got its tap
  bool holdToDismiss = false;  // the target is held, not tapped
  Ref<UIHighlight> highlight;  // the target
  bool showSecondaryHighlight = false;
  Ref<Object> SecondaryHighlightPosition;
  Action<> onShown;      // also when the player comes back from another screen
  Query<bool()> isOver;  // asked then: what it points at may have been done meanwhile
  Action<> letGo;        // when the target has not been there to be tapped for a while; set by who closes it
};

// Darkens the screen but for one thing, and points at it. A tap through the hole reaches what lies below.
class UIHighlightController final : public ScreenOf<std::shared_ptr<UIHighlightControllerParams>> {
 public:
  static constexpr std::string_view UIKey = "highlight";
  static constexpr EventName<> HighlightButtonClickEventName{"HighlightButtonClick"};
  static void Describe(Type<UIHighlightController>& type);

  // Marks the target by that name, unless it has a mark and no name is given, and points at it.
  static void PointAt(Object& target, const std::string& name, LayerIndex layer,
                      UIHighlightControllerParams params);
  void OnHighlightClicked();
  const Ref<UIHighlight>& Marker() const { return _marker; }
  bool IsTapped() const;  // it goes, and what it has pointed at comes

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
