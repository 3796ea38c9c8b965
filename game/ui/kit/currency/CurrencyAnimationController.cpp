#include "game/ui/kit/currency/CurrencyAnimationController.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Tweens.h"
#include "game/cellar/LoggingManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/kit/tweens/TweenValue.h"

static const Json::Registered<CurrencyAnimationController> registered;

namespace {

constexpr float fadeTime = 0.15f, countTime = 0.5f;

std::optional<int64_t> WholeNumberIn(const std::string& text) {
  const size_t first = text.find_first_not_of(' ');
  if (first == text.npos) return std::nullopt;
  const std::optional<double> number =
      Culture::Parse(text.substr(first, text.find_last_not_of(' ') + 1 - first));
  if (!number || *number != std::floor(*number) || std::abs(*number) >= 0x1p63) return std::nullopt;
  return static_cast<int64_t>(*number);
}

}  // namespace

void CurrencyAnimationController::Describe(Type<CurrencyAnimationController>& type) {
  type.Base<Component>();
  JSON_FIELDS(CurrencyAnimationController, Text, Icon, NoVisibleAnimation, LabelFade, test);
}

void CurrencyAnimationController::OnFirstFrame() {
  if (NoVisibleAnimation || !LabelFade) SetAlpha(1);
}

void CurrencyAnimationController::OnFrame() {
  if (std::exchange(test, false)) SetVisible(true);
}

void CurrencyAnimationController::SetAlpha(float alphaValue) {
  if (Text) Text->SetAlpha(alphaValue);
  if (Icon) Icon->SetAlpha(alphaValue);
}

void CurrencyAnimationController::SetVisible(bool visible, Action<>, bool immediate) {
  if (!Text) return;
  if (!visible || immediate) return SetAlpha(visible);
  Start(CountUp());
}

void CurrencyAnimationController::FadeIn() {
  if (LabelFade) TweenAlpha::Begin(Text->Owner(), fadeTime, 1);
}

void CurrencyAnimationController::BringOnIcon() {
  Icon->Owner().SetLocalScale(Vec3(1.6f));
  TweenScale::Begin(Icon->Owner(), 0.2f, Vec3(1)).method = TweenMethod::CubicOut;
  TweenAlpha::Begin(Icon->Owner(), 0.1f, 1);
  UISoundManager::Play("RewardArrives");
}

Routine CurrencyAnimationController::CountUp() {
  if (LabelFade) SetAlpha(0);
  if (Icon) BringOnIcon();
  const std::optional<int64_t> amount = WholeNumberIn(Text->Text());
  if (!amount) {
    LoggingManager::LogWarning("CurrencyAnimationController: Could not parse : " + Text->Text());
    FadeIn();
    co_return;
  }
  Text->SetText("1");
  for (int32_t frame = 0; frame < 3; ++frame) co_await NextFrame();
  FadeIn();
  co_await Seconds(fadeTime);

  // The count uses floats, which cannot hold every large number.
  const Action<> showExactly(this, [this, exact = Culture::Format(*amount)] { Text->SetText(exact); });
  TweenValue::Begin(Text->Owner(), countTime, 1, static_cast<float>(*amount)).onFinished.Set(showExactly);
  co_await Seconds(countTime);
  showExactly();
}
