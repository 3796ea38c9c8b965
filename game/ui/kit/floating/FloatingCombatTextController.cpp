#include "game/ui/kit/floating/FloatingCombatTextController.h"

#include "engine/drawing/Camera.h"
#include "engine/objects/World.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Tweens.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/ui/kit/floating/FloatersUIController.h"

static const Json::Registered<FloatingCombatTextController> registered;

void FloatingCombatTextController::Describe(Type<FloatingCombatTextController>& type) {
  type.Base<Component>();
  JSON_FIELDS(FloatingCombatTextController, label, container);
}

void FloatingCombatTextController::Follow(Object& anchor) {
  _floaters = World::FindFirst<FloatersUIController>();
  constexpr auto layer = static_cast<int32_t>(FloatersUIController::FloaterType::FloatingText);
  if (_floaters) _floaterID = _floaters->BindFloaterToObject(&anchor, &Owner(), layer, true);
}

void FloatingCombatTextController::Setup(const CombatText& text, Color mainColor, Color subColor,
                                         Action<> finished) {
  _finished = std::move(finished);
  const std::string localized = T(text.text);
  label->SetText(localized.starts_with('[') ? text.text : localized);
  mainColor.a = subColor.a = 1;
  label->SetGradientColors(mainColor, subColor);
  label->Owner().SetLocalPosition({0, text.offset, 0});
  label->Owner().SetLocalScale(Vec3(text.scale));

  const std::string motion = std::string(Json::NameOf(text.behavior)) + "Animation";
  if (const Ref<IFloater::Animation> animation = As<IFloater::Animation>(Owner().Add(motion)))
    return animation->Setup(this, *container, text.animationSpeed);
  LoggingManager::LogError("Unable to add component of type: " + motion);
  OnAnimationEnd();
}

void FloatingCombatTextController::MakeRoom() {
  if (std::exchange(_hasMadeRoom, true)) return;
  Object& place = *container->Parent();
  TweenPosition::Begin(place, 0.15f, place.LocalPosition() - Vec3(0, 72, 0)).method = TweenMethod::CubicOut;
  TweenAlpha::Begin(place, 0.5f, 0);
}

void FloatingCombatTextController::OnFrame() {
  const Ref<Camera> camera = tempTrackObject ? Camera::Main() : nullptr;
  if (!camera) return;
  const Object& eye = camera->Owner();
  label->Owner().SetActive(Dot(tempTrackObject->Position() - eye.Position(), eye.Forward()) >= 0);
}

void FloatingCombatTextController::OnDestroyed() {
  if (_floaters) _floaters->UnbindFloater(_floaterID);
  _finished();
}
