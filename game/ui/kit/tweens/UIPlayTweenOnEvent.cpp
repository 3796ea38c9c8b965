#include "game/ui/kit/tweens/UIPlayTweenOnEvent.h"

#include "game/common/OstrelApp.h"

static const Json::Registered<UIPlayTweenOnEvent> registered;

void UIPlayTweenOnEvent::TweenEventGroup::Describe(Type<TweenEventGroup>& type) {
  type.Field("eventName", &TweenEventGroup::eventName);
  type.Field("tweenGroup", &TweenEventGroup::tweenGroup);
  type.Field("forward", &TweenEventGroup::forward);
  type.Field("playDirection", &TweenEventGroup::playDirection);
  type.Field("resetOnPlay", &TweenEventGroup::resetOnPlay);
  type.Field("resetIfDisabled", &TweenEventGroup::resetIfDisabled);
  type.Field("ifDisabledOnPlay", &TweenEventGroup::ifDisabledOnPlay);
  type.Field("disableWhenFinished", &TweenEventGroup::disableWhenFinished);
  type.Field("includeChildren", &TweenEventGroup::includeChildren);
  type.Field("onFinished", &TweenEventGroup::onFinished);
}

void UIPlayTweenOnEvent::Describe(Type<UIPlayTweenOnEvent>& type) {
  type.Base<Component>();
  type.Field("eventTweenGroups", &UIPlayTweenOnEvent::eventTweenGroups);
  type.Field("tweenTarget", &UIPlayTweenOnEvent::tweenTarget);
}

void UIPlayTweenOnEvent::OnFirstFrame() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  for (size_t i = 0; i < eventTweenGroups.size(); ++i) {
    const auto play = [this, i] { Play(eventTweenGroups[i].forward, i); };
    _heard.OnAny(app->GetEventManager(), {eventTweenGroups[i].eventName}, {this, play});
  }
}

void UIPlayTweenOnEvent::Play(bool forward, size_t index) {
  TweenEventGroup& group = eventTweenGroups.at(index);
  group.running.clear();
  Object& target = tweenTarget ? *tweenTarget : Owner();
  if (!target.Active()) {
    if (group.ifDisabledOnPlay != EnableCondition::EnableThenPlay) return;
    target.SetActive(true);
  }

  std::vector<Ref<Tween>> tweens = target.GetAllInTree<Tween>();
  if (!group.includeChildren)
    std::erase_if(tweens, [&](const Ref<Tween>& tween) { return &tween->Owner() != &target; });
  if (tweens.empty() && tweenTarget && group.disableWhenFinished != DisableCondition::DoNotDisable) {
    tweenTarget->SetActive(false);
  }
  for (const Ref<Tween>& tween : tweens) {
    if (tween->tweenGroup == group.tweenGroup) PlayTween(*tween, forward, index);
  }
}

void UIPlayTweenOnEvent::PlayTween(Tween& tween, bool forward, size_t index) {
  TweenEventGroup& group = eventTweenGroups.at(index);
  const Ref<Tween> played = &tween;
  group.running.push_back(played);
  tween.onFinished.AddOnce({this, [this, played, index] { OnTweenFinished(played, index); }});
  if (group.playDirection == Direction::Toggle) return tween.Toggle();
  if (group.resetOnPlay || (group.resetIfDisabled && !tween.Enabled())) tween.ResetToBeginning();
  tween.Play(forward != (group.playDirection == Direction::Reverse));
}

// If a tween is played again while it is running, it reports its end twice, but counts only once.
void UIPlayTweenOnEvent::OnTweenFinished(const Ref<Tween>& tween, size_t index) {
  TweenEventGroup& group = eventTweenGroups.at(index);
  if (std::erase(group.running, tween) > 0 && group.running.empty()) group.onFinished.Run();
}
