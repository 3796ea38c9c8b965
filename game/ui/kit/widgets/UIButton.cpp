#include "game/ui/kit/widgets/UIButton.h"

#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/Touch.h"
#include "game/common/OstrelApp.h"
#include "game/ui/framework/UISoundManager.h"

static const Json::Registered<UIButton> registered;
static const Json::Registered<UIButtonSound> registeredSound;

namespace {

void QueueSound(UIButtonSound::Sound sound) {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return;
  app->GetEventManager().QueueEvent(UISoundManager::PlayUISoundEventName, std::string(Json::NameOf(sound)));
}

}  // namespace

void UIButtonSound::Describe(Type<UIButtonSound>& type) {
  type.Base<Component>();
  type.Field("ClickSound", &UIButtonSound::ClickSound);
}

void UIButton::Describe(Type<UIButton>& type) {
  type.Base<Button>();
  type.Field("singleUse", &UIButton::singleUse);
  type.Field("careful", &UIButton::careful);
}

void UIButton::SetSpriteName(const std::string& name) {
  if (const Ref<Sprite> sprite = Owner().Get<Sprite>()) sprite->SetSpriteName(name);
  disabledSprite = hoverSprite = name;
  SetNormalSprite(name);
}

void UIButton::OnClick() {
  if (const Touch& touch = Touch::Now(); careful && touch.isStray && touch.pressed == &Owner()) return;
  if (!isClickEnabled) return QueueSound(UIButtonSound::Sound::Error);
  if (current || !IsEnabled()) return;
  if (singleUse) isClickEnabled = false;
  const Ref<UIButtonSound> sound = Owner().Get<UIButtonSound>();
  const UIButtonSound::Sound usual = sound ? sound->ClickSound : UIButtonSound::Sound::Default;
  RunHandlers();
  QueueSound(sound ? sound->ClickSound : usual);  // the handlers may have changed it after an error
}

void UIButton::OnSwitchedOff() {
  Button::OnSwitchedOff();
  if (current == this) current = nullptr;
}
