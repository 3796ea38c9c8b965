#include "game/combat/view/arena/ArenaIntroUIController.h"

#include "engine/toolkit/Label.h"
#include "engine/toolkit/Tweens.h"
#include "game/assets/AssetManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/Tendril.h"

namespace {

const Json::Registered<ArenaIntroUIController> registered;

constexpr int32_t overlay = 1, newGroup = 2;

void Open(ArenaIntroUIController::TextDefinition text, int32_t showFlags, UILayerEnums layer) {
  App().GetUIManager().Show(ArenaIntroUIController::UIKey,
                            std::make_shared<ArenaIntroUIController::TextDefinition>(std::move(text)),
                            showFlags, layer, nullptr, {}, static_cast<int32_t>(TendrilFlag::NoNavigation));
}

}  // namespace

void ArenaIntroUIController::Describe(Type<ArenaIntroUIController>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(ArenaIntroUIController, titleLabel, detailLabel, bgBar, bgBarGoalOpacity, bgBarDuration,
              titleDuration, detailDuration, pauseDuration, fadeOutDuration);
}

void ArenaIntroUIController::Show(TextDefinition text) {
  Open(std::move(text), overlay | newGroup, UILayerEnums::DefaultScreenOverlayLayer);
}

void ArenaIntroUIController::Announce(TextDefinition text) {
  Open(std::move(text), overlay, UILayerEnums::DefaultPopupLayer);
}

void ArenaIntroUIController::OnEnter(int32_t, const std::any& param) {
  const std::shared_ptr<TextDefinition> text = Parameter::Record<TextDefinition>(param);
  Start(Play(text ? *text : TextDefinition()));
}

Routine ArenaIntroUIController::Play(TextDefinition text) {
  const std::array<Ref<Widget>, 3> widgets{bgBar, titleLabel, detailLabel};
  for (const Ref<Widget>& widget : widgets) widget->SetAlpha(0);
  titleLabel->SetText(text.title);
  detailLabel->SetText(text.detail);
  co_await NextFrame();
  while (App().GetAssetManager().Downloading()) co_await NextFrame();

  const auto way = static_cast<float>(bgBar->Width() / 2);
  SlideIn(*bgBar, -way, bgBarDuration);
  SlideIn(*titleLabel, way, titleDuration);
  co_await Seconds(titleDuration);
  SlideIn(*detailLabel, way, detailDuration);
  co_await Seconds(detailDuration + pauseDuration);
  for (const Ref<Widget>& widget : widgets) TweenAlpha::Begin(widget->Owner(), fadeOutDuration, 0);
  co_await Seconds(fadeOutDuration);
  Close();
  text.onDone();
}

void ArenaIntroUIController::SlideIn(Widget& widget, float from, float duration) const {
  Object& object = widget.Owner();
  const Vec3 place = object.LocalPosition();
  object.SetLocalPosition(place + Vec3(from, 0, 0));
  TweenPosition::Begin(object, duration, place).method = TweenMethod::EaseOut;
  TweenAlpha::Begin(object, duration, bgBarGoalOpacity).method =
      bgBar == &widget ? TweenMethod::EaseOut : TweenMethod::EaseIn;
}
