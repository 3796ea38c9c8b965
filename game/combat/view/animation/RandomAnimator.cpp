#include "game/combat/view/animation/RandomAnimator.h"

#include "engine/base/Random.h"
#include "game/render/motion/CharacterAnimationController.h"

static const Json::Registered<RandomAnimator> registered;
static const Json::Registered<AnimationEventHandler> registeredHandler;

void RandomAnimator::Describe(Type<RandomAnimator>& type) {
  type.Base<Component>();
  JSON_FIELDS(RandomAnimator, availableActions);
}

Routine RandomAnimator::Play() {
  const Ref<CharacterAnimationController> figure = Owner().Get<CharacterAnimationController>();
  while (figure && !availableActions.empty()) {
    figure->Load();
    figure->TriggerAction(
        availableActions.at(Random::Range(0, static_cast<int32_t>(availableActions.size()))));
    co_await Seconds(Random::Range(1.5f, 3.0f));
  }
}

void AnimationEventHandler::Describe(Type<AnimationEventHandler>& type) {
  type.Base<Component>();
  type.Operation("Action", &AnimationEventHandler::Action);
}
