#include "game/ui/kit/highlights/UIHighlightController.h"

#include "engine/base/Clock.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/Touch.h"
#include "engine/toolkit/TweenWait.h"
#include "engine/toolkit/Tweens.h"
#include "engine/toolkit/UIRoot.h"
#include "game/cellar/Moment.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/net/session/NetworkManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/kit/widgets/HoldButtonElement.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<UIHighlight> registeredMarker;
static const Json::Registered<UIHighlightController> registered;

void UIHighlight::Describe(Type<UIHighlight>& type) {
  type.Base<Component>();
  type.Field("highlightName", &UIHighlight::highlightName);
}

UIHighlight& UIHighlight::On(Object& target, const std::string& name) {
  const Ref<UIHighlight> there = target.Get<UIHighlight>();
  UIHighlight& marker = there ? *there : target.Add<UIHighlight>();
  if (!name.empty()) marker.highlightName = name;
  return marker;
}

void UIHighlightController::Describe(Type<UIHighlightController>& type) {
  type.Base<UIElement>();
  type.Field("highlight", &UIHighlightController::highlight);
  type.Field("arrowHoldTop", &UIHighlightController::arrowHoldTop);
  type.Field("arrowTop", &UIHighlightController::arrowTop);
  type.Field("arrowBottom", &UIHighlightController::arrowBottom);
  type.Field("arrowLeft", &UIHighlightController::arrowLeft);
  type.Field("arrowRight", &UIHighlightController::arrowRight);
  type.Field("SecondaryHighlight", &UIHighlightController::SecondaryHighlight);
  type.Operation("OnHighlightClicked", &UIHighlightController::OnHighlightClicked);
}

void UIHighlightController::PointAt(Object& target, const std::string& name, LayerIndex layer,
                                    UIHighlightControllerParams params) {
  params.eventManager = &App().GetEventManager();
  params.highlight = &UIHighlight::On(target, name);
  App().GetUIManager().MakeHighlightCurrent(layer, std::string(UIKey),
                                            std::make_shared<UIHighlightControllerParams>(std::move(params)));
}

void UIHighlightController::Listen() {
  if (!_eventManager) return;
  const auto press = [this] {
    TweenAlpha::Begin(highlight->Owner(), 0.2f, 0)
        .onFinished.AddOnce({this, &UIHighlightController::FireCallback});
  };
  _heard.On(*_eventManager, HighlightButtonClickEventName, {this, press});
}

void UIHighlightController::OnEnter(const std::shared_ptr<Params>& passed) {
  const Params& params = *passed;
  _eventManager = params.eventManager;
  _callback = params.clickCallback;
  _letGo = params.letGo;
  _marker = params.highlight;
  _timeWithoutTarget = 0;
  Listen();

  highlight->padding = params.padding;
  highlight->highlightStyle = params.style;
  _offset = params.offset;
  if (params.highlight) {
    SetupPosition(params);
    _button = params.highlight->Owner().GetInTree<UIButton>();
  }
  SetupHoldToDismiss(params);
  highlight->highlightButton->SetTweenTarget(nullptr);
  SetupArrows(params);
  SetupSecondaryHighlight(params);

  const float shown = highlight->Alpha();
  highlight->SetAlpha(0);
  if (params.highlight) TweenAlpha::Begin(highlight->Owner(), params.fadeInTime, shown);
  params.onShown();
}

void UIHighlightController::SetupPosition(const Params& params) {
  const Object& marked = params.highlight->Owner();
  // Some parts of a screen have their picture in a child. A target in the 3D scene comes with a size.
  const Ref<Widget> widget = params.size == Vec2(0) ? marked.GetInTree<Widget>() : marked.Get<Widget>();
  Object& target = widget ? widget->Owner() : params.highlight->Owner();
  if (!widget) {
    highlight->SetSize(static_cast<int32_t>(params.size.x), static_cast<int32_t>(params.size.y));
    if (params.attachToObject) _target = &target;
    return FollowTarget(target);
  }
  if (!params.attachToObject) {
    highlight->SetSize(widget->Width(), widget->Height());
    return highlight->Owner().SetLocalPosition(target.LocalPosition());
  }
  const Ref<BoxCollider> collider = target.Get<BoxCollider>();
  if (!collider) return highlight->SetAnchors(&target);
  // The area that reacts to touches may be larger than the visible one.
  const Rect seen = widget->LocalRect();
  const Vec2 low = Vec2(collider->center) - Vec2(collider->size) * 0.5f - Vec2(seen.x, seen.y);
  const Vec2 high =
      Vec2(collider->center) + Vec2(collider->size) * 0.5f - Vec2(seen.x + seen.w, seen.y + seen.h);
  const auto round = [](float value) { return static_cast<int32_t>(std::nearbyint(value)); };
  highlight->SetAnchors(&target, round(low.x), round(low.y), round(high.x), round(high.y));
}

void UIHighlightController::FollowTarget(const Object& target) {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  const Vec2 middle = Vec2(Graphics::Width(), Graphics::Height()) * 0.5f;
  const Vec2 onScreen = Vec2(camera->WorldToScreen(target.Position())) - middle - _offset;
  highlight->Owner().SetLocalPosition(Vec3(onScreen * UIRoot::PixelSize(), 0));
}

// A target that is gone, locked or off the screen would stop the player forever.
bool UIHighlightController::CanBeTapped() const {
  if (!_marker || !_marker->Owner().Active()) return false;
  if (_button && !(_button->isClickEnabled && _button->IsEnabled())) return false;
  const Rect hole = highlight->LocalRect();
  return UIRoot::VisiblePart(highlight->Owner()).Contains({hole.x + hole.w / 2, hole.y + hole.h / 2});
}

void UIHighlightController::OnFrame() {
  constexpr float patience = 1.5f;  // seconds, because screens slide in
  // A reply may still unlock the target, even if it comes late or after a refusal.
  const bool isLocked = _button && !_button->isClickEnabled;
  const bool isServerAsked = _letGo && (App().GetNetworkManager().ActiveConnectionCount() > 0 ||
                                        (isLocked && Moment::IsAnswerDue()));
  const bool isPatient = IsTapped() || isServerAsked || CanBeTapped();
  _timeWithoutTarget = isPatient ? 0 : _timeWithoutTarget + Clock::FrameTime();
  if (_letGo && _timeWithoutTarget > patience) {
    std::exchange(_letGo, nullptr)();
    return Close();  // nothing else does if the target's screen has gone, too
  }
  if (_target) FollowTarget(*_target);
}

// Passes a press on the hole on to the target.
void UIHighlightController::SetupHoldToDismiss(const Params& params) {
  if (!params.holdToDismiss) return;
  _holdButton = params.highlight ? params.highlight->Owner().GetInTree<HoldButtonElement>() : nullptr;
  highlight->highlightButton->onClick.Clear();
  if (!_holdButton) return;
  const auto press = [this](bool down) {
    return Action<>(this, [this, down] {
      if (_holdButton) _holdButton->OnPress(down);
    });
  };
  highlight->highlightHoldButton = &highlight->highlightButton->Owner().Add<HoldButtonElement>();
  highlight->highlightHoldButton->RegisterHoldCallback(0, press(true), press(false), press(false));
}

void UIHighlightController::SetupArrows(const Params& params) {
  using enum UIHighlightArrowOrientation;
  const auto shows = [&](UIHighlightArrowOrientation orientation) {
    return params.showArrow && params.arrowOrientation == orientation;
  };
  arrowHoldTop->SetActive(shows(Top) && _holdButton);
  arrowTop->SetActive(shows(Top) && !_holdButton);
  arrowBottom->SetActive(shows(Bottom));
  arrowLeft->SetActive(shows(Left));
  arrowRight->SetActive(shows(Right));
  if (!params.showArrow) return;
  const std::vector<Ref<Object>> arrows = {arrowHoldTop, arrowTop, arrowBottom, arrowLeft, arrowRight};
  for (const Ref<Object>& arrow : arrows) TweenAlpha::Begin(*arrow, 0, 0);
  const Action<> fadeIn(this, [arrows] {
    for (const Ref<Object>& arrow : arrows) {
      if (arrow) TweenAlpha::Begin(*arrow, 0.22f, 1);
    }
  });
  TweenWait::Begin(Owner(), 0.14f).onFinished.AddOnce(fadeIn);
}

void UIHighlightController::SetupSecondaryHighlight(const Params& params) {
  SecondaryHighlight->SetActive(params.showSecondaryHighlight);
  if (params.showSecondaryHighlight && params.SecondaryHighlightPosition)
    SecondaryHighlight->SetPosition(params.SecondaryHighlightPosition->Position());
}

// --- the tap through the hole

bool UIHighlightController::IsTapped() const {
  return !highlight->highlightButton->isClickEnabled;
}

void UIHighlightController::OnHighlightClicked() {
  if (_button && !_button->isClickEnabled) return;
  highlight->highlightButton->isClickEnabled = false;
  if (_eventManager) _eventManager->QueueEvent(HighlightButtonClickEventName);
}

// The tap may close this overlay.
void UIHighlightController::FireCallback() {
  const Action<> callback = std::exchange(_callback, nullptr);
  if (const Ref<UIButton> button = std::exchange(_button, nullptr)) {
    button->Owner().Send(TouchMessage::Click);
  } else if (_target) {
    _target->Send(TouchMessage::Click);
  }
  callback();
}

void UIHighlightController::OnExit(int32_t) {
  if (_holdButton) {
    // The finger is still down. From now on it holds the target itself.
    const std::vector<Touch*> touches = Touch::Active();
    Touch& touch = touches.empty() ? Touch::Mouse() : *touches.front();
    touch.pressed = touch.dragged = touch.last = touch.current = &_holdButton->Owner();
    Touch::SetNow(touch);
  }
  _heard.End();
  _eventManager = nullptr;
  _holdButton = nullptr;
  _callback = nullptr;
  _letGo = nullptr;
  _marker = nullptr;
  _button = nullptr;
  _target = nullptr;
}
